import type { CourtesyCopyPayload } from '../copy-payload';
import type { CopyInvoiceLine } from '../copy-request';
import { BLANK, centred, euro, total, twoColumns, type CopyItem, type CopyLayout } from './copy-layout';
import { cardLine, documentQr, notFiscalFooter, sheetDateTime } from './document-notes';
import { lineTable, rateText } from './line-table';
import { customerBlock, emitterHeader } from './parties';

const LEGAL_LINE =
  'La presente come promemoria per la generazione del file XML FIRMATO ed INVIATO secondo la legislazione Italiana vigente.';
const QR_CAPTION = 'Scansiona e scopri la tua fattura in formato elettronico!';

export const invoiceCopy = (copy: CourtesyCopyPayload, lineWidth: number): CopyLayout => [
  BLANK,
  centred('COPIA DELLA FATTURA', 'heading'),
  BLANK,
  ...emitterHeader(copy),
  ...customerBlock(copy.customer),
  BLANK,
  ...invoicedLines(copy, lineWidth),
  ...cardLine(copy),
  sheetDateTime(copy.at),
  BLANK,
  ...documentQr(copy, QR_CAPTION),
  ...notFiscalFooter(LEGAL_LINE),
];

function invoicedLines({ invoiceLines, totalCents }: CourtesyCopyPayload, lineWidth: number): CopyItem[] {
  const sum = [BLANK, total('TOTALE', totalCents), BLANK];
  if (!invoiceLines?.length) return [twoColumns('Pagamento', euro(totalCents), lineWidth), ...sum];
  return [...lineTable(invoiceLines, lineWidth), ...sum, ...vatSummary(invoiceLines, lineWidth), BLANK];
}

function vatSummary(lines: readonly CopyInvoiceLine[], lineWidth: number): CopyItem[] {
  const rates = [...new Set(lines.map(({ vatRate }) => vatRate))].sort((a, b) => a - b);
  return rates.flatMap((rate) => {
    const sumOf = (amount: 'taxableCents' | 'vatCents') =>
      euro(lines.reduce((sum, line) => (line.vatRate === rate ? sum + line[amount] : sum), 0));
    return [
      twoColumns('Aliquota:', rateText(rate), lineWidth),
      twoColumns('Imponibile:', sumOf('taxableCents'), lineWidth),
      twoColumns('Imposta:', sumOf('vatCents'), lineWidth),
    ];
  });
}
