/*
 * Renders one list through its four states in turn and compares which of the known texts are
 * present. The header has to stay in all of them.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { DataList } from './DataList';

test('a page says whether its rows are on their way, did not come, are none or are there', () => {
  const reload = vi.fn();
  // Null rows stand for not loaded and an empty array for loaded without results, so the two must
  // lead to different texts.
  const page = (rows: string[] | null, error: string | null = null) => (
    <DataList
      page={{ data: rows, error, reload }}
      rows={rows}
      keyExtractor={(row) => row}
      renderItem={({ item }) => <Text>{item}</Text>}
      header={<Text>筛选</Text>}
      empty={<Text>还没有笔记</Text>}
    />
  );
  const { rerender } = render(page(null));
  // Keeps the order of this array, so the checks prove presence and not the order on screen. The
  // second row, 病历, isn't looked for.
  const seen = () =>
    ['筛选', '正在读取…', '网络断开了', '还没有笔记', '心电图'].filter((text) => screen.queryByText(text));
  expect(seen()).toEqual(['筛选', '正在读取…']);
  rerender(page(null, '网络断开了'));
  expect(seen()).toEqual(['筛选', '网络断开了']);
  fireEvent.click(screen.getByRole('button', { name: '重新加载' }));
  expect(reload).toHaveBeenCalledOnce();
  rerender(page([]));
  expect(seen()).toEqual(['筛选', '还没有笔记']);
  rerender(page(['心电图', '病历']));
  expect(seen()).toEqual(['筛选', '心电图']);
});
