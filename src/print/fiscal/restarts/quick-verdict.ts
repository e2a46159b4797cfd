import type { RtCounters } from '../../../printers/fiscal/readings/records';

const DAY = ['count', 'lastDoc', 'totalCents', 'voidCents', 'refundCents'] as const;

/** What became of the only receipt sent between two readings of a printer's counters. */
export function quickVerdict(
  base: RtCounters,
  now: RtCounters,
  amountCents: number,
): 'emitted' | 'not_emitted' | 'unknown' {
  if (base.closures !== now.closures || base.zNumber !== now.zNumber) return 'unknown';
  const grown = DAY.map((counter) => now[counter] - base[counter]);
  if (grown.every((by) => by === 0)) return 'not_emitted';
  if (base.rtDateTime.slice(0, 10) !== now.rtDateTime.slice(0, 10)) return 'unknown';
  const oneReceipt = [1, 1, amountCents, 0, 0];
  return amountCents > 0 && grown.every((by, at) => by === oneReceipt[at]) ? 'emitted' : 'unknown';
}

/** DDMMYYYY. */
export function fiscalDateOfReading({ rtDateTime }: Pick<RtCounters, 'rtDateTime'>): string | null {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})/.exec(rtDateTime) ?? [];
  return day ? `${day}${month}${year}` : null;
}
