import { decodeJwtPayload, type IdTokenResult } from '../../api/id-token';
import { houseNow } from '../../store/server-clock';
import { MemoryTokenStorage, TOKEN_KEYS, type SessionTokens, type TokenStorage } from './token-storage';
import type { UserPool } from './user-pool';

const EXPIRY_MARGIN_S = 60;
const REFUSALS = new Set(['NotAuthorizedException', 'RefreshTokenReuseException']);

export interface AuthClientOptions {
  pool: UserPool;
  clientId: string;
  storage: TokenStorage;
  /** Whether the pool gives a new refresh token with every renewal. */
  refreshMode: 'rotating' | 'classic';
  /** Runs after the pool has refused to renew the session. */
  onSessionRejected?: () => void;
}

export interface AuthAnswer {
  AuthenticationResult?: { AccessToken?: string; IdToken?: string; RefreshToken?: string };
  ChallengeName?: string;
  Session?: string;
}

export const normalizeEmail = (email: string): string => email.trim().toLowerCase();

export const errorName = (error: unknown): string => (error instanceof Error ? error.name : '');

/** The sign-in session of one person at the cloud's user pool. */
export class AuthClient {
  protected readonly pool: UserPool;
  protected readonly clientId: string;
  protected storage: TokenStorage;
  private readonly refreshMode: AuthClientOptions['refreshMode'];
  private readonly onSessionRejected?: () => void;
  private refreshing: Promise<IdTokenResult> | null = null;

  constructor(options: AuthClientOptions) {
    this.pool = options.pool;
    this.clientId = options.clientId;
    this.storage = options.storage;
    this.refreshMode = options.refreshMode;
    this.onSessionRejected = options.onSessionRejected;
  }

  async signIn(email: string, password: string, metadata?: Record<string, string>): Promise<SessionTokens> {
    return this.storeAuthResult(await this.initiatePasswordAuth(email, password, metadata));
  }

  adoptSession(tokens: SessionTokens): void {
    // First what can't be had again: the one before is spent, and an app that dies now would have to sign in anew.
    this.storage.set(TOKEN_KEYS.refresh, tokens.refreshToken);
    this.storage.set(TOKEN_KEYS.access, tokens.accessToken);
    this.storage.set(TOKEN_KEYS.id, tokens.idToken);
  }

  /** Only on this device: the pool isn't told. */
  signOut(): void {
    for (const key of Object.values(TOKEN_KEYS)) this.storage.remove(key);
  }

  /**
   * Signs out for good. The slot may soon be another person's, and whoever still holds this client, or waits for its
   * renewal, must not get that person's token.
   */
  retire(): void {
    this.signOut();
    this.storage = new MemoryTokenStorage();
  }

  hasStoredSession(): boolean {
    return this.storage.get(TOKEN_KEYS.refresh) !== null;
  }

  async getIdToken(): Promise<string | null> {
    const result = await this.getIdTokenResult();
    return result.status === 'ok' ? result.idToken : null;
  }

  async getIdTokenResult(): Promise<IdTokenResult> {
    const idToken = this.storage.get(TOKEN_KEYS.id);
    if (idToken && !isExpired(idToken)) return { status: 'ok', idToken };
    const refreshToken = this.storage.get(TOKEN_KEYS.refresh);
    if (!refreshToken) return { status: 'noSession' };
    // A rotating refresh token works once, so everybody who asks meanwhile waits for the same renewal.
    this.refreshing ??= this.refresh(refreshToken).finally(() => (this.refreshing = null));
    return this.refreshing;
  }

  private async refresh(refreshToken: string): Promise<IdTokenResult> {
    let renewed: AuthAnswer['AuthenticationResult'];
    let refused = false;
    try {
      renewed = (await this.requestRenewal(refreshToken)).AuthenticationResult;
    } catch (error) {
      refused = REFUSALS.has(errorName(error));
    }

    const current = this.storage.get(TOKEN_KEYS.refresh);
    if (current !== refreshToken) {
      // Somebody signed in or out while the pool was thinking: what it says concerns a session that is over.
      const idToken = this.storage.get(TOKEN_KEYS.id);
      if (!current) return { status: 'noSession' };
      return idToken && !isExpired(idToken) ? { status: 'ok', idToken } : { status: 'unavailable' };
    }
    if (refused) {
      this.signOut();
      this.onSessionRejected?.();
      return { status: 'rejected' };
    }
    const { AccessToken: accessToken, IdToken: idToken, RefreshToken: rotated } = renewed ?? {};
    if (!accessToken || !idToken) return { status: 'unavailable' };
    this.adoptSession({ accessToken, idToken, refreshToken: rotated || refreshToken });
    return { status: 'ok', idToken };
  }

  private requestRenewal(refreshToken: string): Promise<AuthAnswer> {
    return this.refreshMode === 'rotating'
      ? this.pool('GetTokensFromRefreshToken', { ClientId: this.clientId, RefreshToken: refreshToken })
      : this.pool('InitiateAuth', {
          ClientId: this.clientId,
          AuthFlow: 'REFRESH_TOKEN_AUTH',
          AuthParameters: { REFRESH_TOKEN: refreshToken },
        });
  }

  protected initiatePasswordAuth(
    email: string,
    password: string,
    metadata?: Record<string, string>,
  ): Promise<AuthAnswer> {
    return this.pool('InitiateAuth', {
      ClientId: this.clientId,
      AuthFlow: 'USER_PASSWORD_AUTH',
      AuthParameters: { USERNAME: normalizeEmail(email), PASSWORD: password },
      ClientMetadata: metadata,
    });
  }

  /** The pool may ask for something else first (a new password, a code), which the till has no screen for. */
  protected storeAuthResult({ AuthenticationResult: result, ChallengeName }: AuthAnswer): SessionTokens {
    if (!result?.AccessToken || !result.IdToken || !result.RefreshToken)
      throw new Error(`Unsupported auth challenge: ${ChallengeName ?? 'unknown'}`);
    const tokens = { accessToken: result.AccessToken, idToken: result.IdToken, refreshToken: result.RefreshToken };
    this.adoptSession(tokens);
    return tokens;
  }
}

/** A token that can't be read is as good as expired: a new one replaces it. */
function isExpired(idToken: string): boolean {
  try {
    const { exp } = decodeJwtPayload(idToken);
    // The cloud's clock is what counts: by its own, a tablet that is behind would send what the cloud refuses, and one that
    // is an hour ahead would renew its session with every call.
    return typeof exp !== 'number' || exp <= houseNow().getTime() / 1000 + EXPIRY_MARGIN_S;
  } catch {
    return true;
  }
}
