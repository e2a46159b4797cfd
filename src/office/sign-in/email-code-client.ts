import { AuthClient, errorName, normalizeEmail, type AuthAnswer } from '../../accounts/session/auth-client';
import type { SessionTokens } from '../../accounts/session/token-storage';

export type Metadata = Record<string, string> | null | undefined;
/** Asked right before each call that sends it: what it yields is only good for a short while. */
export type MetadataSource = () => Promise<Metadata>;

/** A code is on its way to this address. */
export interface EmailCodeChallenge {
  kind: 'signUp' | 'signIn';
  email: string;
  session?: string;
}

export class EmailCodeExpiredError extends Error {
  override readonly name = 'EmailCodeExpiredError';

  constructor(cause?: unknown) {
    super('Email code expired', { cause });
  }
}

export class EmailCodeAccountConfirmedError extends Error {
  override readonly name = 'EmailCodeAccountConfirmedError';

  constructor(cause?: unknown) {
    super('Account confirmed, but sign-in after confirmation failed', { cause });
  }
}

/** Signing in, or up, with a code that arrives by e-mail in place of a password. */
export class EmailCodeClient extends AuthClient {
  async startEmailCode(
    email: string,
    metadata: MetadataSource,
    prepareExisting: (email: string) => Promise<void>,
  ): Promise<EmailCodeChallenge> {
    const username = normalizeEmail(email);
    try {
      const { Session } = await this.send('SignUp', { Username: username }, metadata);
      return { kind: 'signUp', email: username, session: Session };
    } catch (error) {
      if (errorName(error) !== 'UsernameExistsException') throw error;
      await prepareExisting(username);
      return this.initiateEmailOtp(username, metadata);
    }
  }

  async initiateEmailOtp(email: string, metadata: MetadataSource): Promise<EmailCodeChallenge> {
    const { ChallengeName, Session } = await this.send(
      'InitiateAuth',
      { AuthFlow: 'USER_AUTH', AuthParameters: { USERNAME: email, PREFERRED_CHALLENGE: 'EMAIL_OTP' } },
      metadata,
    );
    if (ChallengeName !== 'EMAIL_OTP' || !Session) {
      throw new Error(`Unexpected auth challenge: ${ChallengeName ?? 'none'}`);
    }
    return { kind: 'signIn', email: normalizeEmail(email), session: Session };
  }

  async resendEmailCode(challenge: EmailCodeChallenge, metadata: MetadataSource): Promise<EmailCodeChallenge> {
    if (challenge.kind === 'signIn') return this.initiateEmailOtp(challenge.email, metadata);
    await this.send('ResendConfirmationCode', { Username: challenge.email }, metadata);
    return challenge;
  }

  async confirmEmailCode(
    challenge: EmailCodeChallenge,
    code: string,
    metadata: MetadataSource,
  ): Promise<SessionTokens> {
    return challenge.kind === 'signIn'
      ? this.confirmSignInCode(challenge, code)
      : this.confirmSignUpCode(challenge, code, metadata);
  }

  private async confirmSignInCode({ email, session }: EmailCodeChallenge, code: string): Promise<SessionTokens> {
    let answer: AuthAnswer;
    try {
      answer = await this.send('RespondToAuthChallenge', {
        ChallengeName: 'EMAIL_OTP',
        Session: session,
        ChallengeResponses: { USERNAME: email, EMAIL_OTP_CODE: code },
      });
    } catch (error) {
      throw errorName(error) === 'NotAuthorizedException' ? new EmailCodeExpiredError(error) : error;
    }
    return this.storeAuthResult(answer);
  }

  private async confirmSignUpCode(
    { email, session }: EmailCodeChallenge,
    code: string,
    metadata: MetadataSource,
  ): Promise<SessionTokens> {
    const confirmed = await this.send('ConfirmSignUp', { Username: email, ConfirmationCode: code, Session: session });
    try {
      if (!confirmed.Session) throw new Error('ConfirmSignUp returned no Session');
      const parameters = { AuthFlow: 'USER_AUTH', AuthParameters: { USERNAME: email }, Session: confirmed.Session };
      return this.storeAuthResult(await this.send('InitiateAuth', parameters, metadata));
    } catch (error) {
      throw new EmailCodeAccountConfirmedError(error);
    }
  }

  private async send(operation: string, parameters: object, metadata?: MetadataSource): Promise<AuthAnswer> {
    const ClientMetadata = (await metadata?.()) ?? undefined;
    return this.pool(operation, { ClientId: this.clientId, ...parameters, ClientMetadata });
  }
}
