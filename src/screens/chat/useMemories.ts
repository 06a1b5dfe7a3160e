/*
 * Loads the memories of an account together with the candidates for new ones, and offers the
 * changes to them. Each change goes through `change`, which locks a key, sends the request and
 * gets back a function from the held data to the new. `page.adopt` takes that function, so a
 * loaded page isn't fetched again. A failed request becomes a notice and leaves the data as it
 * was.
 */
import { useState } from 'react';
import { api } from '@/api';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { MemoryCandidate, MemoryItem } from '@/contracts/memory';
import { createKeyedLocks } from '@/core/overlap';
import { useStore } from '@/core/signals';
import { useAuth } from '@/session/authContext';

type Known = { memories: MemoryItem[]; candidates: MemoryCandidate[] };

/**
 * Both lists or neither: if one request fails, the whole load does.
 */
async function ask(token: string): Promise<Known> {
  const [memories, candidates] = await Promise.all([api.getMemory(token), api.getMemoryCandidates(token)]);
  return { memories, candidates };
}

const RETRY = '请检查网络后再试一次。';
/**
 * One key for all items: while one is being pinned, a tap on another does nothing.
 */
const PINNING = 'pinning';

/** What the pet remembers, what it would like to, and every way to change that. */
export function useMemories({ showNotice, confirmDialog }: AppDialogApi) {
  const { token } = useAuth();
  const page = useServerData({ ask, failed: '记忆暂时没有加载好，请重试。' });
  const [locks] = useState(createKeyedLocks);
  const [pinning, setPinning] = useState<string | null>(null);

  type Failure = { title: string; tone?: 'danger' | 'warning'; message(error: unknown): string };

  /** One change of a thing at a time. Answers whether it was made. */
  async function change(
    key: string,
    send: (token: string) => Promise<(held: Known) => Known>,
    { title, tone = 'danger', message }: Failure,
  ): Promise<boolean> {
    const made = await locks.run(key, async () => {
      if (!token) return false;
      try {
        // A function instead of finished data, so that it is applied to what is held after the
        // wait, not to what was held before it.
        const become = await send(token);
        if (page.data) page.adopt(become);
        else void page.reload();
        return true;
      } catch (error) {
        showNotice({ title, tone, message: message(error) });
        return false;
      }
    });
    // Strictly true, so a run that gave no answer counts as not made.
    return made === true;
  }

  // Keeps the order, and changes nothing if the item is no longer held.
  const withItem = (item: MemoryItem) => (held: Known) => ({
    ...held,
    memories: held.memories.map((memory) => (memory.id === item.id ? item : memory)),
  });

  return {
    page,
    busy: useStore(locks),
    pinning,
    isPinning: pinning !== null,

    add: (content: string) =>
      change(
        'add',
        async (asker) => {
          const memories = await api.addMemory(asker, content);
          return (held) => ({ ...held, memories });
        },
        { title: '没有保存', message: (error) => userFacingErrorMessage(error, RETRY) },
      ),

    async togglePinned({ id, pinned }: MemoryItem) {
      // Asked before `setPinning`; otherwise a second tap would move the mark to its own item and
      // then clear it while the first request still runs.
      if (locks.isBusy(PINNING)) return;
      setPinning(id);
      await change(PINNING, async (asker) => withItem(await api.updateMemory(asker, id, { pinned: !pinned })), {
        title: '置顶状态未更新',
        tone: 'warning',
        message: (error) => userFacingErrorMessage(error, '请检查网络后重试，原来的记忆会保留。'),
      });
      setPinning(null);
    },

    rewrite: ({ id }: MemoryItem, content: string) =>
      change(id, async (asker) => withItem(await api.updateMemory(asker, id, { content })), {
        title: '修改失败',
        message: (error) => `这条记忆没有改动。\n${userFacingErrorMessage(error, RETRY)}`,
      }),

    async remove({ id }: MemoryItem) {
      const question = { title: '删除这条记忆？', message: '删除后珀珀不会再使用它。', confirmLabel: '删除' };
      // The lock is taken only after the user agrees, so an open question blocks no other change.
      if (!(await confirmDialog({ ...question, destructive: true }))) return;
      await change(
        id,
        async (asker) => {
          const memories = await api.deleteMemory(asker, id);
          return (held) => ({ ...held, memories });
        },
        { title: '删除失败', message: () => '这条记忆没有改动，请检查网络后再试一次。' },
      );
    },

    resolveCandidate: ({ id }: MemoryCandidate, confirm: boolean) =>
      change(
        id,
        async (asker) => {
          if (!confirm) {
            const { candidates } = await api.deleteMemoryCandidate(asker, id);
            return (held) => ({ ...held, candidates });
          }
          const { item, candidates } = await api.confirmMemoryCandidate(asker, id);
          // The confirmed item goes first, and a held one with its id drops out: with a and b
          // held, confirming b gives b, a.
          return ({ memories }) => ({
            candidates,
            memories: [item, ...memories.filter((held) => held.id !== item.id)],
          });
        },
        { title: '操作失败', message: () => '这条候选可能已过期，请刷新后再试。' },
      ),
  };
}

export type Memories = ReturnType<typeof useMemories>;
