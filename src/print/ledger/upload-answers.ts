import type { PrintLedgerMarks } from '../../sync/send/command-sender';
import { receiptUploadTargetOf } from '../../sync/send/receipt-upload-target';
import { ledgerMarkDigitalCopyFailed } from './digital-copy-marks';
import { ledgerMarkUploaded, ledgerMarkUploadRefused } from './upload-marks';

/** Keeps in the ledger what the cloud answers to the till's fiscal reports. */
export const PRINT_LEDGER_MARKS: PrintLedgerMarks = {
  markUploaded: (db, { kind, subjectId }) => ledgerMarkUploaded(db, kind, subjectId),
  markUploadRefused: (db, { kind, subjectId }, why) => ledgerMarkUploadRefused(db, kind, subjectId, why),
  giveUpDigitalCopy(db, variables, why, at) {
    const document = receiptUploadTargetOf(variables);
    if (document) ledgerMarkDigitalCopyFailed(db, document.kind, document.subjectId, why, at);
  },
};
