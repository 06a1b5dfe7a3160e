/*
 * Decides which of two tabs shares the right end of the dock, and hands that choice to the
 * components below. The stored text is decoded to one of two values, the provider puts the loaded
 * preference into a context, and useDockPreference reads it there. visibleDockRoutes then drops
 * the slot tab that is not wanted from the route list.
 */
import { createContext, type ReactNode, useContext } from 'react';
import type { AccountData } from '@/core/account';
import type { TabRouteName } from '@/navigation/routes';
import { type AccountPreference, useAccountPreference } from '@/session/useAccountPreference';

/** Which of two tabs has the right-most place of the dock. */
export type DockPreference = 'learning' | 'bookkeeping';

export const dockPreferenceKey = (userId: string) => `zounpet.dockPreference.v1.${userId}`;
export const dockPreferenceData: AccountData = {
  name: 'dock preference',
  keys: (userId) => [dockPreferenceKey(userId)],
};

/**
 * Null and unknown text both give 'learning', so a new account needs no stored value.
 */
export const decodeDockPreference = (stored: string | null): DockPreference =>
  stored === 'bookkeeping' ? 'bookkeeping' : 'learning';

const SLOT_TABS: readonly string[] = ['学习', '记账首页'] satisfies TabRouteName[];
export const isSlotTab = (name: string | undefined) => name !== undefined && SLOT_TABS.includes(name);
export const slotTabOf = (preference: DockPreference): TabRouteName =>
  preference === 'bookkeeping' ? '记账首页' : '学习';

/** The five routes on the dock. A slot tab that is on screen stays, whatever the preference says. */
export function visibleDockRoutes<R extends { key: string; name: string }>(
  routes: readonly R[],
  focusedKey: string | undefined,
  preference: DockPreference,
): R[] {
  const focused = routes.find((route) => route.key === focusedKey)?.name;
  // With preference 'learning' but 记账首页 focused, 记账首页 is kept and 学习 is dropped, so the tab in use
  // does not vanish. With neither slot tab focused, the preference decides.
  const kept = isSlotTab(focused) ? focused : slotTabOf(preference);
  return routes.filter((route) => !isSlotTab(route.name) || route.name === kept);
}

const rules = {
  key: dockPreferenceKey,
  decode: decodeDockPreference,
  readError: '暂时无法读取底部常用设置，请重试。',
  saveError: '没有保存成功，原来的常用功能仍保留，请重试。',
};

const DockPreferenceContext = createContext<AccountPreference<DockPreference> | null>(null);

export function DockPreferenceProvider({ children }: { children: ReactNode }) {
  return <DockPreferenceContext value={useAccountPreference(rules)}>{children}</DockPreferenceContext>;
}

export function useDockPreference(): AccountPreference<DockPreference> {
  const state = useContext(DockPreferenceContext);
  if (!state) throw new Error('DockPreferenceProvider is required');
  return state;
}
