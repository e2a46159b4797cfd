import { errorName } from '../../accounts/session/auth-client';

export type SignInErrorKind = 'tooManyAttempts' | 'captchaRejected' | 'unreachable' | 'unexpected';

const KINDS: Record<string, SignInErrorKind> = {
  LimitExceededException: 'tooManyAttempts',
  TooManyRequestsException: 'tooManyAttempts',
  THROTTLED: 'tooManyAttempts',
  sign_in_captcha_failed: 'captchaRejected',
  ApiNotConfiguredError: 'unreachable',
  ApiHttpError: 'unreachable',
  ApiEmptyResponseError: 'unreachable',
  NetworkError: 'unreachable',
  TypeError: 'unreachable',
};

export function signInErrorKind(error: unknown): SignInErrorKind {
  const name = errorName(error);
  if (name === 'UserLambdaValidationException' && (error as Error).message.includes('TURNSTILE_REJECTED')) {
    return 'captchaRejected';
  }
  return Object.hasOwn(KINDS, name) ? KINDS[name]! : 'unexpected';
}

const PREPARE_EMAIL_SIGN_IN = `mutation PrepareEmailSignIn($email: String!, $turnstileToken: String) {
  prepareEmailSignIn(email: $email, turnstileToken: $turnstileToken)
}`;

export interface EmailSignInRequest {
  apiUrl: string;
  clientName: string;
  clientVersion: string;
  email: string;
  turnstileToken?: string;
}

interface Answer {
  data?: { prepareEmailSignIn?: unknown } | null;
  errors?: { message: string; extensions?: { rule?: string; code?: string } }[];
}

function failure(name: string, message: string): Error {
  return Object.assign(new Error(message), { name });
}

/** Asks the cloud to let a code be sent; nobody is signed in yet, so the request carries no token. */
export async function prepareEmailSignInRequest(request: EmailSignInRequest): Promise<unknown> {
  const { apiUrl, clientName, clientVersion, email, turnstileToken = null } = request;
  const response = await fetch(apiUrl, {
    method: 'POST',
    headers: { 'content-type': 'application/json', 'x-client': clientName, 'x-client-version': clientVersion },
    body: JSON.stringify({ query: PREPARE_EMAIL_SIGN_IN, variables: { email, turnstileToken } }),
  }).catch(({ message }: Error) => {
    // Browser and Android each throw an error of their own kind.
    throw failure('NetworkError', `prepareEmailSignIn: no answer (${message})`);
  });
  if (!response.ok) throw failure('ApiHttpError', `prepareEmailSignIn HTTP ${response.status}`);
  const { data, errors } = (await response.json()) as Answer;
  const [refusal] = errors ?? [];
  if (refusal) {
    const { rule, code } = refusal.extensions ?? {};
    throw failure(rule || code || 'PrepareEmailSignInError', refusal.message);
  }
  if (data?.prepareEmailSignIn == null) throw failure('ApiEmptyResponseError', 'prepareEmailSignIn returned no data');
  return data.prepareEmailSignIn;
}
