import { urgentRequestedAtOf } from '../../domain/payments/receipt-job/read-payload';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { tillInstant } from '../../store/till-time';
import { isSheetKind, isUploadableKind, type PrintJobKind } from './ledger-entry';
import { ledgerMarkUrgent } from './ledger-moves';
import { settleOwedReceipt } from './owed-receipts';

export interface NewLedgerJob {
  id: string;
  kind: PrintJobKind;
  subjectId: string;
  amountCents: number | null;
  /** JSON. Never rewritten by a later request for the same document. */
  payload: string;
  jobAt: string;
  urgentAt?: string | null;
}

export type RecordedJob = 'inserted' | 'already_known';

/** Takes on a job. A document that is known already stays as it was first recorded, but can become urgent. */
export function ledgerUpsertQueued(db: LocalDb, job: NewLedgerJob): RecordedJob {
  const { id, kind, subjectId, amountCents, payload, jobAt, urgentAt = null } = job;
  // The cloud's word, and one amount that can't be read would keep the whole ledger from being read.
  const cents = Number.isSafeInteger(amountCents) ? amountCents : null;
  return db.transaction(() => {
    const inserted = db.run(
      `INSERT INTO print_ledger
          (id, kind, subject_id, status, amount_cents, payload, job_at, urgent_at, created_at, updated_at)
        SELECT ?1, ?2, ?3, 'queued', ?4, ?5, ?6, ?7, ?8, ?9
          WHERE NOT EXISTS (SELECT 1 FROM print_ledger WHERE kind = ?2 AND subject_id = ?3)`,
      [id, kind, subjectId, cents, payload, jobAt, urgentAt, tillInstant(db), houseInstant()],
    );
    if (inserted > 0) {
      if (kind === 'receipt') settleOwedReceipt(db, subjectId);
      return 'inserted';
    }
    if (urgentAt !== null) ledgerMarkUrgent(db, id, urgentAt);
    return 'already_known';
  });
}

/** The same for a job as it comes from the checkout, a gesture or the cloud: a receipt says itself whether it is urgent. */
export function recordJob(db: LocalDb, job: Omit<NewLedgerJob, 'urgentAt'>): RecordedJob {
  const { kind, payload } = job;
  if (!isUploadableKind(kind) && !isSheetKind(kind)) throw new Error(`kind di job sconosciuto: ${kind as string}`);
  return ledgerUpsertQueued(db, { ...job, urgentAt: kind === 'receipt' ? urgentRequestedAtOf(payload) : null });
}
