import { type AssistantMessageBlock, parseAssistantMessageBlocks } from '@/chat/assistantBlocks';
import type { AssistantInlineRun } from '@/chat/assistantInlines';
import type { CollectionDetail, CollectionItem } from '@/contracts/collections';
import { oneLine, takeUnits } from '@/core/text';
import { kindLook } from './kinds';

const LONGEST_EXCERPT = 1000;
const OWN_WORDS = '我当时说：';
const ASKED = '当时的问题：';

const plain = (runs: readonly AssistantInlineRun[]) => runs.map(({ text }) => text).join('');
const joined = (...texts: string[]) => texts.filter(Boolean).join(' ');

function blockText(block: AssistantMessageBlock): string {
  switch (block.type) {
    case 'divider':
      return '';
    case 'table':
      return [block.header, ...block.rows].map((row) => row.map(plain).join(' · ')).join(' ');
    case 'callout':
      return joined(block.title, plain(block.headingInlines), plain(block.inlines));
    default:
      return joined('marker' in block ? block.marker : '', plain(block.inlines));
  }
}

/** A reply, with its headings, lists and tables, as one line for a card. */
export function collectionPreview(text: string): string {
  const line = parseAssistantMessageBlocks(text).map(blockText).join(' ');
  // The summary of a reply has lost its line breaks, which leaves the marks of its headings within the text.
  return oneLine(line.replace(/(^|\s)#{1,6}(?=\s)/gu, '$1'));
}

/** What was asked before, as the reader shows it. */
export const askedBefore = (context: string) => (context.startsWith(OWN_WORDS) ? context : `${ASKED}\n${context}`);

/** The text of the note that a collected item becomes. */
export function collectionReadingNote(content: string, context: string, incomplete = false): string {
  const text = incomplete ? `原聊天已不可用，以下为保留的收藏摘要，可能不完整。\n\n${content}` : content;
  return context ? `${text}\n\n---\n\n${ASKED}\n${context}` : text;
}

/** The part of a capture that the item itself tells. */
export const collectionToNoteSource = ({ kind, sourceType, sourceId, title, route, routeParams }: CollectionItem) => ({
  id: `collection:${sourceType}:${sourceId}`,
  type: kindLook(kind).noteType,
  title,
  route: route || undefined,
  routeParams: routeParams ?? undefined,
});

export const collectionCapture = ({ item, content, context, incomplete }: CollectionDetail) => ({
  ...collectionToNoteSource(item),
  excerpt: incomplete ? '' : takeUnits(content, LONGEST_EXCERPT),
  detail: collectionReadingNote(content, context, incomplete),
});
