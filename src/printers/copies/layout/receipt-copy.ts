import { PAYMENT_METHOD_LABELS } from '../../../domain/payments/payment-method-labels';
import type { PaymentMethod } from '../../../domain/payments/payment-vocabulary';
import type { CourtesyCopyPayload } from '../copy-payload';
import { BLANK, centred, euro, left, total, twoColumns, type CopyItem, type CopyLayout } from './copy-layout';
import { cardLine, documentQr, notFiscalFooter, sheetDateTime } from './document-notes';
import { lineTable } from './line-table';
import { emitterHeader, filled } from './parties';

const LEGAL_LINE =
  "La presente come copia del documento commerciale. I dati sono stati trasmessi all'Agenzia delle Entrate ai sensi della normativa vigente.";
const QR_CAPTION = 'Scansiona e scopri il tuo scontrino in formato elettronico!';
const DELIVERY_NOTE_FOOTER =
  'Documento non fiscale. Scontrino non emesso: operazione documentata da DDT, fattura differita a seguire. Il numero del DDT è sul documento.';

const METHOD_LABELS: Record<PaymentMethod, string> = { ...PAYMENT_METHOD_LABELS, gateway: 'Pagamento elettronico' };

export const receiptCopy = (copy: CourtesyCopyPayload, lineWidth: number): CopyLayout => [
  ...billOf(copy, lineWidth),
  paymentLine(copy, lineWidth),
  ...cardLine(copy),
  BLANK,
  ...documentQr(copy, QR_CAPTION),
  ...notFiscalFooter(LEGAL_LINE),
];

export const preBill = (copy: CourtesyCopyPayload, lineWidth: number): CopyLayout => [
  ...billOf(copy, lineWidth),
  ...(copy.deliveryNote ? [centred(DELIVERY_NOTE_FOOTER), BLANK] : []),
];

const billOf = (copy: CourtesyCopyPayload, lineWidth: number): CopyItem[] => [
  BLANK,
  ...emitterHeader(copy, copy.locationEmail),
  BLANK,
  ...filled(copy.terminalName).map((name) => left(`Cassa: ${name}`, 'tall')),
  ...lineTable(copy.lines, lineWidth),
  BLANK,
  total('TOTALE', copy.totalCents),
  ...(typeof copy.vatCents === 'number' ? [total('DI CUI IVA', copy.vatCents)] : []),
  ...stillToPay(copy),
  BLANK,
  sheetDateTime(copy.at),
  BLANK,
];

function stillToPay({ totalCents, paidCents = 0, invoicedLaterCents = 0 }: CourtesyCopyPayload): CopyItem[] {
  const settledCents = paidCents + invoicedLaterCents;
  return [
    ...(paidCents ? [total('GIÀ PAGATO', paidCents)] : []),
    ...(settledCents ? [total('DA PAGARE', Math.max(0, totalCents - settledCents))] : []),
  ];
}

function paymentLine({ paymentMethod, totalCents }: CourtesyCopyPayload, lineWidth: number): CopyItem {
  const method = paymentMethod && METHOD_LABELS[paymentMethod];
  return twoColumns(method ? `Pagamento: ${method}` : 'Pagamento', euro(totalCents), lineWidth);
}
