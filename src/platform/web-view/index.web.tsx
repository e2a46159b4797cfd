import { useEffect, useLayoutEffect, useRef } from 'react';
import type { WebViewFacility, WebViewProps } from './web-view';

/** A browser lets nobody into a frame of another origin, but all ports of one host share their cookies. */
function runHere(script: string): void {
  const element = document.createElement('script');
  element.textContent = script;
  document.head.append(element);
  element.remove();
}

function Page({ url, scripts, onMessage, onFailed }: WebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  useLayoutEffect(() => {
    runHere(scripts.opening);
    return () => runHere(scripts.closing);
  }, [scripts]);

  useEffect(() => {
    const hear = ({ source, data, origin }: MessageEvent<unknown>) => {
      if (source === frame.current?.contentWindow && typeof data === 'string') onMessage(data, origin);
    };
    window.addEventListener('message', hear);
    return () => window.removeEventListener('message', hear);
  }, [onMessage]);

  // A frame doesn't tell that its page couldn't be reached.
  useEffect(() => {
    const asking = new AbortController();
    fetch(url, { mode: 'no-cors', signal: asking.signal }).catch(() => asking.signal.aborted || onFailed());
    return () => asking.abort();
  }, [url, onFailed]);

  return (
    <iframe
      ref={frame}
      src={url}
      title="Pannello web"
      sandbox="allow-scripts allow-same-origin allow-forms"
      style={{ flex: 1, width: '100%', border: 0 }}
    />
  );
}

export const webView: WebViewFacility | null = {
  View: Page,
  scriptOrigin(url) {
    const { hostname, origin } = new URL(url);
    return hostname === window.location.hostname ? window.location.origin : origin;
  },
};
