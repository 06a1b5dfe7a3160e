/** Work that only pays while somebody looks at it. */
export const shouldRunForegroundPolling = ({
  enabled,
  isFocused,
  appState,
}: {
  enabled: boolean;
  isFocused: boolean;
  appState: string;
}) => enabled && isFocused && appState === 'active';
