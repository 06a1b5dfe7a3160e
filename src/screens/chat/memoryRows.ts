/*
 * Arranges the remembered items as one flat list of headings and memories. Each memory lands in
 * one group only, pinned or by kind, and brings its id along as the row's key.
 */
import type { IconName } from '@/components/ui';
import { MEMORY_KINDS, type MemoryItem, type MemoryKind } from '@/contracts/memory';
import { ownEntry } from '@/core/text';

/** In the order of the page. */
const KINDS: Readonly<Record<MemoryKind, { label: string; icon: IconName }>> = {
  identity: { label: '关于你', icon: 'person-outline' },
  preference: { label: '偏好', icon: 'heart-outline' },
  study: { label: '学习', icon: 'book-outline' },
  routine: { label: '习惯', icon: 'repeat-outline' },
  important_date: { label: '重要日期', icon: 'calendar-outline' },
  temporary: { label: '近期', icon: 'time-outline' },
  general: { label: '其他', icon: 'sparkles-outline' },
};

/**
 * A missing kind and one that the table doesn't know both end up as general, so no memory is lost
 * for its kind.
 */
export const memoryKindOf = (kind: string | undefined) => ownEntry(KINDS, kind ?? 'general') ?? KINDS.general;

export type MemoryRow = { key: string; heading: string } | { key: string; memory: MemoryItem };

/** What is pinned first, then each kind; within a group the server's order. */
export function memoryRows(memories: readonly MemoryItem[]): MemoryRow[] {
  // An empty group yields no rows, so no heading stands alone.
  const group = (name: string, heading: string, held: MemoryItem[]): MemoryRow[] =>
    held.length === 0
      ? []
      : [{ key: `heading-${name}`, heading }, ...held.map((memory) => ({ key: memory.id, memory }))];
  // Pinned memories are taken out here, or they would appear twice with the same key.
  const others = memories.filter(({ pinned }) => !pinned);
  return [
    ...group(
      'pinned',
      '置顶',
      memories.filter(({ pinned }) => pinned),
    ),
    ...MEMORY_KINDS.flatMap((kind) =>
      group(
        kind,
        KINDS[kind].label,
        others.filter((memory) => memoryKindOf(memory.kind) === KINDS[kind]),
      ),
    ),
  ];
}
