import type { WebViewFacility } from './web-view';

export const webView: WebViewFacility | null = null;
