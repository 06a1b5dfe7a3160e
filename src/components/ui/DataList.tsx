import { DataState, type PageData } from './DataState';
import { TopList, type TopListProps } from './TopList';

type DataListProps<T> = Omit<TopListProps<T>, 'data' | 'onRefresh'> & {
  page: PageData;
  /** The rows within the page's data; nothing until it has come. */
  rows: readonly T[] | null | undefined;
  loading?: string;
  failed?: string;
};

/**
 * A page that lists what the server holds:
 *
 *     const notes = useServerData({ ask: api.listNotes, failed: '稍后再试一次。' });
 *     <DataList page={notes} rows={notes.data?.notes} renderItem={…} keyExtractor={…} empty={<EmptyState … />} />
 *
 * The header stays in sight while the rows are on their way, did not come or are none.
 */
export function DataList<T>({ page, rows, loading, failed, empty, ...list }: DataListProps<T>) {
  return (
    <TopList
      {...list}
      data={rows}
      empty={rows ? empty : <DataState page={page} loading={loading} failed={failed} />}
      onRefresh={async () => page.reload()}
    />
  );
}
