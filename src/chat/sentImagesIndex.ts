import {
  allDifferent,
  checked,
  contract,
  exactly,
  isIntegerIn,
  listOf,
  nullable,
  objectOnly,
  oneOf,
  recordIn,
  rule,
} from '@/contracts/reading';

export const CHAT_SENT_IMAGE_LIMITS = { images: 100, bytes: 67_108_864 } as const;
export const MAX_MESSAGE_IMAGES = 9;
export const MAX_HISTORY = 100;

/** Stands in place of the index while an account is being cleared. */
export const CLEARED_MARKER = '{"v":1,"cleared":true}';

const matching = (pattern: RegExp) => (value: unknown) => typeof value === 'string' && pattern.test(value);
const between = (min: number, max: number) => (value: unknown) => isIntegerIn(value, min, max);

export const isSentImageScope = matching(/^[0-9a-f]{64}$/);
export const isSentImageTicket = matching(/^[0-9a-f]{32}$/);
export const isSentImageName = matching(/^[0-9a-f]{32}-[0-8]\.jpg$/);
export const isChatMessageId = (value: unknown) =>
  typeof value === 'string' && value.length >= 1 && value.length <= 200;

export const sentImageName = (ticket: string, position: number) => `${ticket}-${position}.jpg`;

const record = recordIn();
const messageId = rule<string>('message id', isChatMessageId, '');

const readEntry = checked(
  record({
    ticket: rule<string>('ticket', isSentImageTicket, ''),
    /** Digest of the message's text. */
    fingerprint: rule<string>('digest', isSentImageScope, ''),
    /** Messages that the history held before the send, until the photos are tied to theirs. */
    beforeIds: listOf(messageId, { max: MAX_HISTORY }),
    /** Staged: on its way. Accepted: the server took it. Bound: tied to the server's message. */
    state: oneOf(['staged', 'accepted', 'bound']),
    messageId: nullable(messageId),
    savedAt: rule<number>('time', between(0, Number.MAX_SAFE_INTEGER), 0),
    images: listOf(
      record({
        name: rule<string>('photo name', isSentImageName, ''),
        bytes: rule<number>('size', between(1, CHAT_SENT_IMAGE_LIMITS.bytes), 1),
      }),
      { min: 1, max: MAX_MESSAGE_IMAGES },
    ),
  }),
  ({ state, beforeIds, messageId, ticket, images }, expect) => {
    const names = images.map((image) => image.name);
    expect((state === 'bound') === (messageId !== null), '.messageId', 'an id exactly when bound', messageId);
    expect(state !== 'bound' || beforeIds.length === 0, '.beforeIds', 'none once bound', beforeIds);
    expect(
      names.every((name) => name.startsWith(`${ticket}-`)),
      '.images',
      'names of this ticket',
      images,
    );
    expect(allDifferent(names), '.images', 'different names', images);
  },
);

/** One sent message with photos. */
export type SentImageEntry = Readonly<ReturnType<typeof readEntry>>;

const parseIndex = contract(
  'sent chat images',
  objectOnly(
    checked(record({ v: exactly(1), entries: listOf(readEntry, { max: 110 }) }), ({ entries }, expect) => {
      expect(allDifferent(entries.map((entry) => entry.ticket)), '.entries', 'different tickets', entries);
    }),
  ),
);

/** Null when the text is damaged in any way. */
export function readSentImageIndex(text: string): SentImageEntry[] | null {
  try {
    return parseIndex(JSON.parse(text)).entries;
  } catch {
    return null;
  }
}

export const writeSentImageIndex = (entries: readonly SentImageEntry[]) => JSON.stringify({ v: 1, entries });

/** The entries that have to go, oldest first, for the account to keep within its limits. */
export function entriesBeyondLimits(entries: readonly SentImageEntry[]): SentImageEntry[] {
  const kept = entries.filter((entry) => entry.state !== 'staged').sort((a, b) => a.savedAt - b.savedAt);
  const bytesOf = (entry: SentImageEntry) => entry.images.reduce((sum, image) => sum + image.bytes, 0);
  let images = kept.reduce((sum, entry) => sum + entry.images.length, 0);
  let bytes = kept.reduce((sum, entry) => sum + bytesOf(entry), 0);
  const gone: SentImageEntry[] = [];
  for (const entry of kept) {
    if (images <= CHAT_SENT_IMAGE_LIMITS.images && bytes <= CHAT_SENT_IMAGE_LIMITS.bytes) break;
    gone.push(entry);
    images -= entry.images.length;
    bytes -= bytesOf(entry);
  }
  return gone;
}

export type ChatHistoryMessage = { id: string; role: string; content: string; imageUris?: readonly string[] };

/**
 * Ties accepted photos to their messages in the server's whole history, and leaves out what belongs to no message any
 * more. Photos whose message cannot be told for certain are left out too: none are better than another message's.
 */
export function matchEntriesToHistory(
  entries: readonly SentImageEntry[],
  messages: readonly ChatHistoryMessage[],
  fingerprintOf: (text: string) => string,
): SentImageEntry[] {
  const present = new Set(messages.map((message) => message.id));
  const taken = new Set(entries.flatMap((entry) => entry.messageId ?? []));
  return entries.flatMap((entry): SentImageEntry[] => {
    if (entry.state === 'staged') return [entry];
    if (entry.state === 'bound') return present.has(entry.messageId ?? '') ? [entry] : [];
    const before = new Set(entry.beforeIds);
    const candidates = messages.filter(
      ({ id, role, content }) => role === 'user' && !before.has(id) && fingerprintOf(content) === entry.fingerprint,
    );
    const [message] = candidates;
    if (candidates.length !== 1 || taken.has(message.id)) return [];
    taken.add(message.id);
    return [{ ...entry, state: 'bound', messageId: message.id, beforeIds: [] }];
  });
}
