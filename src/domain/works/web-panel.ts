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

/** Where the back office at `base` shows a page of its own to the app. */
export function webPanelUrl(base: string, path: string): string {
  if (!isOwnPath(path)) throw new Error('web panel path must be a path of the web-admin origin');
  const url = new URL(path, base).href;
  if (!isAllowedOrigin(url, base)) throw new Error('web panel path left the web-admin origin');
  return withAppMode(url);
}

/** Whether the address lies at the back office itself. One that carries a name or a password is somebody's trick. */
export function isAllowedOrigin(url: string, base: string): boolean {
  const [address, office] = [readAddress(url), readAddress(base)];
  if (!address || !office || !/^https?:$/.test(office.protocol) || address.username || address.password) return false;
  return address.protocol === office.protocol && address.host.toLowerCase() === office.host.toLowerCase();
}

const OPENED_BY_OTHER_APPS = new Set(['https:', 'http:', 'tel:', 'mailto:']);

export const isExternalOpenable = (url: string): boolean => OPENED_BY_OTHER_APPS.has(readAddress(url)?.protocol ?? '');

function readAddress(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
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
