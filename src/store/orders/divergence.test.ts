import { expect, it } from 'vitest';
import { clearDivergence, recordDivergence } from './divergence';
import { newTillDb } from './order-fixtures';

it('keeps one row for an order, the one that the office already knows', () => {
  const db = newTillDb();
  const rows = () => db.all('SELECT * FROM divergence ORDER BY order_id');
  recordDivergence(db, 'order', 1000, 900);
  recordDivergence(db, 'other', 5, 6);
  const [first, other] = rows();
  db.run(`INSERT INTO divergence VALUES ('newer', 'order', 1, 2, '9999')`);

  recordDivergence(db, 'order', 1100, 900);
  expect(rows()).toEqual([{ ...first, local_total_cents: 1100, observed_at: expect.any(String) }, other]);
  clearDivergence(db, 'order');
  expect(rows()).toEqual([other]);
});
