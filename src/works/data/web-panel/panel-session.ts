import { cookieNamespace } from '../../../accounts/session/cookie-namespace';
import type { PageScripts } from '../../../platform/web-view/web-view';

const ID_TOKEN_COOKIE_MAX_AGE_S = 3600;

/** Three parts of letters that no script and no cookie reads as anything else. */
const ID_TOKEN = /^[\w-]+\.[\w-]+\.[\w-]+$/;

interface CookieStorage {
  namespace: string;
  domain: string | null;
}

/** The pages of "admin.…" share their cookies with their sisters; any other host keeps its own. */
export function cookieStorageFor(base: string): CookieStorage {
  const parent = /^admin(\..+\..+)$/.exec(new URL(base).hostname.toLowerCase())?.[1] ?? null;
  return { namespace: cookieNamespace(parent ?? ''), domain: parent };
}

interface CookiePlace extends CookieStorage {
  /** Of the page that may run the scripts: any other one gets nothing from them. */
  origin: string;
  secure: boolean;
}

/** Signs a page in, and out again when it is closed; null for a token that isn't one. Neither is ever logged. */
export function sessionInjection({ idToken }: { idToken: string }, place: CookiePlace): PageScripts | null {
  if (!ID_TOKEN.test(idToken)) return null;
  return {
    opening: cookieScript(encodeURIComponent(idToken), ID_TOKEN_COOKIE_MAX_AGE_S, place),
    closing: cookieScript('', 0, place),
  };
}

function cookieScript(value: string, maxAge: number, { namespace, domain, origin, secure }: CookiePlace): string {
  const attributes = [
    'path=/',
    `max-age=${maxAge}`,
    'SameSite=Lax',
    ...(secure ? ['Secure'] : []),
    ...(domain ? [`domain=${domain}`] : []),
  ];
  const cookie = [`${namespace}.auth.idToken=${value}`, ...attributes].join('; ');
  return `if (window.location.origin === ${JSON.stringify(origin)}) document.cookie = ${JSON.stringify(cookie)};\ntrue;`;
}
