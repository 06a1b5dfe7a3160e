import type { CollectionItem } from '@/contracts/collections';
import type { Destination } from '@/navigation/quickLinks';
import { STACK_ROUTES, TAB_ROUTES } from '@/navigation/routes';

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

/** The learning tab opens the cards of a subject only when it is told which exam they are for. */
function knowledgeCards({ routeParams }: Pick<CollectionItem, 'routeParams'>, now: number) {
  const { screen, examType, subject, knowledgeCardId } = routeParams ?? {};
  if (screen !== 'cards' || typeof examType !== 'string' || typeof subject !== 'string') return undefined;
  return {
    openKnowledgeCardQuick: { requestId: now, examType, subject, knowledgeCardId: textOrNull(knowledgeCardId) },
  };
}

/** Where a collected item came from. Null for none, and for a page that this app does not have. */
export function sourceOf(item: Pick<CollectionItem, 'route' | 'routeParams'>, now = Date.now()): Destination | null {
  if (item.route === '学习') return { tab: '学习', params: knowledgeCards(item, now) };
  if (item.route === '聊天') return { tab: '聊天' };
  const params = item.routeParams ?? undefined;
  const tab = TAB_ROUTES.find((name) => name === item.route);
  if (tab) return { tab, params };
  const route = STACK_ROUTES.find((name) => name === item.route);
  return route && route !== 'Tabs' ? { route, params } : null;
}
