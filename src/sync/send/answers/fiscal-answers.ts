import { markDone } from '../../outbox/queue/command-moves';
import { receiptUploadTargetOf } from '../receipt-upload-target';
import { answeredId, type AnswerReading } from './accepted';

export const readFiscalReportAnswer: AnswerReading = (accepted) => {
  answeredId(accepted, 'a receipt');
  markDone(accepted.db, accepted.command.id);
  return 'sent';
};

export const readPrintedReceiptAnswer: AnswerReading = (accepted) => {
  const { sender, db, command } = accepted;
  answeredId(accepted, 'a receipt');
  const target = receiptUploadTargetOf(command.variables);
  db.transaction(() => {
    markDone(db, command.id);
    if (target) sender.printLedger?.markUploaded(db, target);
  });
  return 'sent';
};
