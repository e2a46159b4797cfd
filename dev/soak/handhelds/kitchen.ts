import type { LocalDb } from '../../../src/store/local-db';

interface Dish {
  id: string;
  name: string;
}

/** How often the cooks read each dish on a sheet of new ones, whichever till has it. */
function readSheets(devices: readonly LocalDb[]): Map<string, number> {
  const read = new Map<string, number>();
  for (const db of devices) {
    const dishes = db.all<{ name: string }>(
      `SELECT json_extract(item.value, '$.name') AS name
        FROM print_ledger, json_each(print_ledger.payload, '$.items') AS item
        WHERE print_ledger.kind = 'order_ticket' AND COALESCE(json_extract(payload, '$.kind'), 'ticket') = 'ticket'`,
    );
    for (const { name } of dishes) read.set(name, (read.get(name) ?? 0) + 1);
  }
  return read;
}

interface Send {
  id: string;
  /** Nobody was told anything about it. */
  isSmooth: number;
  wantsSheet: number;
}

const sendsOf = (db: LocalDb, itemId: string) =>
  db.all<Send>(
    `SELECT id, state = 'done' AND last_error IS NULL AS isSmooth,
        COALESCE(json_extract(variables, '$.printMode'), 'print') = 'print' AS wantsSheet
      FROM outbox_command
      WHERE kind = 'submitOrder' AND EXISTS (SELECT 1 FROM json_each(variables, '$.itemIds') WHERE value = ?)`,
    [itemId],
  );

/**
 * The dishes that came out in the kitchen more often than they were sent, or not at all though nobody was told. Two people
 * who send one without the internet get a sheet each.
 */
export function wrongDishes(devices: readonly LocalDb[], ordered: readonly Dish[]): string[] {
  const sheets = readSheets(devices);
  return ordered.flatMap(({ id, name }) => {
    const times = sheets.get(name) ?? 0;
    const sends = devices.flatMap((db) => sendsOf(db, id));
    const sent = new Set(sends.map((send) => send.id)).size;
    if (times > sent) return [`${name} (${id}) came out ${times} times, and was sent ${sent} times`];
    const isMissing = times === 0 && sent > 0 && sends.every(({ isSmooth, wantsSheet }) => isSmooth && wantsSheet);
    return isMissing ? [`${name} (${id}) was sent, and never came out`] : [];
  });
}
