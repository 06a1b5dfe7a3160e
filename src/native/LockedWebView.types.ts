import type { StyleProp, ViewStyle } from 'react-native';

export type LockedWebViewHandle = {
  /** Marks the page's root element, for style rules that depend on it. */
  setRootAttribute(name: string, value: string): void;
};

export type LockedWebViewProps = {
  /** The whole page. It is loaded anew when the text changes. */
  html: string;
  style?: StyleProp<ViewStyle>;
  /** Transparent by default. */
  backgroundColor?: string;
  /** Lets the user scroll and zoom the page. */
  scrolls?: boolean;
  accessibilityLabel?: string;
  /** What the page's scripts hand to `window.ReactNativeWebView.postMessage`. */
  onMessage?(text: string): void;
  onLoad?(): void;
  onError?(): void;
  /** The system ended the page's process. A browser never tells. */
  onProcessGone?(): void;
  /** The page tried to go elsewhere or to open a window, and was refused. A browser refuses without a word. */
  onNavigationRefused?(url: string): void;
  ref?: React.Ref<LockedWebViewHandle>;
};
