import { useSyncExternalStore } from 'react';
import { api } from '@/api';
import type { AppConfig } from '@/contracts/appConfig';
import { singleFlight } from '@/core/overlap';
import { createStore } from '@/core/signals';

/** Until the server has answered, its AI counts as off and own keys as not allowed. */
const DEFAULT_CONFIG: AppConfig = {
  liveAiDisabled: true,
  byokEnabled: false,
  chatMode: 'curated',
  chatInputEnabled: true,
};

/** The server's runtime configuration: one value for the whole app, the same for every account. */
export function createAppConfigStore(fetchConfig: () => Promise<AppConfig>) {
  const state = createStore({ config: DEFAULT_CONFIG, initialLoadReady: false });
  return {
    get: () => state.get(),
    subscribe: state.subscribe,
    /** Never fails: without an answer the last good configuration stays in force. */
    load: singleFlight(async () => {
      const config = await fetchConfig().catch(() => null);
      state.set((held) => ({ config: config ?? held.config, initialLoadReady: true }));
    }),
  };
}

const store = createAppConfigStore(() => api.getAppConfig());

export const getAppConfig = (): AppConfig => store.get().config;
export const loadAppConfig = (): Promise<void> => store.load();

function useConfig<T>(select: (state: ReturnType<typeof store.get>) => T): T {
  const read = () => select(store.get());
  return useSyncExternalStore(store.subscribe, read, read);
}

export const useAppConfig = () => useConfig((state) => state.config);
export const useAppConfigInitialLoadReady = () => useConfig((state) => state.initialLoadReady);
export const useLiveAiDisabled = () => useConfig((state) => state.config.liveAiDisabled);
export const useChatMode = () => useConfig((state) => state.config.chatMode);
