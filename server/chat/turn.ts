import { createHash } from 'node:crypto';
import { parseChatVisionContextMessage } from '@/chat/chatVisionDraft';
import { parseScreenshotAssistantDisplayMessage } from '@/chat/screenshotMessage';
import type { ChatTurnMessage } from '@/contracts/chat';
import type { ChatInputContext } from '@/contracts/chatContext';
import { isRecord, type JsonRecord } from '@/core/text';
import { badRequest } from '../errors';
import { choice, optional, record, text } from '../input';

/** Every row of the phone's list arrives; these are looked at. */
const ROWS_READ = 40;
const LONGEST_LINE = 8_000;

export type Turn = {
  /** The newest line as it is kept. */
  question: string;
  /** What of it the user has written. */
  words: string;
  /** What a model has seen in the pictures that the question is about. */
  pictures?: string;
  /** What was read from a screenshot that the question is about. */
  screenshot?: string;
  sceneHint: string;
  context?: ChatInputContext;
  /** The same turn sent again has the same one, on whichever road it comes. */
  hash: string;
};

/** The rows that a request brings, without what is none. */
export function readTurnMessages(value: unknown): ChatTurnMessage[] {
  if (!Array.isArray(value)) throw badRequest();
  return value.slice(-ROWS_READ).flatMap((row) => {
    const { role, content } = isRecord(row) ? row : {};
    const isMessage = (role === 'user' || role === 'assistant') && typeof content === 'string' && content.trim() !== '';
    return isMessage ? [{ role, content }] : [];
  });
}

/** Pictures and screenshots travel as text inside the question; only the rest of it is the user's own. */
export function partsOf(content: string): Pick<Turn, 'words' | 'pictures' | 'screenshot'> {
  const asked = parseChatVisionContextMessage(content);
  if (asked) return { words: asked.question, pictures: asked.description };
  const shot = parseScreenshotAssistantDisplayMessage(content);
  return shot ? { words: shot.question ?? '', screenshot: shot.ocrText } : { words: content.trim() };
}

function readContext(body: JsonRecord): ChatInputContext | undefined {
  const sent = optional(body, 'inputContext', () => record(body.inputContext));
  if (!sent) return undefined;
  const part = (key: string, max: number, min = 1) => text(sent, key, { min, max });
  if (choice(sent, 'origin', ['user_reference', 'clinical_tool']) === 'clinical_tool') {
    return {
      origin: 'clinical_tool',
      contextVersion: 1,
      toolId: part('toolId', 200),
      toolName: part('toolName', 200),
      formulaVersion: part('formulaVersion', 200, 0),
      resultText: part('resultText', 4_000),
      classification: part('classification', 1_000, 0),
    };
  }
  const reference = record(sent.reference);
  return {
    origin: 'user_reference',
    contextVersion: 1,
    reference: {
      kind: choice(reference, 'kind', ['footprint', 'note', 'collection']),
      id: text(reference, 'id', { max: 128 }),
      title: text(reference, 'title', { max: 120 }),
      excerpt: text(reference, 'excerpt', { max: 1_200 }),
      updatedAt: typeof reference.updatedAt === 'number' ? reference.updatedAt : null,
    },
  };
}

export function readTurn(body: JsonRecord): Turn {
  const messages = readTurnMessages(body.messages);
  const newest = messages.at(-1);
  if (newest?.role !== 'user') throw badRequest();
  const question = text(newest, 'content', { max: LONGEST_LINE, trim: false, name: '一次' });
  const { petStatus, sceneHint, inputContext } = body;
  const rows = (body.messages as unknown[]).length;
  return {
    question,
    ...partsOf(question),
    sceneHint: typeof sceneHint === 'string' ? sceneHint : 'unknown',
    context: readContext(body),
    hash: createHash('sha256')
      .update(JSON.stringify([rows, messages, petStatus, sceneHint, inputContext]))
      .digest('base64url'),
  };
}
