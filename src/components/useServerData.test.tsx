import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { readScreenSnapshot, writeScreenSnapshot } from '@/cache/screenSnapshots';
import { onScreen } from '@/screens/testScreen';
import { useServerData } from './useServerData';

/** A server that answers when the test says so. */
function slowServer() {
  const waiting: { resolve(rows: string[]): void; reject(error: Error): void }[] = [];
  return {
    waiting,
    ask: () => new Promise<string[]>((resolve, reject) => waiting.push({ resolve, reject })),
    asked: (count: number) => waitFor(() => expect(waiting).toHaveLength(count)),
  };
}

const failed = '没有读到，请稍后再试。';
const decode = (json: unknown) => (Array.isArray(json) ? (json as string[]) : null);

test('what was there stays when the server fails, and a change is not undone by an older answer', async () => {
  const { ask, asked, waiting } = slowServer();
  const { result } = renderHook(() => useServerData({ ask, failed }), { wrapper: onScreen });
  await asked(1);
  await act(async () => waiting[0].reject(new Error()));
  expect(result.current).toMatchObject({ data: null, error: failed });

  act(() => void result.current.reload());
  expect(result.current.error).toBeNull();
  await act(async () => waiting[1].resolve(['早']));
  act(() => void result.current.reload());
  await act(async () => waiting[2].reject(new Error('服务器开小差了')));
  expect(result.current).toMatchObject({ data: ['早'], error: '服务器开小差了' });

  act(() => void result.current.reload());
  act(() => result.current.adopt((held) => [...held, '晚']));
  await act(async () => waiting[3].resolve(['早']));
  expect(result.current.data).toEqual(['早', '晚']);
  await act(async () => waiting[4].resolve(['早', '中', '晚']));
  expect(result.current.data).toEqual(['早', '中', '晚']);
});

test('each question starts from its own kept answer and takes no late answer of another', async () => {
  await writeScreenSnapshot('lin', 'rows-b', 1, ['旧']);
  const { ask, asked, waiting } = slowServer();
  const { result, rerender } = renderHook(
    ({ key }) => useServerData({ ask, failed, key, snapshot: { name: `rows-${key}`, version: 1, decode } }),
    { wrapper: onScreen, initialProps: { key: 'a' } },
  );
  await asked(1);
  rerender({ key: 'b' });
  await waitFor(() => expect(result.current.data).toEqual(['旧']));
  await asked(2);
  await act(async () => waiting[0].resolve(['甲']));
  expect(result.current.data).toEqual(['旧']);
  await act(async () => waiting[1].resolve(['新']));
  expect(result.current.data).toEqual(['新']);
  await waitFor(async () => expect(await readScreenSnapshot('lin', 'rows-b', 1)).toEqual(['新']));
  expect(await readScreenSnapshot('lin', 'rows-a', 1)).toBeNull();
});

test('asks again and again, but not while an answer is on its way', async () => {
  const { ask, asked, waiting } = slowServer();
  const { result } = renderHook(() => useServerData({ ask, failed, everyMs: 5 }), { wrapper: onScreen });
  await asked(1);
  await new Promise((resolve) => setTimeout(resolve, 30));
  expect(waiting).toHaveLength(1);
  await act(async () => waiting[0].resolve(['一']));
  await asked(2);
  await act(async () => waiting[1].resolve(['二']));
  expect(result.current.data).toEqual(['二']);
});
