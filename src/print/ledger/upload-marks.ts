import type { LocalDb, SqlValue } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import type { FiscalKind } from './ledger-entry';
import { unchanged } from './ledger-moves';

// What is left of a document's payload once the cloud has it. A later void has to know whether the sale had a lottery code.
export const LEDGER_COMPACTED_PAYLOAD = '{"compacted":true}';
export const LEDGER_COMPACTED_RECEIPT_WITHOUT_LOTTERY = '{"compacted":true,"lottery":false}';
export const LEDGER_COMPACTED_RECEIPT_WITH_LOTTERY = '{"compacted":true,"lottery":true}';

const COMPACTED = `CASE
  WHEN kind <> 'receipt' THEN '${LEDGER_COMPACTED_PAYLOAD}'
  WHEN COALESCE(json_extract(payload, '$.document.lotteryCode'), '') = '' THEN '${LEDGER_COMPACTED_RECEIPT_WITHOUT_LOTTERY}'
  ELSE '${LEDGER_COMPACTED_RECEIPT_WITH_LOTTERY}'
END`;

/** The cloud has the document's numbers. Called in the transaction that settles the report. */
export function ledgerMarkUploaded(db: LocalDb, kind: FiscalKind, subjectId: string): void {
  const payload = `CASE status WHEN 'completed' THEN ${COMPACTED} ELSE payload END`;
  mark(db, 'markUploaded', { kind, subjectId }, `uploaded_at = ?3, upload_error = NULL, payload = ${payload}`);
}

export function ledgerMarkUploadRefused(db: LocalDb, kind: FiscalKind, subjectId: string, error: string): void {
  mark(db, 'markUploadRefused', { kind, subjectId }, 'upload_error = ?4', [error]);
}

function mark(
  db: LocalDb,
  operation: string,
  { kind, subjectId }: { kind: FiscalKind; subjectId: string },
  set: string,
  values: readonly SqlValue[] = [],
): void {
  const marked = db.run(`UPDATE print_ledger SET ${set}, updated_at = ?3 WHERE kind = ?1 AND subject_id = ?2`, [
    kind,
    subjectId,
    houseInstant(),
    ...values,
  ]);
  if (marked === 0) throw unchanged(operation, `${kind}/${subjectId}`);
}
