/*
 * Shows a list page filled, empty, loading or failed, as chosen by tabs in its header. The chosen
 * state picks the rows: an array, possibly empty, means loaded, while null means loading or,
 * together with an error, failed. Pressing a row swaps the list for a page inside the same
 * component, so the chosen tab survives the visit.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Text } from 'react-native';
import {
  Button,
  Card,
  EmptyState,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  NavRow,
  RowGroup,
  Screen,
  Tabs,
  useBackCloses,
} from '@/components/ui';
import { DataList } from '@/components/ui/DataList';

/**
 * The literal values form the type of the state, so the rows lookup has to cover each of them.
 */
const STATES = [
  { value: 'rows', label: '有' },
  { value: 'none', label: '没有' },
  { value: 'waiting', label: '在路上' },
  { value: 'failed', label: '没来' },
] as const;

/**
 * Ids run from 0 to 1999 while titles count from 1, so id 0 is 第 1 条笔记.
 */
const NOTES = Array.from({ length: 2000 }, (_, id) => ({ id, title: `第 ${id + 1} 条笔记` }));

/** A long page in each of its states, with a page of its own within it. */
export function KitList() {
  const { goBack } = useNavigation();
  const [state, setState] = useState<(typeof STATES)[number]['value']>('rows');
  const [note, setNote] = useState<string | null>(null);
  // Stands before the early return so that the hooks run in the same order on each render. It is
  // active only while a note is open; the note's header calls goBack and does not clear the note
  // itself.
  useBackCloses(note !== null, () => setNote(null));
  // Only the failed state has an error; reload switches to the filled rows and thereby clears it.
  const error = state === 'failed' ? '网络断开了，连上之后再试一次。' : null;

  // While the note is shown the list is unmounted, but state lives in this component and is kept.
  if (note) {
    return (
      <GlassHeaderScreen title={note} onBack={goBack}>
        <Screen contentStyle={{ paddingTop: HEADER_CONTENT_INSET }}>
          <Text>返回先关掉这一页，再离开列表。</Text>
        </Screen>
      </GlassHeaderScreen>
    );
  }
  return (
    <GlassHeaderScreen title="笔记" onBack={goBack}>
      <DataList
        page={{ data: null, error, reload: () => setState('rows') }}
        rows={{ rows: NOTES, none: [], waiting: null, failed: null }[state]}
        header={<Tabs choices={STATES} chosen={state} onChoose={setState} />}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => (
          <RowGroup>
            <NavRow last title={item.title} onPress={() => setNote(item.title)} />
          </RowGroup>
        )}
        failed="笔记没加载出来"
        empty={
          <Card tone="solid" padding={0}>
            <EmptyState
              title="还没有笔记"
              action={<Button label="写一条" size="sm" onPress={() => setState('rows')} />}
            />
          </Card>
        }
      />
    </GlassHeaderScreen>
  );
}
