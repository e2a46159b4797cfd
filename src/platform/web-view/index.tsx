import { useLayoutEffect, useRef } from 'react';
import { WebView, type WebView as View } from 'react-native-webview';
import type { WebViewFacility, WebViewProps } from './web-view';

/** Android has one cookie jar for the whole app; pages that are signed in have one of their own. */
const PROFILE = 'web-panel';

function Page({ url, scripts, shouldLoad, onMessage, onFailed }: WebViewProps) {
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    const shown = view.current;
    return () => shown?.injectJavaScript(scripts.closing);
  }, [scripts]);
  return (
    <WebView
      ref={view}
      source={{ uri: url }}
      profile={PROFILE}
      incognito
      injectedJavaScriptBeforeContentLoaded={scripts.opening}
      injectedJavaScriptBeforeContentLoadedForMainFrameOnly
      // Every address comes to `shouldLoad`: what isn't listed here would be opened elsewhere without asking.
      originWhitelist={['*']}
      // Android asks only about the main frame, and doesn't say so.
      onShouldStartLoadWithRequest={(request) => shouldLoad(request.url, request.isTopFrame !== false)}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data, nativeEvent.url)}
      onError={onFailed}
      onRenderProcessGone={onFailed}
      renderError={() => <></>}
      javaScriptEnabled
      domStorageEnabled
      thirdPartyCookiesEnabled={false}
      sharedCookiesEnabled={false}
      allowFileAccess={false}
      allowFileAccessFromFileURLs={false}
      allowUniversalAccessFromFileURLs={false}
      setSupportMultipleWindows={false}
      javaScriptCanOpenWindowsAutomatically={false}
      mixedContentMode="never"
      allowsLinkPreview={false}
      webviewDebuggingEnabled={false}
    />
  );
}

export const webView: WebViewFacility | null = { View: Page, scriptOrigin: (url) => new URL(url).origin };
