import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import { houseDay, houseWall } from '../../domain/time/house-zone';
import type { PrintJobKind, PrintLedgerEntry } from '../ledger/ledger-entry';
import { houseNow } from '../../store/server-clock';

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

/** "Scontrino €12,50 · 10:15" */
export function describeEntry({ kind, amountCents, jobAt }: DescribedJob, now = houseNow()): string {
  const amount = amountCents === null ? '' : ` ${formatCents(amountCents)}`;
  return `${KINDS[kind] ?? 'Comanda'}${amount} · ${dayHhmm(jobAt, now)}`;
}

/** "10:15"; "7/3 10:15" when that was on another day than `now`. */
export function dayHhmm(time: string, now = houseNow()): string {
  const at = Date.parse(time);
  if (Number.isNaN(at) || houseDay(at) === houseDay(now)) return hhmm(time);
  const wall = houseWall(at);
  return `${wall.getUTCDate()}/${wall.getUTCMonth() + 1} ${hhmm(time)}`;
}
