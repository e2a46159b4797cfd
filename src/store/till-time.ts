import { steadyNow } from '../platform/steady-clock';
import type { LocalDb } from './local-db';

// Whether a payment is in what the cloud says of its order depends on what came first, the question or the payment. The
// device's own clock can't tell: people and networks set it back in the middle of the evening.

interface TillTime {
  /** Where the steady clock's zero lies. */
  zeroMs: number;
  lastMs: number;
}

const times = new WeakMap<LocalDb, TillTime>();

/** The newest instant that was told before, so that a till that starts with its clock set back goes on from there. */
const NEWEST_TOLD = `SELECT MAX(told) AS told FROM (
  ${['pending', 'sending', 'done', 'flagged', 'parked', 'discarded']
    .map((state) => `SELECT MAX(updated_at) AS told FROM outbox_command WHERE state = '${state}'`)
    .join(' UNION ALL ')}
  UNION ALL SELECT MAX(synced_at) FROM local_payment
  UNION ALL SELECT MAX(paid_cents_asked_at) FROM work_order
  UNION ALL SELECT MAX(fetched_at) FROM server_order_payments)`;

function begin(db: LocalDb): TillTime {
  const { told } = db.all<{ told: string | null }>(NEWEST_TOLD)[0]!;
  const lastMs = Date.parse(told ?? '') || 0;
  const time = { zeroMs: lastMs - steadyNow(), lastMs };
  times.set(db, time);
  return time;
}

/** The device's time, which goes on from where it was when the device's clock is set back. */
export function tillNow(db: LocalDb): number {
  const time = times.get(db) ?? begin(db);
  const steadyMs = steadyNow();
  time.zeroMs = Math.max(time.zeroMs, Date.now() - steadyMs);
  return Math.max(time.lastMs, Math.floor(time.zeroMs + steadyMs));
}

/** The same for something that happens now: later than all that happened before. */
export function tillInstant(db: LocalDb): string {
  const nowMs = tillNow(db);
  const time = times.get(db)!;
  time.lastMs = Math.max(nowMs, time.lastMs + 1);
  return new Date(time.lastMs).toISOString();
}
