import type { ChatSkillAction, ChatSkillParams } from '@/contracts/skillEnvelope';
import type { TabRouteName } from './routes';

/** The tabs that a chat card may open; bookkeeping opens as a page. */
const CHAT_TABS: readonly string[] = ['宠物', '聊天', '足迹', '任务', '学习'] satisfies TabRouteName[];

export const chatSkillNavigationScope = (route: string): 'tab' | 'root' => (CHAT_TABS.includes(route) ? 'tab' : 'root');

type Navigation = Pick<Extract<ChatSkillAction, { kind: 'navigate' }>, 'route' | 'params'>;

/** The drug cards act once for each request, so that the same card can be tapped twice. */
export function chatSkillNavigationParams(
  { route, params }: Navigation,
  requestId: number,
): ChatSkillParams | undefined {
  return route === '用药学习卡' ? { ...params, requestId } : params;
}
