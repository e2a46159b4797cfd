import { isWorkCommandKind, isFiscalReportKind } from '../../../domain/commands/command-kinds';
import { sealAtRest } from '../../../platform/at-rest/at-rest';
import type { LocalDb } from '../../../store/local-db';
import { tillInstant } from '../../../store/till-time';
import type { CommandRecord } from '../commands/command-record';
import { followCustomerRenames } from '../../cloud-ids/customer-renames';
import { isFieldLane } from '../lanes';
import { followLineRenames } from '../../cloud-ids/line-renames';
import { noteOrdersTouched } from '../orders-touched';

let currentSigner: string | null = null;
let readMaker: () => string | null = () => null;

/** Lets the queue note whose gesture a command is: it leaves in their name, whoever is at work by then. */
export function setMakerReader(read: () => string | null): void {
  readMaker = read;
}

export const whoIsAtWork = (): string | null => readMaker();

/** What a handheld hands on names its person itself, and what a printer did is nobody's gesture. */
const makerOf = ({ kind, actorUserId }: CommandRecord): string | null =>
  actorUserId == null && !isFiscalReportKind(kind) && !isWorkCommandKind(kind) ? whoIsAtWork() : null;

/**
 * Every command queued while `gesture` runs carries the account that approved it. The gesture has to be synchronous:
 * whatever ran during an `await` would be signed too.
 */
export function withSigner<Result>(signerUserId: string | null, gesture: () => Result): Result {
  const before = currentSigner;
  currentSigner = signerUserId;
  try {
    return gesture();
  } finally {
    currentSigner = before;
  }
}

/** Called in the transaction of the local change that the command reports, so that neither is ever there alone. */
export function enqueue(db: LocalDb, record: CommandRecord): void {
  const command = followLineRenames(followCustomerRenames(record));
  const { orderId: lane, signerUserId = currentSigner, signerToken } = command;
  db.run(
    `INSERT INTO outbox_command (id, kind, order_id, variables, occurred_at, state, updated_at, waits_for_lane,
        actor_user_id, forwarding_terminal_id, signer_user_id, signer_token, made_by_user_id)
      VALUES (?, ?, ?, ?, ?, 'pending', ?, ?, ?, ?, ?, ?, ?)`,
    [
      command.id,
      command.kind,
      lane,
      JSON.stringify(command.variables),
      command.occurredAt,
      tillInstant(db),
      command.waitsForLane ?? null,
      command.actorUserId ?? null,
      command.forwardingTerminalId ?? null,
      signerUserId,
      signerToken == null ? null : sealAtRest(signerToken),
      makerOf(command),
    ],
  );
  if (lane !== null && !isFieldLane(lane)) noteOrdersTouched([lane]);
}
