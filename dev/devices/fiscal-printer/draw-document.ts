import type { FiscalDocument } from './fiscal-memory';

const WIDTH = 46;
const euro = (cents: number) => (cents / 100).toFixed(2).replace('.', ',');
const row = (left: string, right: string) => left.padEnd(WIDTH - right.length) + right;
const centred = (text: string) => text.padStart((WIDTH + text.length) / 2).padEnd(WIDTH);

const TITLES: Record<FiscalDocument['kind'], string> = {
  receipt: 'di vendita o prestazione',
  void: 'emesso per ANNULLAMENTO',
};

/** The paper that comes out. */
export function drawDocument({ kind, number, zNumber, date, receipt }: FiscalDocument, serialNumber: string): string[] {
  const { items, discounts, payment, totalCents, lotteryCode, customerFiscalId } = receipt;
  const notes = { 'Codice lotteria': lotteryCode, 'C.F./P.IVA cliente': customerFiscalId };
  return [
    centred('DOCUMENTO COMMERCIALE'),
    centred(TITLES[kind]),
    row('', ''),
    ...items.map(({ description, quantity, amountCents }) =>
      row(quantity === 1 ? description : `${quantity} x ${description}`.slice(0, WIDTH - 10), euro(amountCents)),
    ),
    ...discounts.map(({ description, amountCents }) => row(description, `-${euro(amountCents)}`)),
    row('TOTALE COMPLESSIVO', euro(totalCents)),
    row(payment.description, euro(payment.amountCents)),
    ...(payment.amountCents > totalCents ? [row('Resto', euro(payment.amountCents - totalCents))] : []),
    ...Object.entries(notes).flatMap(([label, value]) => (value === null ? [] : row(label, value))),
    row('', ''),
    centred(`${date.slice(0, 2)}-${date.slice(2, 4)}-${date.slice(4)}`),
    centred(`DOCUMENTO N. ${String(zNumber).padStart(4, '0')}-${String(number).padStart(4, '0')}`),
    centred(`RT ${serialNumber}`),
  ];
}
