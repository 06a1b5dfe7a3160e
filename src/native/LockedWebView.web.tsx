import { useEffect, useImperativeHandle, useMemo, useRef } from 'react';
import { View } from 'react-native';
import type { LockedWebViewProps } from './LockedWebView.types';

export type { LockedWebViewHandle, LockedWebViewProps } from './LockedWebView.types';

/** Gives the page the same way to speak as on the phone, and lets its root be marked. It runs before the page's own rules. */
const BRIDGE = `<script>(()=>{const up=parent;
window.ReactNativeWebView={postMessage:(text)=>up.postMessage({lockedWebView:String(text)},'*')};
addEventListener('message',({source,data})=>{if(source===up&&data&&data.rootAttribute)document.documentElement.setAttribute(...data.rootAttribute)});
})()</script>`;

function withBridge(html: string): string {
  const head = /<head[^>]*>/iu.exec(html) ?? /<html[^>]*>/iu.exec(html) ?? /<!doctype[^>]*>/iu.exec(html);
  const at = head ? head.index + head[0].length : 0;
  return html.slice(0, at) + BRIDGE + html.slice(at);
}

/** One page of the app's own, given as text, that can reach neither files nor storage and never leaves itself. */
export function LockedWebView({
  html,
  style,
  backgroundColor = 'transparent',
  scrolls = false,
  accessibilityLabel = '',
  onMessage,
  onLoad,
  onError,
  ref,
}: LockedWebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const page = useMemo(() => withBridge(html), [html]);
  const listener = useRef(onMessage);
  listener.current = onMessage;

  useEffect(() => {
    const heard = ({ source, data }: MessageEvent) => {
      if (source !== frame.current?.contentWindow || typeof data?.lockedWebView !== 'string') return;
      listener.current?.(data.lockedWebView);
    };
    window.addEventListener('message', heard);
    return () => window.removeEventListener('message', heard);
  }, []);
  useImperativeHandle(
    ref,
    () => ({
      setRootAttribute: (name, value) =>
        frame.current?.contentWindow?.postMessage({ rootAttribute: [name, value] }, '*'),
    }),
    [],
  );
  return (
    <View style={[{ backgroundColor }, style]}>
      <iframe
        ref={frame}
        title={accessibilityLabel}
        // Without an origin of its own choosing the page has no storage, no cookies and no way to the app's page.
        sandbox="allow-scripts"
        srcDoc={page}
        scrolling={scrolls ? 'auto' : 'no'}
        style={{ border: 0, width: '100%', height: '100%', display: 'block', colorScheme: 'light' }}
        onLoad={() => onLoad?.()}
        onError={() => onError?.()}
      />
    </View>
  );
}
