/*
 * Switches between a library of knowledge trees and one open tree. The `open` state decides which
 * is shown: it is filled by a finished generation, by a tap in the library or by a deep link, and
 * closing the tree empties it and reloads the list. Lists, generation and consent are held here
 * and not in the views, so they survive the switch. Existing trees go through `openExisting`,
 * which picks the source and drops outdated answers.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { useAppDialog, useBackCloses } from '@/components/ui';
import { useContributionConsent } from '@/components/useContributionConsent';
import { useServerData } from '@/components/useServerData';
import type { KnowledgeTree, KnowledgeTreeWeakNode } from '@/contracts/knowledgeTrees';
import { useGeneration } from '@/core/generation';
import { resolveKnowledgeTreeDeepLink } from '@/knowledge/trees';
import { useAuth } from '@/session/authContext';
import { TreeLibrary } from './knowledgeTree/TreeLibrary';
import { TreeView } from './knowledgeTree/TreeView';
import { useTreeGeneration } from './knowledgeTree/useTreeGeneration';

/**
 * Typed as unknown because nothing checks route params at run time; each value is tested before it
 * is used.
 */
type KnowledgeTreeRouteParams = { prefillInput?: unknown; sourceType?: unknown; weakReview?: unknown };

/**
 * `nodeId` is the node to open the tree at, or null when no particular one was asked for.
 */
export type OpenTree = { id: string; tree: KnowledgeTree; nodeId: string | null };

const CONSENT = {
  title: '继续生成知识内容',
  gives: '你输入的主题',
  makes: '生成；经筛查合格的知识树和练习题可加入公共知识池',
};

/**
 * Anything that is not a string counts as empty text, so a malformed param cannot reach the input.
 */
const textIn = (value: unknown) => (typeof value === 'string' ? value : '');

/** Topics as trees: one's own, or those that everybody learns from. */
export function KnowledgeTreeScreen() {
  const navigation = useNavigation();
  const params = useRoute().params as KnowledgeTreeRouteParams | undefined;
  const { token } = useAuth();
  const dialog = useAppDialog();
  const publicPool = useLiveAiDisabled();
  // Each load takes a check from here, and its answer counts only while that check still holds.
  const loads = useGeneration(token);
  const [scope, setScope] = useState<'all' | 'weak'>(params?.weakReview === true ? 'weak' : 'all');
  const [open, setOpen] = useState<OpenTree | null>(null);
  // The key changes with the source, which keeps the public list and one's own list apart. A reply
  // without `trees` is read as an empty list.
  const trees = useServerData({
    key: publicPool ? 'public' : 'own',
    ask: async (asker) =>
      (await (publicPool ? api.listPublicKnowledgeTrees(asker) : api.listKnowledgeTrees(asker))).trees ?? [],
    failed: '刚才没读到列表，这不代表你的知识树没了——请检查网络后重新加载。',
  });
  const weakNodes = useServerData({
    ask: async (asker) => (await api.listKnowledgeTreeWeakNodes(asker)).nodes ?? [],
    failed: '请检查网络后重试。',
  });
  const consent = useContributionConsent(dialog, CONSENT);
  const generation = useTreeGeneration({
    dialog,
    consent,
    // The finished tree is shown straight from the result, without fetching it again; the reload
    // brings it into the list behind.
    onMade(tree, id) {
      setOpen({ id, tree, nodeId: null });
      void trees.reload();
    },
  });

  function closeTree() {
    setOpen(null);
    void trees.reload();
  }
  useBackCloses(open !== null, closeTree);

  // Looks in the likelier place first and falls back on a 404 alone. Normally that is one's own
  // trees, then the public ones; with `publicPool` the order is turned round. With `publicTree`
  // only the public source is asked. Failures end in a notice and do not reject, so callers may
  // simply await it.
  async function openExisting(id: string, nodeId: string | null = null, publicTree = false) {
    if (!token) return;
    const isCurrent = loads.next();
    const ways = [api.getKnowledgeTree, api.getPublicKnowledgeTree];
    if (publicTree || publicPool) ways.reverse();
    const [first, second] = ways;
    try {
      // Other errors, such as a lost connection, are passed on at once: they do not show that the
      // tree is absent from the first source.
      const { tree } = await first(token, id).catch((error) => {
        if (publicTree || !(error instanceof ApiError) || error.status !== 404) throw error;
        return second(token, id);
      });
      if (isCurrent()) setOpen({ id, tree, nodeId });
    } catch (error) {
      // A failure of an abandoned load stays silent, as the learner has moved on to something
      // else.
      if (!isCurrent()) return;
      const message = userFacingErrorMessage(error, '这棵知识树打不开了，换一个试试～');
      dialog.showNotice({ title: '打开失败', tone: 'danger', message });
    }
  }

  async function openWeakNode({ treeId, nodeId }: KnowledgeTreeWeakNode) {
    await openExisting(treeId, nodeId);
    void weakNodes.reload();
  }

  const { setInput } = generation;
  const applied = useRef(params);
  useEffect(() => {
    if (!params || applied.current === params) return;
    applied.current = params;
    setInput({ text: textIn(params.prefillInput), sourceType: textIn(params.sourceType) });
    // Only ever switches to the weak nodes. Params without the flag leave the chosen scope as it
    // is.
    if (params.weakReview === true) setScope('weak');
  }, [params, setInput]);

  const link = resolveKnowledgeTreeDeepLink(params);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each link is followed once, as soon as somebody is signed in
  useEffect(() => {
    // Without a token nothing is cleared, so the link waits in the params until the effect runs
    // again after sign-in.
    if (!link || !token) return;
    // setParams merges into the existing params, so a key has to be overwritten with undefined to
    // be cleared. `link` still holds the old values for the call below.
    const followed = { openTreeId: undefined, openNodeId: undefined, treeId: undefined, nodeId: undefined };
    navigation.setParams({ ...followed, publicTree: undefined } as never);
    void openExisting(link.treeId, link.nodeId, link.publicTree);
  }, [link?.requestKey, token]);

  if (open) {
    // The key joins tree and node, so moving to another node of the same tree also mounts a fresh
    // view.
    return (
      <TreeView
        key={`${open.id} ${open.nodeId}`}
        open={open}
        publicPool={publicPool}
        consent={consent}
        dialog={dialog}
        onBack={closeTree}
        onPractised={() => void weakNodes.reload()}
      />
    );
  }
  return (
    <TreeLibrary
      trees={trees}
      weakNodes={weakNodes}
      publicPool={publicPool}
      scope={scope}
      onScope={setScope}
      generation={generation}
      consent={consent}
      dialog={dialog}
      onBack={navigation.goBack}
      onOpen={(id) => void openExisting(id)}
      onOpenWeak={(node) => void openWeakNode(node)}
    />
  );
}
