/*
 * Checks which routes a chat card opens as tabs and which parameters it passes on.
 */
import { expect, it } from 'vitest';
import { chatSkillNavigationParams, chatSkillNavigationScope } from './chatSkillNavigation';

it('opens bookkeeping as a page, and the drug cards anew for each tap', () => {
  expect(['学习', '记账首页', '记账'].map(chatSkillNavigationScope)).toEqual(['tab', 'root', 'root']);
  expect(chatSkillNavigationParams({ route: '设置' }, 7)).toBeUndefined();
  // The 7 of this tap replaces the 1 stored in the card.
  expect(chatSkillNavigationParams({ route: '用药学习卡', params: { query: '呋塞米', requestId: 1 } }, 7)).toEqual({
    query: '呋塞米',
    requestId: 7,
  });
});
