import { outcomeTroubles } from '../../../src/issues/sync/outcome-troubles';
import type { LocalDb } from '../../../src/store/local-db';
import type { KitchenPaper } from '../books/kitchen-paper';

interface Dish {
  id: string;
  name: string;
  /** Somebody took it off, or gave up its order. */
  isOff: boolean;
}

interface Send {
  id: string;
  /** Nobody was told anything about it. */
  isSmooth: number;
  wantsSheet: number;
}

const sendsOf = (db: LocalDb, itemIds: readonly string[]) =>
  db.all<Send>(
    `SELECT id, state = 'done' AND rule IS NULL AS isSmooth,
        COALESCE(json_extract(variables, '$.printMode'), 'print') = 'print' AS wantsSheet
      FROM outbox_command
      WHERE kind = 'submitOrder' AND EXISTS (
        SELECT 1 FROM json_each(variables, '$.itemIds') WHERE value IN (SELECT value FROM json_each(?)))`,
    [JSON.stringify(itemIds)],
  );

/** The cloud has the dish off the menu, where no department cooks it, and whoever sent it reads that. */
const tellsOfNoSheet = (db: LocalDb, dish: string): boolean =>
  outcomeTroubles(db).some(({ what, why }) => what?.includes(dish) && why?.includes('non è uscito nessun foglio'));

/**
 * The dishes that came out in the kitchen more often than they were sent, or not at all though nobody was told. Two people
 * who send one without the internet get a sheet each.
 */
export function wrongDishes(
  devices: readonly LocalDb[],
  lines: readonly Dish[],
  kitchen: Pick<KitchenPaper, 'timesOrdered'>,
): string[] {
  // A line that was split is two of one name.
  const idsOf = Map.groupBy(lines, ({ name }) => name);
  return Array.from(idsOf, ([name, ofThisName]) => {
    // Its sheet, its end and the cloud's word for both may have come in any order.
    if (ofThisName.every(({ isOff }) => isOff)) return [];
    const ids = ofThisName.map(({ id }) => id);
    const times = kitchen.timesOrdered(name);
    const sends = devices.flatMap((db) => sendsOf(db, ids));
    const sent = new Set(sends.map((send) => send.id)).size;
    if (times > sent) return [`${name} (${ids.join()}) came out ${times} times, and was sent ${sent} times`];
    const isMissing = times === 0 && sent > 0 && sends.every(({ isSmooth, wantsSheet }) => isSmooth && wantsSheet);
    return isMissing && !devices.some((db) => tellsOfNoSheet(db, name))
      ? [`${name} (${ids.join()}) was sent, and never came out`]
      : [];
  }).flat();
}
