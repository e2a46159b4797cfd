import { toAscii } from '../../escpos/to-ascii';
import { wrapText } from '../../escpos/wrap-text';
import type { CopyLine } from '../copy-request';
import { euro, left, type CopyItem } from './copy-layout';

const GAP = '  ';
const HEAD = { rate: 'IVA', amount: 'Euro' };

export const rateText = (vatRate: number): string => `${vatRate / 100}%`;

/** What was sold, with its VAT rate and its price. A long name goes on below. */
export function lineTable(lines: readonly CopyLine[], lineWidth: number): CopyItem[] {
  const rows = lines.map(({ description, quantity, vatRate, grossCents }) => ({
    // Some signs are printed as several letters, which have to be counted.
    name: toAscii(`${quantity} X ${description}`),
    rate: typeof vatRate === 'number' ? rateText(vatRate) : '',
    amount: euro(grossCents),
  }));
  const widest = (column: 'rate' | 'amount') => Math.max(...[HEAD, ...rows].map((row) => row[column].length));

  const rateWidth = Math.max(Math.floor((lineWidth * 2) / 12) - 2, widest('rate'));
  const room = lineWidth - 2 * GAP.length - rateWidth;
  const nameWidth = Math.max(1, Math.min(Math.floor((lineWidth * 8) / 12) - 2, room - widest('amount')));
  const amountWidth = Math.max(widest('amount'), room - nameWidth);

  const rowOf = (name: string, rate: string, amount: string) => {
    const indent = ' '.repeat((rateWidth - rate.length) / 2);
    return [name.padEnd(nameWidth), (indent + rate).padEnd(rateWidth), amount.padStart(amountWidth)].join(GAP);
  };
  return [
    left(rowOf('Descrizione'.slice(0, nameWidth), HEAD.rate, HEAD.amount), 'bold'),
    ...rows.flatMap(({ name, rate, amount }) => {
      const [first = '', ...more] = wrapText(name, nameWidth);
      return [rowOf(first, rate, amount), ...more].map((line) => left(line));
    }),
  ];
}
