import { decodeJwtPayload } from '../../api/id-token';
import type { IdTokenResult } from '../../api/id-token';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import { flag, markUnanswered } from '../outbox/queue/command-moves';
import { readCommand } from '../outbox/queue/outbox-queries';
import { ERASED_SIGNER_TOKEN } from '../outbox/queue/queued-command';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import type { CommandSender } from './command-sender';
import type { SendOutcome } from './send-outcome';

export const AUTHORIZATION_INVALID_RULE = 'authorization_invalid';
export const SIGNER_UNANSWERED_ERROR = 'no answer while refreshing the signer session';
/** What the transport says as well when the person at work has to sign in again. */
const NOT_AUTHENTICATED_ERROR = 'Not authenticated';

/** Whose credentials a command leaves with. */
export type SignerAuth =
  /** Those of whoever is at work. */
  | { kind: 'none' }
  | { kind: 'token'; token: string }
  /** Not known yet: the command waits. */
  | { kind: 'unanswered'; error: string }
  | { kind: 'invalid'; why: string };

const WHY_INVALID = {
  rejected: 'the signer session was refused by Cognito',
  noSession: 'the signer has no session on this device',
};

export async function signerAuthOf(sender: CommandSender, { signerUserId }: QueuedCommand): Promise<SignerAuth> {
  if (signerUserId === null) return { kind: 'none' };
  const session: IdTokenResult = (await sender.signerToken?.(signerUserId)) ?? { status: 'noSession' };
  if (session.status === 'ok') return { kind: 'token', token: session.idToken };
  if (session.status === 'unavailable') return { kind: 'unanswered', error: SIGNER_UNANSWERED_ERROR };
  // They are being asked to sign in again, with the promise that what is queued then leaves by itself.
  if (signerUserId === sender.activeUserId?.()) return { kind: 'unanswered', error: NOT_AUTHENTICATED_ERROR };
  return { kind: 'invalid', why: WHY_INVALID[session.status] };
}

/**
 * Straight to the cloud a gesture leaves in the name of whoever approved it, or else made it: the rights of others who are at
 * work when the network returns are neither lent to it nor held against it. Without a session of theirs it leaves as anybody's.
 */
export async function cloudAuthOf(sender: CommandSender, command: QueuedCommand): Promise<SignerAuth> {
  const { madeByUserId, signerUserId } = command;
  const signerOrMaker = signerUserId ?? (madeByUserId === sender.activeUserId?.() ? null : madeByUserId);
  const auth = await signerAuthOf(sender, { ...command, signerUserId: signerOrMaker });
  return auth.kind === 'invalid' ? { kind: 'none' } : auth;
}

/** A command that may leave now, or what became of one that may not: null when it was taken back before. */
type AtTheGate = { command: QueuedCommand; signer: SignerAuth } | { outcome: SendOutcome | null };

export async function passSignerGate(
  sender: CommandSender,
  db: LocalDb,
  head: QueuedCommand,
  authOf = signerAuthOf,
): Promise<AtTheGate> {
  const signer = await authOf(sender, head);
  // A gesture may have changed the command since the pass began. From here nothing is awaited until it leaves.
  const command = readCommand(db, head.id);
  if (command?.state !== 'pending' && command?.state !== 'sending') return { outcome: null };
  const outcome = settleUnsignable(db, command, signer) ?? settleUnusableSignature(db, command);
  return outcome === null ? { command, signer } : { outcome };
}

/** Null when the command may leave. */
function settleUnsignable(db: LocalDb, { kind, id }: QueuedCommand, signer: SignerAuth): SendOutcome | null {
  if (signer.kind === 'invalid') {
    log.error('sync: autorizzazione del firmatario non più valida, segnalato', { kind, id });
    return flagUnauthorised(db, id, signer.why);
  }
  if (signer.kind === 'unanswered') {
    log.warn('sync: token del firmatario non rinnovato (nessuna risposta), si ritenta', { kind, id });
    markUnanswered(db, id, signer.error);
    return 'unanswered';
  }
  return null;
}

/** The same for a command that a handheld signed before it handed it on. */
function settleUnusableSignature(db: LocalDb, { kind, id, signerToken }: QueuedCommand): SendOutcome | null {
  const problem = signerToken === null ? null : forwardedSignerTokenProblem(signerToken, houseNow().getTime());
  if (problem === null) return null;
  log.error('sync: firma inoltrata dal palmare non più valida, segnalato', { kind, id });
  return flagUnauthorised(db, id, problem);
}

function flagUnauthorised(db: LocalDb, id: string, why: string): SendOutcome {
  flag(db, id, `${AUTHORIZATION_INVALID_RULE}: ${why}`, AUTHORIZATION_INVALID_RULE);
  return 'flagged';
}

export function forwardedSignerTokenProblem(token: string, now: number): string | null {
  if (token === ERASED_SIGNER_TOKEN) return 'the forwarded signer token was erased when the command was flagged';
  let expiry: unknown;
  try {
    expiry = decodeJwtPayload(token).exp;
  } catch {
    return 'the forwarded signer token is not readable';
  }
  if (typeof expiry !== 'number') return 'the forwarded signer token has no expiry';
  return expiry * 1000 <= now ? 'the forwarded signer token has expired' : null;
}
