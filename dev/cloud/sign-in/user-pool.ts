import { randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import { signToken, verifyToken } from './jwt';

export interface PoolUser {
  sub: string;
  email: string;
  password: string;
  name?: string;
  given_name?: string;
  family_name?: string;
  /** What the pool wants before it lets this person in. */
  needs?: keyof typeof NEEDS;
}

const NEEDS = {
  confirmation: 'UserNotConfirmedException',
  passwordReset: 'PasswordResetRequiredException',
  newPassword: null,
} as const;

export interface UserPoolOptions {
  clientId: string;
  users: readonly PoolUser[];
  now?: () => number;
  tokenSeconds?: number;
  /** How long a used refresh token still works, for a till that never got the answer. */
  reuseGraceSeconds?: number;
}

interface Session {
  user: PoolUser;
  ended: boolean;
}

type Parameters = Record<string, string> & { AuthParameters?: Record<string, string> };

class Refusal extends Error {
  readonly code: string;

  constructor(code: string, message = code) {
    super(message);
    this.code = code;
  }
}

const MAX_WRONG_PASSWORDS = 5;
const THROTTLE_MS = 60_000;

/** The cloud's sign-in service, as strict as the real one: it speaks its protocol and refuses what it refuses. */
export function createUserPool(options: UserPoolOptions) {
  const { clientId, users, now = Date.now, tokenSeconds = 3600, reuseGraceSeconds = 30 } = options;
  const refreshTokens = new Map<string, { session: Session; usedAt: number | null }>();
  const wrongPasswords = new Map<string, { count: number; last: number }>();
  const refusals: string[] = [];

  function tokensOf(session: Session) {
    const { sub, email, name, given_name, family_name } = session.user;
    const iat = Math.floor(now() / 1000);
    const times = { iat, exp: iat + tokenSeconds };
    const refreshToken = randomBytes(32).toString('base64url');
    refreshTokens.set(refreshToken, { session, usedAt: null });
    return {
      AuthenticationResult: {
        AccessToken: signToken({ sub, token_use: 'access', ...times }),
        IdToken: signToken({ sub, token_use: 'id', email, name, given_name, family_name, ...times }),
        RefreshToken: refreshToken,
        ExpiresIn: tokenSeconds,
        TokenType: 'Bearer',
      },
    };
  }

  function checkPassword(user: PoolUser, password: string | undefined): void {
    const wrong = wrongPasswords.get(user.sub);
    const recent = wrong && now() - wrong.last < THROTTLE_MS ? wrong.count : 0;
    if (recent >= MAX_WRONG_PASSWORDS) throw new Refusal('TooManyRequestsException', 'Password attempts exceeded');
    if (user.password === password) {
      wrongPasswords.delete(user.sub);
      return;
    }
    wrongPasswords.set(user.sub, { count: recent + 1, last: now() });
    throw new Refusal('NotAuthorizedException', 'Incorrect username or password.');
  }

  function endSessions(sub: string): void {
    for (const { session } of refreshTokens.values()) if (session.user.sub === sub) session.ended = true;
  }

  const OPERATIONS: Record<string, (parameters: Parameters) => object> = {
    InitiateAuth({ ClientId, AuthFlow, AuthParameters }) {
      if (ClientId !== clientId) throw new Refusal('ResourceNotFoundException', 'User pool client does not exist.');
      if (AuthFlow !== 'USER_PASSWORD_AUTH') throw new Refusal('InvalidParameterException', `No flow ${AuthFlow}`);
      const user = users.find(({ email }) => email === AuthParameters?.USERNAME);
      if (!user) throw new Refusal('UserNotFoundException', 'User does not exist.');
      checkPassword(user, AuthParameters?.PASSWORD);
      if (user.needs === 'newPassword') return { ChallengeName: 'NEW_PASSWORD_REQUIRED', ChallengeParameters: {} };
      if (user.needs) throw new Refusal(NEEDS[user.needs]);
      return tokensOf({ user, ended: false });
    },

    GetTokensFromRefreshToken({ ClientId, RefreshToken }) {
      if (ClientId !== clientId) throw new Refusal('ResourceNotFoundException', 'User pool client does not exist.');
      const known = refreshTokens.get(RefreshToken ?? '');
      if (!known || known.session.ended) throw new Refusal('NotAuthorizedException', 'Invalid Refresh Token');
      if (known.usedAt !== null && now() - known.usedAt > reuseGraceSeconds * 1000) {
        // Two devices hold the same session: whoever is the thief, both have to sign in again.
        known.session.ended = true;
        throw new Refusal('RefreshTokenReuseException', 'Refresh Token has been used already');
      }
      known.usedAt ??= now();
      return tokensOf(known.session);
    },

    GlobalSignOut({ AccessToken }) {
      const claims = verifyToken(AccessToken ?? '', 'access', now());
      if (!claims) throw new Refusal('NotAuthorizedException', 'Invalid Access Token');
      endSessions(claims.sub);
      return {};
    },
  };

  async function answer(request: IncomingMessage): Promise<object> {
    const refusal = refusals.shift();
    if (refusal) throw new Refusal(refusal);
    const target = String(request.headers['x-amz-target']).replace('AWSCognitoIdentityProviderService.', '');
    if (!Object.hasOwn(OPERATIONS, target)) throw new Refusal('UnknownOperationException');
    const parameters = await json(request).catch(() => null);
    if (!parameters) throw new Refusal('SerializationException');
    return OPERATIONS[target]!(parameters as Parameters);
  }

  return {
    async handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
      const headers = {
        'content-type': 'application/x-amz-json-1.1',
        'access-control-allow-origin': '*',
        'access-control-allow-headers': 'content-type, x-amz-target',
      };
      if (request.method === 'OPTIONS') {
        response.writeHead(204, headers).end();
        return;
      }
      try {
        const body = JSON.stringify(await answer(request));
        response.writeHead(200, headers).end(body);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        const body = JSON.stringify({ __type: error.code, message: error.message });
        response.writeHead(400, headers).end(body);
      }
    },
    /** The next request is refused with this code, whatever it asks. */
    refuseNext: (code: string) => void refusals.push(code),
    /** Ends every session of a user, as the back office does when somebody leaves. */
    endSessions,
  };
}
