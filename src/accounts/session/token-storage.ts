/** Where a sign-in client keeps its tokens. A place that is slower to write does so behind these calls. */
export interface TokenStorage {
  get(key: string): string | null;
  set(key: string, value: string): void;
  remove(key: string): void;
}

export const TOKEN_KEYS = {
  access: 'auth.accessToken',
  id: 'auth.idToken',
  refresh: 'auth.refreshToken',
} as const;

/** What a sign-in yields. */
export interface SessionTokens {
  accessToken: string;
  idToken: string;
  refreshToken: string;
}

export class MemoryTokenStorage implements TokenStorage {
  private readonly entries = new Map<string, string>();

  get(key: string): string | null {
    return this.entries.get(key) ?? null;
  }

  set(key: string, value: string): void {
    this.entries.set(key, value);
  }

  remove(key: string): void {
    this.entries.delete(key);
  }
}

/** One account's part of a storage that several accounts share. */
export class SlotTokenStorage implements TokenStorage {
  private readonly base: TokenStorage;
  private readonly prefix: string;

  constructor(base: TokenStorage, prefix: string) {
    this.base = base;
    this.prefix = prefix;
  }

  get(key: string): string | null {
    return this.base.get(this.prefix + key);
  }

  set(key: string, value: string): void {
    this.base.set(this.prefix + key, value);
  }

  remove(key: string): void {
    this.base.remove(this.prefix + key);
  }
}
