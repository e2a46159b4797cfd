import { isRecord, parseJson } from '../json';

/** Tells a page of the back office that it runs inside the app. */
export const APP_MODE_PARAM = 'mode';
export const APP_MODE_VALUE = 'app';

/** What a page tells the app that shows it. */
export type WebPanelMessage =
  | { type: 'close' }
  /** The path is one of the back office's own. */
  | { type: 'saved' | 'tokenExpired'; path: string };

export function withAppMode(url: string): string {
  const address = new URL(url);
  address.searchParams.set(APP_MODE_PARAM, APP_MODE_VALUE);
  return address.href;
}

export const isAppModeSearch = (search: string) => new URLSearchParams(search).get(APP_MODE_PARAM) === APP_MODE_VALUE;

export function parseWebViewMessage(text: string): WebPanelMessage | null {
  const message = parseJson(text);
  if (!isRecord(message)) return null;
  const { type, path } = message;
  if (type === 'close') return { type };
  return (type === 'saved' || type === 'tokenExpired') && isOwnPath(path) ? { type, path } : null;
}

/** Browsers read a backslash as a slash and drop tabs and line breaks, so "/\t/…" too would lead to another site. */
const isOwnPath = (path: unknown): path is string => typeof path === 'string' && /^\/(?!\/)[^\\\t\n\r]*$/.test(path);
