/*
 * Runs the import hook inside a small page and follows it from the menu to the text given to
 * `append`. `fetch` is replaced by a table of answers, so the menu, the sheet and the requests
 * work together as they would on a screen.
 */
import { fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { Button, useAppDialog } from '@/components/ui';
import { renderScreen } from '@/screens/testScreen';
import { useNoteImports } from './useNoteImports';

const wrong = ['题目0', ' ', '题目2'].map((question) => ({ question, options: ['甲', '乙'], answer: 1 }));
const chat = [
  { role: 'user', content: '呋塞米怎么起效？' },
  { role: 'assistant', content: '它抑制共转运体。' },
];
/**
 * Only d1 can show under memory cards: d2 holds no cards and d3 is of the other kind.
 */
const decks = [
  { id: 'd1', title: '利尿剂', reviewKind: 'memory_card', cardCount: 2 },
  { id: 'd2', title: '空卡组', reviewKind: 'memory_card', cardCount: 0 },
  { id: 'd3', title: '肾小管', reviewKind: 'knowledge_card', cardCount: 1 },
];
const cards = [
  { front: '呋塞米', back: '髓袢' },
  { front: '螺内酯', back: '集合管' },
];

/**
 * Keyed by path and query together, so a request with a different query finds no answer here.
 */
const answers: Record<string, unknown> = {
  '/exam/wrong?supportsMultipleAnswer=1': wrong,
  '/chat/messages': chat,
  '/memory-cards/decks?state=active': { decks },
  '/memory-cards/decks/d1/cards': { cards },
};
/**
 * Read at each request, so a test can fail the first load and let the retry through. `beforeEach`
 * does not reset it; the test that sets it also clears it.
 */
let offline = false;
const append = vi.fn();

beforeEach(() => {
  append.mockClear();
  vi.stubGlobal('fetch', async (url: string) => {
    const { pathname, search } = new URL(url);
    if (offline) return Response.json({ error: '错题本正在整理' }, { status: 500 });
    return Response.json(answers[pathname + search]);
  });
});

function Note() {
  const dialog = useAppDialog();
  const { openMenu, sheet } = useNoteImports({ dialog, append });
  return (
    <>
      <Button label="导入" onPress={openMenu} />
      {sheet}
      {dialog.dialog}
    </>
  );
}

const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));
const tick = async (name: string) => fireEvent.click(await screen.findByRole('checkbox', { name }));

async function choose(source: RegExp) {
  await press('导入');
  await press(source);
}

// Ticks 题目2 before 题目0 and still expects 题目0 first, so the order of ticking must not matter. The
// `s` flag lets the pattern reach across line breaks.
it('hands over what was ticked, in the order of the list', async () => {
  offline = true;
  renderScreen(Note);
  await choose(/^错题本/u);
  await screen.findByText('错题本正在整理');
  offline = false;
  await press('重试加载导入内容');
  await tick('题目2');
  await tick('题目0');
  await press('插入所选 2 条');
  expect(append).toHaveBeenCalledWith(expect.stringMatching(/题目0.*题目2/su), 2);

  await choose(/^与珀珀的聊天/u);
  await press('全选/清空');
  await press('插入所选 2 条');
  expect(append.mock.lastCall?.[0]).toMatch(/呋塞米怎么起效？.*它抑制共转运体。/su);
});

// Pressing select-all twice ticks both cards and clears them again, hence the 0 on the blocked
// button. The missing decks are looked for only after 利尿剂 is back, when the list is surely drawn.
it('leads through the decks that hold cards, and back to them', async () => {
  renderScreen(Note);
  await choose(/^记忆卡/u);
  await press(/^利尿剂/u);
  await press('全选/清空');
  await press('全选/清空');
  expect(screen.getByRole('button', { name: '插入所选 0 条' })).toHaveProperty('ariaDisabled', 'true');
  await press('返回卡组列表');
  await screen.findByRole('button', { name: /^利尿剂/u });
  expect(screen.queryByText('空卡组')).toBeNull();
  expect(screen.queryByText('肾小管')).toBeNull();
  await press(/^利尿剂/u);
  await tick('螺内酯');
  await press('插入所选 1 条');
  expect(append).toHaveBeenCalledWith(expect.stringContaining('集合管'), 1);
});
