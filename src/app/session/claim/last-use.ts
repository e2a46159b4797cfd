import { counted } from '../../../domain/counted';
import { elapsedSince } from '../../../domain/time/elapsed';
import { DAY_MS, dayText, startOfDay, wallTimeAt, type WallTime } from '../../../domain/time/time-zone';

/** The later of the instants; null when none of them can be read. */
export function latestInstant(...instants: (string | null)[]): number | null {
  const times = instants.map((instant) => Date.parse(instant ?? '')).filter(Number.isFinite);
  return times.length > 0 ? Math.max(...times) : null;
}

/** "ieri alle 09:00, 1 giorno fa", by the clocks of the location. */
export function lastUseText(lastUse: number, now: number, timeZone: string): string {
  const wall = wallTimeAt(lastUse, timeZone);
  const hour = new Date(wall).toISOString().slice(11, 16);
  return `${dayWords(wall, wallTimeAt(now, timeZone))} alle ${hour}, ${elapsedText(lastUse, now)}`;
}

function dayWords(wall: WallTime, wallNow: WallTime): string {
  const daysAgo = (startOfDay(wallNow) - startOfDay(wall)) / DAY_MS;
  if (daysAgo === 0) return 'oggi';
  if (daysAgo === 1) return 'ieri';
  const [, month, day] = dayText(wall).split('-');
  return `il ${day}/${month}`;
}

const UNIT_WORDS = { days: ['giorno', 'giorni'], hours: ['ora', 'ore'], minutes: ['minuto', 'minuti'] };

function elapsedText(lastUse: number, now: number): string {
  const span = elapsedSince(lastUse, now);
  if (!span || span.unit === 'seconds') return 'meno di un minuto fa';
  const [one, many] = UNIT_WORDS[span.unit];
  return `${counted(span.value, one, many)} fa`;
}
