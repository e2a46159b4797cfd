import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import type { PrintJobKind, PrintLedgerEntry } from '../ledger/ledger-entry';

export type DescribedJob = Pick<PrintLedgerEntry, 'kind' | 'amountCents' | 'jobAt'>;

export const hhmm = (time: string | null): string => (time && clockTime(time)) || '—';

export function hhmmFrom(ms: number | null): string {
  const date = new Date(ms ?? NaN);
  return hhmm(Number.isNaN(date.getTime()) ? null : date.toISOString());
}

const KINDS: Partial<Record<PrintJobKind, string>> = {
  receipt: 'Scontrino',
  void: 'Annullo',
  course: 'Foglio del «segue»',
  courtesy_copy: 'Copia di cortesia',
};

/** "Scontrino €12,50 · 10:15"; with a day to tell it from, a job of another day also names its own. */
export function describeEntry({ kind, amountCents, jobAt }: DescribedJob, reference?: Date): string {
  const amount = amountCents === null ? '' : ` ${formatCents(amountCents)}`;
  return `${KINDS[kind] ?? 'Comanda'}${amount} · ${otherDay(jobAt, reference)}${hhmm(jobAt)}`;
}

function otherDay(time: string, reference?: Date): string {
  const date = new Date(time);
  if (!reference || Number.isNaN(date.getTime()) || date.toDateString() === reference.toDateString()) return '';
  return `${date.getDate()}/${date.getMonth() + 1} `;
}
