import type { ChatSendResponse } from '@/contracts/chat';
import {
  type ChatSkillAction,
  type ChatSkillCard,
  type ChatSkillEnvelope,
  type ChatSkillSource,
  normalizeChatSkillEnvelope,
  SERVER_DISCLOSURE,
} from '@/contracts/skillEnvelope';
import { readContent } from '../content';
import type { Draft } from './actions';
import { oneOf } from './situations';

/** What the pet says to one line, and what is to be kept with it. */
export type Said = Pick<ChatSendResponse, 'reply' | 'mood' | 'crisis' | 'medicalSafetyFeedback' | 'aiGenerated'> & {
  skill?: ChatSkillEnvelope;
  draft?: { token: string; draft: Draft };
};

const TEXTS = readContent<Record<string, string | string[]>>('chat-skills');

/** The words around a skill; one of several, so that it does not sound like a form. */
export const words = (about: string, values?: Record<string, string | number>): string =>
  oneOf([TEXTS[about]].flat(), [], values);

type Skill = {
  id: string;
  label: string;
  risk?: ChatSkillEnvelope['intent']['risk'];
  rule: string;
  cards?: ChatSkillCard[];
  actions?: ChatSkillAction[];
  source: ChatSkillSource;
};

/** Cut to what the app takes. An envelope that the app would refuse is none. */
export function skill({ id, label, risk = 'read_only', rule, cards, actions, source }: Skill) {
  const envelope = {
    schemaVersion: 1,
    disclosure: SERVER_DISCLOSURE,
    intent: { id, label, risk, matchedRule: rule },
    cards,
    actions,
    source,
  };
  return normalizeChatSkillEnvelope(envelope) ?? undefined;
}
