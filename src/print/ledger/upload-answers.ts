import type { PrintLedgerMarks } from '../../sync/send/command-sender';
import { askForReceiptLeftToHub } from '../fiscal/admission/late-reports';
import { giveUpRefusedDigitalCopy } from '../fiscal/digital-copies/settle-copy';
import { ledgerMarkUploaded, ledgerMarkUploadRefused } from './upload-marks';

/** Keeps in the ledger what the cloud answers to the till's fiscal reports. */
export const PRINT_LEDGER_MARKS: PrintLedgerMarks = {
  markUploaded: (db, { kind, subjectId }) => ledgerMarkUploaded(db, kind, subjectId),
  markUploadRefused: (db, { kind, subjectId }, why) => ledgerMarkUploadRefused(db, kind, subjectId, why),
  giveUpDigitalCopy: giveUpRefusedDigitalCopy,
  notePaymentSent: askForReceiptLeftToHub,
};
