import { elapsedSince, type ElapsedSpan } from '../domain/time/elapsed';

const TEXTS: Record<ElapsedSpan['unit'], (count: number) => string> = {
  seconds: () => 'adesso',
  minutes: (count) => `da ${count} min`,
  hours: (count) => (count === 1 ? 'da 1 ora' : `da ${count} ore`),
  days: (count) => (count === 1 ? 'da 1 giorno' : `da ${count} giorni`),
};

/** For how long an order has been open; null when nobody can tell. */
export function elapsedText(since: Date, now: Date): string | null {
  const span = elapsedSince(since, now);
  return span && TEXTS[span.unit](span.value);
}
