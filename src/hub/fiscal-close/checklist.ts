import { counted } from '../../domain/counted';
import { hhmm } from '../../print/texts/describe-job';
import { HEALTH_LABEL } from '../../print/texts/health-text';
import type { PrinterHealth } from '../../printers/fiscal/readings/printer-health';

export interface ChecklistPrinter {
  id: string;
  name: string;
  health: PrinterHealth;
  /** When the printer was last heard of. */
  readAt: string | null;
  /** Why its day can't be closed now. */
  reason: string | null;
}

export interface ChecklistRow {
  key: string;
  tone: 'ok' | 'warn';
  text: string;
  note?: string | null;
  side?: string;
  action?: 'openOrders';
}

interface Checked {
  unsentPayments: number;
  printers: readonly ChecklistPrinter[];
  openOrders: readonly { tableId: string | null }[];
}

/** What is better settled before the day is closed. None of it keeps anybody from closing. */
export const checklistRows = ({ unsentPayments, printers, openOrders }: Checked): ChecklistRow[] => [
  paymentsRow(unsentPayments),
  ...printers.map(printerRow),
  openOrdersRow(openOrders),
];

function paymentsRow(count: number): ChecklistRow {
  if (count === 0) return { key: 'payments', tone: 'ok', text: 'Tutti gli incassi sono arrivati al server' };
  return { key: 'payments', tone: 'warn', text: `${counted(count, 'incasso', 'incassi')} ancora da inviare` };
}

const printerRow = ({ id, name, health, readAt, reason }: ChecklistPrinter): ChecklistRow => ({
  key: `printer-${id}`,
  tone: health === 'ok' && reason === null ? 'ok' : 'warn',
  text: health === 'ok' ? `${name} pronta` : `${name}: ${HEALTH_LABEL[health]}`,
  note: reason,
  side: readAt === null ? 'mai letta' : `letta alle ${hhmm(readAt)}`,
});

function openOrdersRow(orders: Checked['openOrders']): ChecklistRow {
  const count = orders.length;
  if (count === 0) return { key: 'open', tone: 'ok', text: 'Nessun ordine aperto' };
  const [one, many] = orders.every(({ tableId }) => tableId !== null) ? ['tavolo', 'tavoli'] : ['ordine', 'ordini'];
  const text = count === 1 ? `1 ${one} ancora aperto` : `${count} ${many} ancora aperti`;
  return { key: 'open', tone: 'warn', text, action: 'openOrders' };
}
