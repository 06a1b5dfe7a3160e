type Row = { id: string; role: string; content: string };

/** Where the turn of a row begins: at the user's line before it. -1 for a row that is not there. */
export function resolveChatTurnStartIndex(messages: readonly Row[], id: string): number {
  const at = messages.findIndex((row) => row.id === id);
  const start = messages.slice(0, at + 1).findLastIndex(({ role }) => role === 'user');
  return start < 0 ? at : start;
}

/** The server's id of a row that the phone added. A reply counts by the line that it answers. */
export function resolveAuthoritativeChatMessageId(
  local: readonly Row[],
  id: string,
  server: readonly Row[],
): string | null {
  const at = local.findIndex((row) => row.id === id);
  const upTo = local.slice(0, at + 1);
  const anchor = local[at]?.role === 'assistant' ? upTo.findLast(({ role }) => role === 'user') : local[at];
  if (!anchor) return null;
  const isSame = ({ role, content }: Row) => role === anchor.role && content === anchor.content;
  const position = upTo.slice(0, upTo.indexOf(anchor) + 1).filter(isSame).length;
  return server.filter(isSame)[position - 1]?.id ?? null;
}
