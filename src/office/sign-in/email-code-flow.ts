import { msSince, thisMoment } from '../../platform/steady-clock';
import { errorName, normalizeEmail } from '../../accounts/session/auth-client';
import type { EmailCodeChallenge, EmailCodeClient, Metadata, MetadataSource } from './email-code-client';

const METADATA_LIFE_MS = 240_000;
const METADATA_HELD = 2;
const PENDING_PREFIX = 'auth.pendingSignUp.';

export interface EmailCodeFlowOptions {
  client: EmailCodeClient;
  metadata: MetadataSource;
  prepareExisting(email: string, metadata: Metadata): Promise<void>;
}

export type EmailCodeConfirmation =
  | { kind: 'signedIn'; created: boolean }
  | { kind: 'newCodeSent'; challenge: EmailCodeChallenge }
  | { kind: 'backToEmail'; error: unknown }
  | { kind: 'expired' }
  | { kind: 'wrongCode' }
  | { kind: 'failed'; error: unknown };

/** The page that signs people in with a code: what it does after each of their steps. */
export function createEmailCodeFlow({ client, metadata, prepareExisting }: EmailCodeFlowOptions) {
  const ready = metadataPool(metadata);

  async function start(email: string): Promise<EmailCodeChallenge> {
    const challenge = await client.startEmailCode(email, ready.take, async (existing) =>
      prepareExisting(existing, await ready.take()),
    );
    if (challenge.kind === 'signUp') pendingSignUps.remember(challenge);
    return challenge;
  }

  async function resend(challenge: EmailCodeChallenge): Promise<EmailCodeChallenge> {
    try {
      return await client.resendEmailCode(challenge, ready.take);
    } catch (error) {
      if (challenge.kind !== 'signUp' || errorName(error) !== 'InvalidParameterException') throw error;
      pendingSignUps.forget(challenge.email);
      return start(challenge.email);
    }
  }

  return {
    warmUp: ready.warmUp,

    async begin(email: string): Promise<EmailCodeChallenge> {
      const pending = pendingSignUps.find(normalizeEmail(email));
      return pending ? resend(pending) : start(email);
    },

    resend,

    async confirm(challenge: EmailCodeChallenge, code: string): Promise<EmailCodeConfirmation> {
      try {
        await client.confirmEmailCode(challenge, code, ready.take);
      } catch (error) {
        switch (errorName(error)) {
          case 'EmailCodeAccountConfirmedError':
            pendingSignUps.forget(challenge.email);
            return start(challenge.email).then(
              (next) => ({ kind: 'newCodeSent', challenge: next }),
              (failure: unknown) => ({ kind: 'backToEmail', error: failure }),
            );
          case 'EmailCodeExpiredError':
          case 'ExpiredCodeException':
            return { kind: 'expired' };
          case 'CodeMismatchException':
            return { kind: 'wrongCode' };
          default:
            return { kind: 'failed', error };
        }
      }
      pendingSignUps.forget(challenge.email);
      return { kind: 'signedIn', created: challenge.kind === 'signUp' };
    },
  };
}

/**
 * Metadata takes a while to make and is good for a few minutes, so some is asked for ahead of need.
 * The source is asked for one at a time.
 */
function metadataPool(source: MetadataSource) {
  interface Entry {
    metadata: Promise<Metadata>;
    usable(): boolean;
  }
  let entries: Entry[] = [];
  let last: Promise<unknown> = Promise.resolve();

  function request(): Entry {
    const metadata = last.then(source, source);
    let usable = () => true;
    last = metadata.then(
      (yielded) => {
        const made = thisMoment();
        usable = () => yielded != null && msSince(made) < METADATA_LIFE_MS;
      },
      () => (usable = () => false),
    );
    return { metadata, usable: () => usable() };
  }

  function warmUp(): void {
    entries = entries.filter((entry) => entry.usable());
    while (entries.length < METADATA_HELD) entries.push(request());
  }

  return {
    warmUp,
    take(): Promise<Metadata> {
      entries = entries.filter((entry) => entry.usable());
      const { metadata } = entries.shift() ?? request();
      warmUp();
      return metadata;
    },
  };
}

/** Sign-ups that wait for their code, for this tab alone. Where a page may store nothing, none is remembered. */
const pendingSignUps = {
  find(email: string): EmailCodeChallenge | null {
    const session = attempt(() => sessionStorage.getItem(PENDING_PREFIX + email));
    return session == null ? null : { kind: 'signUp', email, session: session || undefined };
  },
  remember: ({ email, session }: EmailCodeChallenge) =>
    attempt(() => sessionStorage.setItem(PENDING_PREFIX + email, session ?? '')),
  forget: (email: string) => attempt(() => sessionStorage.removeItem(PENDING_PREFIX + email)),
};

function attempt<T>(action: () => T): T | null {
  try {
    return action();
  } catch {
    return null;
  }
}
