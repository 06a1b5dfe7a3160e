/*
 * Turns chat messages into the flat list of items that the chat shows. Each message can yield a
 * time, its words and its cards, in that order, with ids derived from the message's id so that
 * they stay distinct.
 */
import { formatTime, TIME_GAP_MS } from '@/chat/messageTime';
import type { ChatMessage } from '@/contracts/chat';
import type { ChatSkillEnvelope } from '@/contracts/skillEnvelope';

export type ChatListItem =
  | { id: string; type: 'message'; row: ChatMessage }
  | { id: string; type: 'time'; text: string }
  | { id: string; type: 'skill'; row: ChatMessage; envelope: ChatSkillEnvelope }
  | { id: string; type: 'thinking' };

const asksOrTests = ({ skill }: ChatMessage) =>
  (skill?.cards ?? []).some(({ type, practiceQuestion }) => type === 'confirmation' || practiceQuestion);

/** A card that says it all stands in place of the reply's words. */
const isCardOnly = (row: ChatMessage) =>
  row.role === 'assistant' && !row.isCrisis && !row.isError && !row.medicalSafetyFeedback && asksOrTests(row);

/** What the list shows, oldest first: messages, longer pauses, and the cards of replies. */
export function chatListItems(messages: readonly ChatMessage[]): ChatListItem[] {
  // Starting at 0 gives the first dated message a time. A message without a date counts as 0: it
  // gets no time itself, but the next dated one does.
  let before = 0;
  return messages.flatMap((row): ChatListItem[] => {
    const { id, createdAt = 0, skill, isCrisis, isError } = row;
    const items: ChatListItem[] = [];
    if (createdAt - before > TIME_GAP_MS) items.push({ id: `time-${id}`, type: 'time', text: formatTime(createdAt) });
    before = createdAt;
    if (!isCardOnly(row)) items.push({ id, type: 'message', row });
    // Holds for every card-only row, whose words were left out above; a stricter condition here
    // could make such a reply vanish.
    if (row.role === 'assistant' && skill && !isCrisis && !isError) {
      items.push({ id: `skill-${id}`, type: 'skill', row, envelope: skill });
    }
    return items;
  });
}
