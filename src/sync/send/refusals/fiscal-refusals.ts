import { log } from '../../../platform/log';
import { houseInstant } from '../../../store/server-clock';
import { receiptUploadTargetOf } from '../receipt-upload-target';
import { hasOutrunItsPayment, retryBehindItsPayment } from './behind-its-payment';
import { closed, flagged, retried, type RefusalReading } from './refusal';
import { refusedRuleOf } from './refused-rule';
import { digitalCopyRefusalOf, receiptUploadRefusalOf } from './refusal-rules';

export const RECEIPT_DISCARDED_REASON =
  'su Brimel questo scontrino è stato scartato, ma qui risulta stampato: va sistemato a mano';

export const readDeliveryReportRefusal: RefusalReading = (refusal) => {
  const { db, command, error } = refusal;
  const { kind, id } = command;
  const target = receiptUploadTargetOf(command.variables);
  const rule = receiptUploadRefusalOf(error);
  if (rule === 'receipt_not_requested' || hasOutrunItsPayment(db, target)) {
    log.warn('sync: resoconto della RT arrivato prima della sua riga, si ritenta', { kind, id, rule });
    return retryBehindItsPayment(refusal, target);
  }
  return rule && flagged(refusal, rule, 'sync: resoconto della RT rifiutato, comando segnalato');
};

export const readPrintedReceiptRefusal: RefusalReading = (refusal) => {
  const { sender, db, command, error } = refusal;
  const { kind, id } = command;
  const target = receiptUploadTargetOf(command.variables);
  const rule = receiptUploadRefusalOf(error);
  const markRefused = (why: string) => target && sender.printLedger?.markUploadRefused(db, target, why);

  if (hasOutrunItsPayment(db, target)) {
    log.warn('sync: la risalita fiscale ha sorpassato il proprio incasso, si ritenta', { kind, id, rule });
    return retryBehindItsPayment(refusal, target);
  }
  if (rule === 'receipt_discarded') {
    log.error('sync: risalita di uno scontrino scartato su Brimel, comando chiuso', { kind, id });
    return closed(refusal, () => markRefused(RECEIPT_DISCARDED_REASON));
  }
  const text = 'sync: risalita del documento fiscale rifiutata, comando segnalato';
  return rule && flagged(refusal, rule, text, () => markRefused(error.message));
};

export const readDigitalCopyRefusal: RefusalReading = (refusal) => {
  const { sender, db, command, error } = refusal;
  const { kind, id, variables } = command;
  const rule = receiptUploadRefusalOf(error);
  if (rule === 'receipt_not_requested') {
    log.warn('sync: copia digitale arrivata prima della riga dello scontrino, si ritenta', { kind, id });
    return retryBehindItsPayment(refusal, receiptUploadTargetOf(variables));
  }
  if (rule === 'receipt_not_printed_in_location') {
    log.error('sync: copia digitale di un documento del cloud, comando chiuso', { kind, id });
    return closed(refusal);
  }
  const copyRule = kind === 'attachReceiptDigitalCopy' ? digitalCopyRefusalOf(error) : null;
  if (copyRule === null) return null;
  log.error('sync: copia digitale rifiutata dal server, la cassa si arrende', { id, rule: copyRule });
  return closed(refusal, () => sender.printLedger?.giveUpDigitalCopy(db, variables, copyRule, houseInstant()));
};

export const readUrgentReceiptRefusal: RefusalReading = (refusal) => {
  const rule = receiptUploadRefusalOf(refusal.error);
  if (rule === 'receipt_not_requested') {
    return retried(refusal, 'sync: «mi serve subito» arrivato prima della riga dello scontrino, si ritenta');
  }
  if (rule !== 'receipt_not_printed_in_location') return null;
  log.info('sync: «mi serve subito» su un documento del cloud, niente da accelerare', { id: refusal.command.id });
  return closed(refusal);
};

/** The office has replaced the printer: asking twenty times brings it back no sooner than asking once. */
export const readFiscalDayRefusal: RefusalReading = (refusal) => {
  const rule = refusedRuleOf(refusal.error);
  return rule === 'fiscal_printer_not_found'
    ? flagged(refusal, rule, 'sync: chiusura di una stampante che il server non ha più, comando segnalato')
    : null;
};
