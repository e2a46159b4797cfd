import type { TokenStorage } from '../../accounts/session/token-storage';

const THIRTY_DAYS_S = 2_592_000;

export const secureAttribute = (protocol: string): string => (protocol === 'http:' ? '' : '; Secure');

/** Keeps the tokens in a web page's cookies, where the pages of the same domain find them. */
export class CookieTokenStorage implements TokenStorage {
  private readonly namespace: string;
  private readonly domain: string;

  constructor({ namespace = '', domain = '' }: { namespace?: string; domain?: string } = {}) {
    this.namespace = namespace && `${namespace}.`;
    this.domain = domain && `; domain=${domain}`;
  }

  get(key: string): string | null {
    const start = `${this.namespace}${key}=`;
    const cookie = document.cookie.split('; ').find((entry) => entry.startsWith(start));
    return cookie === undefined ? null : decodeURIComponent(cookie.slice(start.length));
  }

  set(key: string, value: string): void {
    this.write(key, encodeURIComponent(value), THIRTY_DAYS_S);
  }

  remove(key: string): void {
    this.write(key, '', 0);
  }

  private write(key: string, value: string, maxAge: number): void {
    const attributes = `; path=/; max-age=${maxAge}; SameSite=Lax${secureAttribute(location.protocol)}${this.domain}`;
    document.cookie = `${this.namespace}${key}=${value}${attributes}`;
  }
}
