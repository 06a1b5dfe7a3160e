export type AppStateValue = 'active' | 'inactive' | 'background';

/** Whether the app is in front. "inactive" is the short moment in between, when the system covers it. */
export interface AppStateSource {
  current(): AppStateValue;
  subscribe(listener: (state: AppStateValue) => void): () => void;
}
