import type { LocalDb } from '../../store/local-db';
import { CUSTOMER_ID_PATH } from './customer-renames';

const TABLES_NAMING_A_CUSTOMER = ['local_contact', 'local_address', 'work_order', 'local_payment', 'local_call'];

/**
 * Gives a customer made on this till the id that the cloud knows them by, wherever they are named, settled commands
 * included. Runs in the transaction that settles the answer; `rememberCustomerRename` follows once it has committed.
 */
export function adoptServerCustomerId(db: LocalDb, from: string, to: string): 'merged' | 'renamed' {
  const isKnown = db.all('SELECT 1 FROM local_customer WHERE id = ?', [to]).length > 0;
  if (isKnown) db.run('DELETE FROM local_customer WHERE id = ?', [from]);
  else db.run('UPDATE local_customer SET id = ? WHERE id = ?', [to, from]);

  for (const table of TABLES_NAMING_A_CUSTOMER) {
    db.run(`UPDATE ${table} SET customer_id = ? WHERE customer_id = ?`, [to, from]);
  }
  adoptInOutbox(db, from, to);
  return isKnown ? 'merged' : 'renamed';
}

function adoptInOutbox(db: LocalDb, from: string, to: string): void {
  // The till made the id together with the first command of its lane, so no command before that one names it.
  const [lane] = db.all<{ start: number | null }>('SELECT MIN(seq) AS start FROM outbox_command WHERE order_id = ?', [
    from,
  ]);
  const start = lane!.start ?? 0;

  db.run('UPDATE outbox_command SET order_id = ? WHERE order_id = ?', [to, from]);
  db.run('UPDATE outbox_command SET waits_for_lane = ? WHERE waits_for_lane = ? AND seq >= ?', [to, from, start]);
  for (const path of ['$.id', '$.customerId']) {
    const kinds = Object.keys(CUSTOMER_ID_PATH).filter((kind) => CUSTOMER_ID_PATH[kind] === path);
    db.run(
      `UPDATE outbox_command SET variables = json_set(variables, '${path}', ?)
        WHERE seq >= ? AND kind IN (SELECT value FROM json_each(?))
          AND CASE WHEN json_valid(variables) THEN json_extract(variables, '${path}') = ? END`,
      [to, start, JSON.stringify(kinds), from],
    );
  }
}
