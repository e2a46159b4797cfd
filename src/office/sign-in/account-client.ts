import { decodeJwtPayload } from '../../api/id-token';
import { AuthClient, normalizeEmail } from '../../accounts/session/auth-client';
import { TOKEN_KEYS } from '../../accounts/session/token-storage';

type Metadata = Record<string, string>;

/** What people do with their own account on the web: open it, confirm it, and change how they sign in. */
export class AccountClient extends AuthClient {
  async signUp(email: string, password: string, metadata?: Metadata): Promise<{ userConfirmed: boolean }> {
    const answer = await this.pool<{ UserConfirmed?: boolean }>('SignUp', {
      ...this.user(email),
      Password: password,
      ClientMetadata: metadata,
    });
    return { userConfirmed: answer.UserConfirmed ?? false };
  }

  async confirmSignUp(email: string, code: string): Promise<void> {
    await this.pool('ConfirmSignUp', { ...this.user(email), ConfirmationCode: code });
  }

  async resendConfirmationCode(email: string, metadata?: Metadata): Promise<void> {
    await this.pool('ResendConfirmationCode', { ...this.user(email), ClientMetadata: metadata });
  }

  async requestPasswordReset(email: string, metadata?: Metadata): Promise<void> {
    await this.pool('ForgotPassword', { ...this.user(email), ClientMetadata: metadata });
  }

  async confirmPasswordReset(email: string, code: string, password: string): Promise<void> {
    await this.pool('ConfirmForgotPassword', { ...this.user(email), ConfirmationCode: code, Password: password });
    await this.signInAndGlobalSignOut(email, password);
  }

  /** Whoever else was signed in with the old password is out. */
  async signInAndGlobalSignOut(email: string, password: string): Promise<void> {
    const { AuthenticationResult } = await this.initiatePasswordAuth(email, password);
    if (AuthenticationResult?.AccessToken) await this.globalSignOut(AuthenticationResult.AccessToken);
    this.signOut();
  }

  async changePassword(previous: string, proposed: string): Promise<void> {
    const accessToken = this.storage.get(TOKEN_KEYS.access);
    if (!accessToken) throw new Error('Not signed in');
    await this.pool('ChangePassword', {
      AccessToken: accessToken,
      PreviousPassword: previous,
      ProposedPassword: proposed,
    });
    await this.globalSignOut(accessToken);
    this.signOut();
  }

  /** For whoever has signed in with codes only so far. */
  async setFirstPassword(proposed: string): Promise<void> {
    await this.pool('ChangePassword', { AccessToken: await this.freshAccessToken(), ProposedPassword: proposed });
  }

  async freshAccessToken(): Promise<string> {
    const { status } = await this.getIdTokenResult();
    const accessToken = this.storage.get(TOKEN_KEYS.access);
    if (status !== 'ok' || !accessToken) throw new Error('Not signed in');
    return accessToken;
  }

  async getSignInMethods(): Promise<{ password: boolean; providers: string[] }> {
    const { ConfiguredUserAuthFactors: factors = [] } = await this.pool<{ ConfiguredUserAuthFactors?: string[] }>(
      'GetUserAuthFactors',
      { AccessToken: await this.freshAccessToken() },
    );
    return { password: factors.includes('PASSWORD'), providers: providersFromIdToken(this.storage.get(TOKEN_KEYS.id)) };
  }

  currentEmail(): string | null {
    const idToken = this.storage.get(TOKEN_KEYS.id);
    const email = idToken && decodeJwtPayload(idToken).email;
    return typeof email === 'string' ? email : null;
  }

  private user(email: string) {
    return { ClientId: this.clientId, Username: normalizeEmail(email) };
  }

  private async globalSignOut(accessToken: string): Promise<void> {
    await this.pool('GlobalSignOut', { AccessToken: accessToken });
  }
}

/** The other services through which this person signs in. */
export function providersFromIdToken(idToken: string | null): string[] {
  try {
    const claim = idToken && decodeJwtPayload(idToken).identities;
    const identities: unknown = typeof claim === 'string' ? JSON.parse(claim) : claim;
    if (!Array.isArray(identities)) return [];
    return identities.map((identity) => identity?.providerName).filter((name) => typeof name === 'string');
  } catch {
    return [];
  }
}
