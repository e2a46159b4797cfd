import { newId } from '../../platform/random/new-id';
import type { LocalDb } from '../local-db';

export interface CallRecord {
  id: string;
  /** When the call was over. */
  at: string;
  phoneNumber: string;
  /** Who was recognised by the number then. */
  customerId: string | null;
  outcome: 'answered' | 'missed';
}

const SHOWN = 200;

export function recordCall(db: LocalDb, { at, phoneNumber, customerId, outcome }: Omit<CallRecord, 'id'>): string {
  const id = newId();
  db.run('INSERT INTO local_call (id, at, phone_number, customer_id, outcome) VALUES (?, ?, ?, ?, ?)', [
    id,
    at,
    phoneNumber,
    customerId,
    outcome,
  ]);
  return id;
}

/** Newest first. */
export const readCallHistory = (db: LocalDb, limit = SHOWN): CallRecord[] =>
  db
    .all<Omit<CallRecord, 'outcome'> & { outcome: string }>(
      `SELECT id, at, phone_number AS phoneNumber, customer_id AS customerId, outcome
       FROM local_call ORDER BY at DESC, id DESC LIMIT ?`,
      [limit],
    )
    .map((call) => ({ ...call, outcome: call.outcome === 'answered' ? 'answered' : 'missed' }));
