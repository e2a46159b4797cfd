import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { AuthAnswer } from '../../accounts/session/auth-client';
import { MemoryTokenStorage } from '../../accounts/session/token-storage';
import type { UserPool } from '../../accounts/session/user-pool';
import { EmailCodeClient } from './email-code-client';
import { createEmailCodeFlow } from './email-code-flow';

const TOKENS = { AuthenticationResult: { AccessToken: 'a', IdToken: 'i', RefreshToken: 'r' } };
const refusal = (name: string) => Object.assign(new Error(name), { name });

let answers: Record<string, AuthAnswer | Error>;
let asked: [operation: string, metadata: unknown][];
let made: number;
const remembered = new Map<string, string>();

function flow(metadata = async () => ({ token: String(++made) })) {
  const pool: UserPool = async <Answer>(operation: string, parameters: { ClientMetadata?: { token: string } }) => {
    asked.push([operation, parameters.ClientMetadata?.token]);
    const answer = answers[operation] ?? {};
    if (answer instanceof Error) throw answer;
    return answer as Answer;
  };
  const storage = new MemoryTokenStorage();
  const client = new EmailCodeClient({ pool, clientId: 'web', storage, refreshMode: 'rotating' });
  const prepareExisting = async () => void asked.push(['prepareExisting', undefined]);
  return createEmailCodeFlow({ client, metadata, prepareExisting });
}

beforeEach(() => {
  made = 0;
  asked = [];
  answers = { SignUp: { Session: 's1' }, ConfirmSignUp: { Session: 's2' }, InitiateAuth: TOKENS };
  remembered.clear();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => remembered.get(key) ?? null,
    setItem: (key: string, value: string) => remembered.set(key, value),
    removeItem: (key: string) => remembered.delete(key),
  });
});

it('opens an account with a code, and sends the same code again to whoever asks twice', async () => {
  const page = flow();
  const challenge = await page.begin(' New@Trattoria.it ');
  expect(challenge).toEqual({ kind: 'signUp', email: 'new@trattoria.it', session: 's1' });
  expect(await page.begin('new@trattoria.it')).toEqual(challenge);
  expect(await page.confirm(challenge, '123456')).toEqual({ kind: 'signedIn', created: true });
  expect(asked.map(([operation]) => operation)).toEqual([
    'SignUp',
    'ResendConfirmationCode',
    'ConfirmSignUp',
    'InitiateAuth',
  ]);
  expect(remembered.size).toBe(0);
});

it('sends a sign-in code to whoever has an account already', async () => {
  answers = {
    SignUp: refusal('UsernameExistsException'),
    InitiateAuth: { ChallengeName: 'EMAIL_OTP', Session: 's' },
    RespondToAuthChallenge: TOKENS,
  };
  const page = flow();
  const challenge = await page.begin('old@trattoria.it');
  expect(challenge.kind).toBe('signIn');
  expect(asked).toEqual([
    ['SignUp', '1'],
    ['prepareExisting', undefined],
    ['InitiateAuth', '3'],
  ]);
  expect(await page.confirm(challenge, '123456')).toEqual({ kind: 'signedIn', created: false });
});

describe('a code that does not let in', () => {
  it.each([
    ['signIn', { RespondToAuthChallenge: refusal('NotAuthorizedException') }, { kind: 'expired' }],
    ['signUp', { ConfirmSignUp: refusal('ExpiredCodeException') }, { kind: 'expired' }],
    ['signUp', { ConfirmSignUp: refusal('CodeMismatchException') }, { kind: 'wrongCode' }],
    ['signUp', { ConfirmSignUp: refusal('TypeError') }, { kind: 'failed' }],
    ['signUp', { ConfirmSignUp: {} }, { kind: 'newCodeSent', challenge: { session: 's1' } }],
    ['signUp', { ConfirmSignUp: {}, SignUp: refusal('TypeError') }, { kind: 'backToEmail' }],
  ] as const)('%s %o answers %o', async (kind, changed, outcome) => {
    Object.assign(answers, changed);
    expect(await flow().confirm({ kind, email: 'new@trattoria.it', session: 's' }, '1')).toMatchObject(outcome);
  });
});

it('asks for metadata one at a time, ahead of need, and for new when it is old', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  let running = 0;
  const page = flow(async () => {
    expect(++running).toBe(1);
    await new Promise((done) => setTimeout(done, 2));
    running--;
    return { token: String(++made) };
  });
  page.warmUp();
  await vi.waitFor(() => expect(made).toBe(2));
  await page.begin('a@trattoria.it');
  await vi.waitFor(() => expect(made).toBe(3));
  vi.setSystemTime(Date.now() + 240_000);
  await page.begin('b@trattoria.it');
  vi.useRealTimers();
  expect(asked).toEqual([
    ['SignUp', '1'],
    ['SignUp', '4'],
  ]);
});
