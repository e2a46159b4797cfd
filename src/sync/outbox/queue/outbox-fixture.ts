import type { LocalDb } from '../../../store/local-db';
import { commandRecord, type CommandRecord } from '../commands/command-record';
import type { CommandState } from './command-state';
import { enqueue } from './enqueue';

export interface Queued extends Partial<CommandRecord> {
  state?: CommandState;
  rule?: string;
  updatedAt?: string;
}

/** Queues a command and puts it where the test wants it, past the moves that would take it there. */
export function queued(db: LocalDb, lane: string | null, command: Queued = {}): string {
  const { state = 'pending', rule = null, updatedAt = null, ...fields } = command;
  const record = { ...commandRecord('addOrderItem', '', '2026-03-01T12:00:00.000Z', {}), orderId: lane, ...fields };
  enqueue(db, record);
  db.run('UPDATE outbox_command SET state = ?, rule = ?, updated_at = COALESCE(?, updated_at) WHERE id = ?', [
    state,
    rule,
    updatedAt,
    record.id,
  ]);
  return record.id;
}
