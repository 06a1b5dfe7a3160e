/*
 * Shows a page from its text in a `WebView` with storage, cache, cookies and file access switched
 * off. What the page posts goes to `onMessage`; in the other direction the handle in `ref` runs a
 * small script in the page. A navigation that is turned down or a window that is asked for is told
 * through `onNavigationRefused`.
 */
import { useImperativeHandle, useMemo, useRef } from 'react';
import { WebView } from 'react-native-webview';
import type { LockedWebViewProps } from './LockedWebView.types';

export type { LockedWebViewHandle, LockedWebViewProps } from './LockedWebView.types';

/** One page of the app's own, given as text, that can reach neither files nor storage and never leaves itself. */
export function LockedWebView({
  html,
  style,
  backgroundColor = 'transparent',
  scrolls = false,
  accessibilityLabel,
  onMessage,
  onLoad,
  onError,
  onProcessGone,
  onNavigationRefused,
  ref,
}: LockedWebViewProps) {
  const view = useRef<WebView>(null);
  // Stays the same object while the text is the same, so a render for another reason hands the
  // view no new source. The base address is the very one that the navigation check below lets
  // through.
  const source = useMemo(() => ({ html, baseUrl: 'about:blank' }), [html]);
  // The empty list is enough because `view.current` is read at each call. Before the view is
  // mounted a call does nothing.
  useImperativeHandle(
    ref,
    () => ({
      // `JSON.stringify` turns both texts into script literals, so a value such as `a"b` arrives
      // as `"a\"b"` and cannot end the string early. The closing `true` gives the script a plain
      // result.
      setRootAttribute: (name, value) =>
        view.current?.injectJavaScript(
          `document.documentElement.setAttribute(${JSON.stringify(name)},${JSON.stringify(value)});true;`,
        ),
    }),
    [],
  );
  return (
    <WebView
      ref={view}
      source={source}
      style={[{ backgroundColor }, style]}
      accessibilityLabel={accessibilityLabel}
      originWhitelist={['about:*']}
      onShouldStartLoadWithRequest={({ url }) => {
        // Compared as a whole, so even `about:srcdoc`, which fits the whitelist, is refused here
        // and reported.
        if (url === 'about:blank') return true;
        onNavigationRefused?.(url);
        return false;
      }}
      onOpenWindow={({ nativeEvent }) => onNavigationRefused?.(nativeEvent.targetUrl)}
      onMessage={({ nativeEvent }) => onMessage?.(nativeEvent.data)}
      onLoadEnd={() => onLoad?.()}
      onError={() => onError?.()}
      onHttpError={() => onError?.()}
      onRenderProcessGone={() => onProcessGone?.()}
      javaScriptEnabled
      domStorageEnabled={false}
      cacheEnabled={false}
      incognito
      allowFileAccess={false}
      allowFileAccessFromFileURLs={false}
      allowUniversalAccessFromFileURLs={false}
      thirdPartyCookiesEnabled={false}
      sharedCookiesEnabled={false}
      mixedContentMode="never"
      setSupportMultipleWindows={false}
      textZoom={100}
      scalesPageToFit={false}
      scrollEnabled={scrolls}
      setBuiltInZoomControls={scrolls}
      setDisplayZoomControls={false}
      showsHorizontalScrollIndicator={scrolls}
      showsVerticalScrollIndicator={scrolls}
      overScrollMode="never"
      androidLayerType="hardware"
    />
  );
}
