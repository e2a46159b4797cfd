import type { LocalDb } from '../../store/local-db';
import { isMediaLane } from '../outbox/lanes';
import { QUEUED } from '../outbox/queue/command-state';
import { headOfLane } from '../outbox/queue/lane-heads';
import { hasSendable, nextSendable } from '../outbox/queue/next-sendable';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import type { CommandSender } from './command-sender';
import { paymentKeyOf } from './payment-key';
import { sendOne } from './send-one';
import { emptyTally, type SendTally } from './send-outcome';

/** What a command pass may send now. Media have a pass of their own, so that no photograph holds up an order. */
export const roundHeads = (db: LocalDb): QueuedCommand[] =>
  nextSendable(db).filter((head) => !isMediaLane(head.orderId));

/** Sends one command of each lane: what was queued behind them goes with the next pass. */
export async function sendAll(sender: CommandSender, db: LocalDb, heads = roundHeads(db)): Promise<SendTally> {
  const tally = emptyTally();
  for (const head of heads) {
    const outcome = await sendOne(sender, db, head);
    if (outcome) tally[outcome] += 1;
    if (outcome === 'sent' && head.kind === 'recordPayment') await sendReports(sender, db, head, tally);
  }
  return tally;
}

/** Sends the next command of the lane, if it may leave. Answers whether it was sent. */
async function sendNextIn(sender: CommandSender, db: LocalDb, lane: string, tally: SendTally): Promise<boolean> {
  if (!hasSendable(db, lane)) return false;
  const outcome = await sendOne(sender, db, headOfLane(db, lane)!);
  if (outcome) tally[outcome] += 1;
  return outcome === 'sent';
}

/** What the cloud doesn't hear at once of a payment's receipt, it has printed by another till as well. */
async function sendReports(
  sender: CommandSender,
  db: LocalDb,
  { variables }: QueuedCommand,
  tally: SendTally,
): Promise<void> {
  const lane = paymentKeyOf(variables);
  if (lane === null) return;
  sender.printLedger?.notePaymentSent?.(db, variables);
  // They waited for the payment, not for all that has become of its order since.
  db.run(`UPDATE outbox_command SET waits_for_lane = NULL WHERE state IN ${QUEUED} AND order_id = ?`, [lane]);
  while (await sendNextIn(sender, db, lane, tally));
}

export interface MediaUploadHooks {
  isDue?(command: QueuedCommand): boolean;
  /** Told which command is in flight; null when it no longer is. */
  onSending?(id: string | null): void;
  onSent?(): void;
}

/** Sends all media that are due, each once. */
export async function sendMediaUploads(
  sender: CommandSender,
  db: LocalDb,
  { isDue = () => true, onSending, onSent }: MediaUploadHooks = {},
): Promise<SendTally> {
  const tally = emptyTally();
  const tried = new Set<string>();
  const nextUpload = () =>
    nextSendable(db).find((head) => isMediaLane(head.orderId) && !tried.has(head.id) && isDue(head));

  for (let upload = nextUpload(); upload; upload = nextUpload()) {
    tried.add(upload.id);
    onSending?.(upload.id);
    const outcome = await sendOne(sender, db, upload).finally(() => onSending?.(null));
    if (outcome) tally[outcome] += 1;
    if (outcome === 'sent') onSent?.();
  }
  return tally;
}
