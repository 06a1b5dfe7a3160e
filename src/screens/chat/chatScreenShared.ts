import type { ChatMessage } from '@/contracts/chat';
import { isRecord } from '@/core/text';

/** The rows that a new start shows until the server has answered. */
export const CHAT_SNAPSHOT_VERSION = 1;
export const CHAT_SNAPSHOT_ROWS = 50;
export const CHAT_VISION_CONSENT_KEY = 'zp-chat-image-vision-composer-consent-v1';

/** Kept per device: whether the notice of each way of answering was read. */
export const DISCLAIMER_ACK_KEYS = {
  curated: 'chat_curated_disclaimer_ack_v1',
  model: 'chat_ai_disclaimer_ack_v1',
} as const;

export const MODEL_THINKING_LINES = ['正在思考…', '正在整理资料…', '正在组织语言…'];
export const CURATED_THINKING_LINES = ['正在匹配合适的回应…', '正在看看文案库…', '正在接住这句话…'];

const GREETING_ID = 'greeting';

/** Stands in for an empty history. */
export const greetingRow = (): ChatMessage => ({
  id: GREETING_ID,
  role: 'assistant',
  content: '你好呀，找我聊聊吧。',
  createdAt: Date.now(),
});
export const isGreeting = ({ id }: Pick<ChatMessage, 'id'>) => id === GREETING_ID;

/** Rows that the phone added for a turn; the server gives them an id of its own. */
export const isLocalRow = ({ id }: Pick<ChatMessage, 'id'>) => /^\d+-(?:user|assistant)$/.test(id);

/** A row as the list has it now: soon after a message came, the server's history gives it another id. */
export const rowAsNow = (rows: readonly ChatMessage[], { id, role, content }: ChatMessage) =>
  rows.find((row) => row.id === id) ?? rows.findLast((row) => row.role === role && row.content === content);

/** The server's rows, of which only the text is taken: a card that nobody has checked could break the list. */
export const plainRows = (answer: unknown): ChatMessage[] =>
  (Array.isArray(answer) ? answer : []).filter(isRecord).flatMap((row): ChatMessage[] => {
    const { id, role, content, createdAt, aiGenerated, isCrisis } = row;
    if (typeof id !== 'string' || typeof content !== 'string' || (role !== 'user' && role !== 'assistant')) return [];
    return [
      {
        id,
        role,
        content,
        createdAt: typeof createdAt === 'number' ? createdAt : 0,
        ...(typeof aiGenerated === 'boolean' && { aiGenerated }),
        ...(isCrisis === true && { isCrisis }),
      },
    ];
  });

const keyOf = ({ role, content, serverText = content }: ChatMessage) => `${role}\u0000${serverText}`;

/**
 * Which of the phone's rows each row of the server is: the one with its id or, for what came after those, the one of a
 * turn under way with its text. The same words said earlier belong to an earlier turn.
 */
function pairChatRows(
  local: readonly ChatMessage[],
  server: readonly ChatMessage[],
): Map<ChatMessage, ChatMessage | undefined> {
  const byId = new Map(local.map((row) => [row.id, row]));
  const waiting = new Map<string, ChatMessage[]>();
  for (const row of local.filter(isLocalRow)) {
    const alike = waiting.get(keyOf(row));
    if (alike) alike.push(row);
    else waiting.set(keyOf(row), [row]);
  }
  const lastKnown = server.findLastIndex(({ id }) => byId.has(id));
  // Who speaks before the history has loaded has said its last lines.
  const newFrom = lastKnown < 0 ? Math.max(0, server.length - local.length) : lastKnown + 1;
  const seen = new Set<string>();
  const pairs = new Map<ChatMessage, ChatMessage | undefined>();
  for (const [index, row] of server.entries()) {
    if (seen.has(row.id)) continue;
    seen.add(row.id);
    pairs.set(row, byId.get(row.id) ?? (index >= newFrom ? waiting.get(keyOf(row))?.shift() : undefined));
  }
  return pairs;
}

/** The server's history with what only the phone knows of its rows: pictures, cards, the key of a rating. */
export const reconcileAuthoritativeChatHistory = (
  local: readonly ChatMessage[],
  server: readonly ChatMessage[],
): ChatMessage[] =>
  Array.from(pairChatRows(local, server), ([row, known]) => {
    const content = known?.serverText === row.content ? known.content : row.content;
    return { ...known, ...row, content };
  });

function isSameChatRow(a: ChatMessage, b: ChatMessage): boolean {
  if (a === b) return true;
  const fields = Object.keys(a) as (keyof ChatMessage)[];
  return (
    fields.length === Object.keys(b).length &&
    fields.every((field) => Object.hasOwn(b, field) && Object.is(a[field], b[field]))
  );
}

/** Whether a history brings nothing new, so that the list can stay as it is. */
export const isSameProjectedChatHistory = (a: readonly ChatMessage[], b: readonly ChatMessage[]): boolean =>
  a === b || (a.length === b.length && a.every((row, index) => isSameChatRow(row, b[index])));

/**
 * The last line, as long as it has no reply: it went wrong, or it asked for questions. The server does not know it, and
 * the user is told that it is still there. If the server has it after all, its reply is there, too.
 */
function unanswered(local: readonly ChatMessage[], server: readonly ChatMessage[]): ChatMessage[] {
  const last = local.slice(local.findLastIndex(({ role }) => role === 'user'));
  const [question, answer = { isError: true }] = last;
  const isWaiting = question !== undefined && isLocalRow(question) && answer.isError === true;
  return isWaiting && ![...pairChatRows(local, server).values()].includes(question) ? last : [];
}

/** The list once the server's whole history is known, with the photos that are kept on this phone. */
export function mergedHistory(held: readonly ChatMessage[], server: readonly ChatMessage[]): readonly ChatMessage[] {
  const before = new Map(held.map((row) => [row.id, row]));
  const photos = new Map(server.map(({ id, imageUris }) => [id, imageUris]));
  const merged = reconcileAuthoritativeChatHistory(held, server).map((row) => {
    const { imageUris: _, ...rest } = row;
    const imageUris = photos.get(row.id);
    const next = imageUris ? { ...rest, imageUris } : rest;
    const known = before.get(row.id);
    // What has not changed isn't drawn anew.
    return known && isSameChatRow(known, next) ? known : next;
  });
  const next = [...merged, ...unanswered(held, server)];
  if (next.length === 0) return held.length === 1 && isGreeting(held[0]) ? held : [greetingRow()];
  return isSameProjectedChatHistory(held, next) ? held : next;
}
