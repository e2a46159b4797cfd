import { isCloudUp } from '../../api/cloud-line';
import { decodeJwtPayload, type IdTokenResult } from '../../api/id-token';
import { isWorkCommandKind } from '../../domain/commands/command-kinds';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import { flag, markUnanswered } from '../outbox/queue/command-moves';
import { PERMISSION_MISSING_RULE } from '../outbox/queue/command-state';
import { leavesInAnyName, SIGNED_OUT_RULE } from '../outbox/queue/lent-names';
import { readCommand } from '../outbox/queue/outbox-queries';
import { ERASED_SIGNER_TOKEN, type QueuedCommand } from '../outbox/queue/queued-command';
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
  /** They have left the till, or the cloud has ended their session. */
  | { kind: 'gone' };

export async function signerAuthOf(sender: CommandSender, { signerUserId }: QueuedCommand): Promise<SignerAuth> {
  if (signerUserId === null) return { kind: 'none' };
  const session: IdTokenResult = (await sender.signerToken?.(signerUserId)) ?? { status: 'noSession' };
  if (session.status === 'ok') return { kind: 'token', token: session.idToken };
  if (session.status === 'unavailable') return { kind: 'unanswered', error: SIGNER_UNANSWERED_ERROR };
  // They are being asked to sign in again, with the promise that what is queued then leaves by itself.
  if (signerUserId === sender.activeUserId?.()) return { kind: 'unanswered', error: NOT_AUTHENTICATED_ERROR };
  return { kind: 'gone' };
}

/**
 * Straight to the cloud a gesture leaves in the name of whoever approved it, or else made it: the rights of others who are at
 * work when the network returns are neither lent to it nor held against it.
 */
export async function cloudAuthOf(sender: CommandSender, command: QueuedCommand): Promise<SignerAuth> {
  const { madeByUserId, signerUserId } = command;
  const signerOrMaker = signerUserId ?? (madeByUserId === sender.activeUserId?.() ? null : madeByUserId);
  return signerAuthOf(sender, { ...command, signerUserId: signerOrMaker });
}

/** A weak signal is over by then, and no cook has begun to wonder. */
const SIGNS_WITHIN_MS = 30_000;

/**
 * The mother till does it at once and tells the cloud later: neither the kitchen nor the bill waits for a signature that can't
 * be had before the internet is back. Nobody needs one for what they did in their own name. Of an approval its trace goes
 * along, and whoever is at her then stands in for it.
 */
export async function motherAuthOf(sender: CommandSender, command: QueuedCommand): Promise<SignerAuth> {
  const { signerUserId, madeByUserId, occurredAt } = command;
  const auth = await signerAuthOf(sender, command);
  if (auth.kind === 'none' || auth.kind === 'token') return auth;
  if (signerUserId === madeByUserId) return { kind: 'none' };
  const isFresh = houseNow().getTime() - Date.parse(occurredAt) < SIGNS_WITHIN_MS;
  const comesSoon = auth.kind === 'unanswered' && isFresh && isCloudUp() !== false;
  return comesSoon ? auth : { kind: 'token', token: ERASED_SIGNER_TOKEN };
}

/** A command that may leave now, or what became of one that may not: null when it was taken back before. */
type AtTheGate = { command: QueuedCommand; signer: SignerAuth } | { outcome: SendOutcome | null };

export async function passSignerGate(
  sender: CommandSender,
  db: LocalDb,
  head: QueuedCommand,
  authOf: typeof signerAuthOf,
): Promise<AtTheGate> {
  const asked = await authOf(sender, head);
  // A gesture may have changed the command since the pass began. From here nothing is awaited until it leaves.
  const command = readCommand(db, head.id);
  if (command?.state !== 'pending' && command?.state !== 'sending') return { outcome: null };
  const signer: SignerAuth = asked.kind === 'gone' && mayBeLentName(db, command) ? { kind: 'none' } : asked;
  const outcome =
    settleUnanswered(db, command, signer) ??
    settleSignedOut(db, command, signer) ??
    settleUnusableSignature(db, command);
  return outcome === null ? { command, signer } : { outcome };
}

/** Null when the command may leave. */
function settleUnanswered(db: LocalDb, { kind, id }: QueuedCommand, signer: SignerAuth): SendOutcome | null {
  if (signer.kind !== 'unanswered') return null;
  log.warn('sync: token del firmatario non rinnovato (nessuna risposta), si ritenta', { kind, id });
  markUnanswered(db, id, signer.error);
  return 'unanswered';
}

/** What somebody else has approved needs no second word. */
const mayBeLentName = (db: LocalDb, { id, kind, signerUserId, madeByUserId }: QueuedCommand): boolean =>
  leavesInAnyName(db, id) || (signerUserId !== null && signerUserId !== madeByUserId && !isWorkCommandKind(kind));

/** Nobody's session is left for it: its person signs in again, or somebody who may says that it goes in their name. */
function settleSignedOut(db: LocalDb, { kind, id }: QueuedCommand, signer: SignerAuth): SendOutcome | null {
  if (signer.kind !== 'gone') return null;
  const rule = isWorkCommandKind(kind) ? SIGNED_OUT_RULE : PERMISSION_MISSING_RULE;
  log.warn('sync: chi ha fatto il gesto non ha più una sessione, segnalato', { kind, id });
  flag(db, id, `${rule}: no session of its person is left`, rule);
  return 'flagged';
}

/** The same for a command that a handheld signed before it handed it on. */
function settleUnusableSignature(db: LocalDb, { kind, id, signerToken }: QueuedCommand): SendOutcome | null {
  const problem = signerToken === null ? null : forwardedSignerTokenProblem(signerToken, houseNow().getTime());
  if (problem === null) return null;
  log.error('sync: firma inoltrata dal palmare non più valida, segnalato', { kind, id });
  flag(db, id, `${AUTHORIZATION_INVALID_RULE}: ${problem}`, AUTHORIZATION_INVALID_RULE);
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
