import type { Dice } from '../clockwork/dice';

/** One day of the house. */
export interface OpenDay {
  /** Counted from the first. */
  day: number;
  /** The printer broke down since the evening before, and another one stands in its place. */
  hasNewPrinter: boolean;
  /** Everything is switched off before the day is closed. "closed": somebody closes it first. */
  endsEarly: 'closed' | 'open' | null;
}

const HOLIDAYS = 14;

/** When the house is open: a day of rest each week, two weeks of holidays, and a printer that breaks down once. */
export function openDays(dice: Dice, evenings: number): OpenDay[] {
  const holidayAfter = dice.between(1, evenings - 1);
  const breaksAfter = dice.between(1, evenings - 1);
  const restDay = dice.between(1, 6);
  const days: OpenDay[] = [];
  for (let day = 0; days.length < evenings; day++) {
    if (day % 7 === restDay) continue;
    if (days.length === holidayAfter && day - days.at(-1)!.day < HOLIDAYS) continue;
    const endsEarly = dice.falls(0.3) ? dice.oneOf(['closed', 'open'] as const) : null;
    days.push({ day, hasNewPrinter: days.length === breaksAfter, endsEarly });
  }
  // The last evening is compared like the others, and nobody replaces a printer whose day is open.
  days.at(-1)!.endsEarly = null;
  days[breaksAfter - 1]!.endsEarly = null;
  return days;
}
