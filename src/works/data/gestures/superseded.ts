import type { CommandKind } from '../../../domain/commands/command-kinds';
import { isRecord, parseJson, type JsonObject } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { discardCommandsWith, flag, reviseUnsent } from '../../../sync/outbox/queue/command-moves';
import { queuedInLane } from '../../../sync/outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../sync/outbox/queue/queued-command';
import type { CommandRecord } from '../../../sync/outbox/commands/command-record';

// Nothing on a work waits behind a refused gesture. Sent again later, an older word about something would undo the newer
// one: whoever says it anew has settled the question.

interface Said extends JsonObject {
  answers?: readonly { fieldId: string }[];
}

/** What a command of the kind is about, apart from the questions that it answers; null where each stands for itself. */
const SUBJECTS: Partial<Record<CommandKind, (input: Said) => unknown>> = {
  changeWorkStatus: () => 'the work',
  setWorkSignature: () => 'the work',
  answerWorkChecklist: () => 'the work',
  answerWorkAssetChecklist: ({ assetId, workProductId }) => [assetId, workProductId],
  setWorkAssetDestination: ({ assetId }) => assetId,
};

/** The same for a command that was refused after the newer word about it had been queued. */
export function dropIfSuperseded(db: LocalDb, refused: QueuedCommand): void {
  if (!Object.hasOwn(SUBJECTS, refused.kind)) return;
  for (const later of queuedInLane(db, refused.orderId!)) {
    if (later.kind !== refused.kind || later.seq < refused.seq) continue;
    const variables = parseJson(later.variables);
    if (isRecord(variables)) dropSuperseded(db, { ...later, kind: refused.kind as CommandKind, variables });
  }
}

/**
 * Takes out of the refused commands what the new one says instead. A "Fatto" goes even when it is on its way again: the cloud
 * would close the work, and a technician can't open it any more.
 */
export function dropSuperseded(
  db: LocalDb,
  { id, kind, orderId, variables }: Pick<CommandRecord, 'id' | 'kind' | 'orderId' | 'variables'>,
): void {
  const subjectOf = SUBJECTS[kind];
  if (!subjectOf) return;
  const said = (variables as { input: Said }).input;
  const unsent = db.all<{ id: string; variables: string; lastError: string | null; rule: string | null }>(
    `SELECT id, variables, last_error AS lastError, rule FROM outbox_command
      WHERE order_id = ? AND kind = ? AND seq < (SELECT seq FROM outbox_command WHERE id = ?) AND (state = 'flagged'
        OR state = 'pending' AND json_valid(variables) AND variables ->> '$.input.status' = 'done')`,
    [orderId, kind, id],
  );
  for (const older of unsent) {
    const before = parseJson(older.variables) as { input: Said } | undefined;
    if (!before || JSON.stringify(subjectOf(before.input)) !== JSON.stringify(subjectOf(said))) continue;
    const left = before.input.answers?.filter(
      (answer) => !said.answers?.some(({ fieldId }) => fieldId === answer.fieldId),
    );
    if (!left?.length) discardCommandsWith(db, [older.id], `said anew by ${id}`);
    else if (left.length < before.input.answers!.length) {
      reviseUnsent(db, older.id, { ...before, input: { ...before.input, answers: left } });
      flag(db, older.id, older.lastError ?? '', older.rule);
    }
  }
}
