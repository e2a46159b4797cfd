import { parseJsonRecord } from '../../../domain/json';
import { filledText } from '../../../domain/json-shape';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import {
  attachReceiptDigitalCopyCommand,
  recordReceiptDigitalCopyFailureCommand,
} from '../../../sync/outbox/commands/fiscal-commands';
import type { CommandRecord } from '../../../sync/outbox/commands/command-record';
import { enqueue } from '../../../sync/outbox/queue/enqueue';
import { isPaymentReturned } from '../../../sync/send/questions/return-payment';
import { receiptUploadTargetOf } from '../../../sync/send/receipt-upload-target';
import { ledgerMarkDigitalCopyCollected, ledgerMarkDigitalCopyFailed } from '../../ledger/digital-copy-marks';
import type { FiscalKind } from '../../ledger/ledger-entry';
import type { DigitalCopyContent, SettledCopy } from './copy-schedule';

// A copy is handed to the cloud, or its want reported, in the transaction of the ledger mark: exactly once, whoever else
// asked the printer for it at the same time.

/** The document whose copy is wanted. */
export interface CopySubject {
  kind: FiscalKind;
  subjectId: string;
  locationId: string;
}

const wireKind = (kind: FiscalKind) => (kind === 'void' ? 'void' : 'sale');
const named = ({ kind, subjectId, locationId }: CopySubject) => ({
  paymentId: subjectId,
  locationId,
  kind: wireKind(kind),
});

/** The cloud never heard of a payment that the guest has back. */
function report(db: LocalDb, { subjectId }: CopySubject, command: CommandRecord): void {
  if (!isPaymentReturned(db, subjectId)) enqueue(db, command);
}

/** Answers whether it was still wanted. */
export function enqueueDigitalCopyUpload(
  db: LocalDb,
  subject: CopySubject,
  copy: DigitalCopyContent,
  occurredAt: string,
): boolean {
  const content =
    copy.kind === 'link' ? { url: copy.url } : { contentType: copy.contentType, contentBase64: copy.base64 };
  return db.transaction(() => {
    if (!ledgerMarkDigitalCopyCollected(db, subject.kind, subject.subjectId)) return false;
    report(db, subject, attachReceiptDigitalCopyCommand({ variables: { ...named(subject), ...content }, occurredAt }));
    return true;
  });
}

/** Answers whether that is news. */
export function giveUpDigitalCopy(
  db: LocalDb,
  subject: CopySubject,
  reason: string,
  occurredAt: string,
  onlyIfPending = false,
): boolean {
  const { kind, subjectId } = subject;
  const isNews = db.transaction(() => {
    if (!ledgerMarkDigitalCopyFailed(db, kind, subjectId, reason, occurredAt, onlyIfPending)) return false;
    const variables = { ...named(subject), reason };
    report(db, subject, recordReceiptDigitalCopyFailureCommand({ variables, occurredAt }));
    return true;
  });
  if (isNews) log.warn('ereceipt_missing', { paymentId: subjectId, kind: wireKind(kind), reason });
  return isNews;
}

/** Answers whether the copy was still open. */
export const settleDigitalCopy = (db: LocalDb, subject: CopySubject, settled: SettledCopy, at: string): boolean =>
  settled.kind === 'upload'
    ? enqueueDigitalCopyUpload(db, subject, settled.copy, at)
    : giveUpDigitalCopy(db, subject, settled.reason, at, true);

/** The cloud won't have the copy. `variables` are those of the command that brought it. */
export function giveUpRefusedDigitalCopy(db: LocalDb, variables: string, rule: string, at: string): boolean {
  const document = receiptUploadTargetOf(variables);
  const locationId = filledText(parseJsonRecord(variables).locationId);
  if (!document || locationId === null) return false;
  giveUpDigitalCopy(db, { ...document, locationId }, rule, at);
  return true;
}
