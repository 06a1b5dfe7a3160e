/*
 * Switches between three pages of one screen, the list, the creation form and a single pack, by
 * local state instead of separate routes. A pack id in the route params opens that pack directly,
 * on the first render and again when the params change. The capabilities and the list are loaded
 * together here and handed down, so the child pages must accept null until the answer arrives.
 * Both ways of changing page through open and backToList also reload that data.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { useAppDialog, useBackCloses } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import { PackCreation } from './packs/PackCreation';
import { PackDetail } from './packs/PackDetail';
import { PackList } from './packs/PackList';

type View = { page: 'list' } | { page: 'create' } | { page: 'detail'; packId: string };

/**
 * Route params are untyped, so the id counts only as a non-empty string: { packId: 'a1' } gives
 * the detail view, while missing params, '' or 7 give null.
 */
const detailOf = (params: unknown): View | null => {
  const { packId } = (params ?? {}) as { packId?: unknown };
  return typeof packId === 'string' && packId ? { page: 'detail', packId } : null;
};

/** Questions and cards of one's own material: made, practised and taken further. */
export function PersonalStudyPackScreen() {
  const navigation = useNavigation();
  const { params } = useRoute();
  const dialog = useAppDialog();
  const [view, setView] = useState<View>(() => detailOf(params) ?? { page: 'list' });
  const packs = useServerData({
    ask: async (token) => {
      const [capabilities, list] = await Promise.all([
        api.getPersonalStudyPackCapabilities(token),
        api.listPersonalStudyPacks(token),
      ]);
      // The two requests succeed or fail together, because one rejection rejects the pair.
      return { ...capabilities, packs: list.packs };
    },
    everyMs: 0,
    failed: '操作没有完成，请稍后重试。',
  });
  useEffect(() => {
    // Covers a navigation that reaches this screen while it is already mounted, when the initial
    // state no longer runs. Params without an id leave the current view alone.
    const asked = detailOf(params);
    if (asked) setView(asked);
  }, [params]);

  function backToList() {
    setView({ page: 'list' });
    void packs.reload();
  }
  useBackCloses(view.page !== 'list', backToList);
  // Also serves a continuation opened from another pack's page. The changed key then remounts
  // PackDetail, so no open sheet, polling state or request id carries over.
  const open = (packId: string) => {
    setView({ page: 'detail', packId });
    void packs.reload();
  };

  switch (view.page) {
    case 'list':
      return (
        <PackList page={packs} onBack={navigation.goBack} onCreate={() => setView({ page: 'create' })} onOpen={open} />
      );
    case 'create':
      return <PackCreation capabilities={packs.data} dialog={dialog} onBack={backToList} onMade={open} />;
    case 'detail':
      return (
        <PackDetail
          key={view.packId}
          packId={view.packId}
          capabilities={packs.data}
          dialog={dialog}
          onBack={backToList}
          onOpen={open}
        />
      );
  }
}
