import type { World } from '../../dev/world';
import { toAscii } from '../../src/printers/escpos/to-ascii';
import { onCard, type Party } from './parties';

/** How many of each dish, by who makes them: "cucina: Trofie al pesto". */
type Dishes = Record<string, number>;

function count(dishes: Iterable<readonly [department: string, dish: string, count: number]>): Dishes {
  const counted: Dishes = {};
  for (const [department, dish, number] of dishes) {
    const name = `${department}: ${toAscii(dish)}`;
    counted[name] = (counted[name] ?? 0) + number;
  }
  return counted;
}

export const dishesOf = (parties: readonly Party[]): Dishes =>
  count(
    parties
      .flatMap(({ rounds }) => rounds.flat())
      .map(({ dish, count: number }) => [onCard(dish).department, dish, number] as const),
  );

/** What the kitchens have read. */
export const dishesOnPaper = ({ devices }: World): Dishes =>
  count(
    Array.from(devices.ticketPrinters, ([id, { sheets }]) =>
      sheets
        .flatMap((sheet) => sheet.split('\n'))
        // A dish is written in letters of double width.
        .map((line) => /^(\d+) {2}(\S.*)$/.exec(line.replace(/(.) /g, '$1').trimEnd()))
        .filter((line) => line !== null)
        .map(([, number, dish]) => [id.replace('porto-stampante-', ''), dish!, Number(number)] as const),
    ).flat(),
  );
