import { beforeEach, expect, it } from 'vitest';
import { downloadContacts, downloadCustomers } from '../customers/customer-fixtures';
import type { LocalDb } from '../local-db';
import { addOrder, newTillDb } from '../orders/order-fixtures';
import { readCallHistory, recordCall } from './call-history';
import { openOrdersForCaller, recognizeCaller } from './callers';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
});

it('shows the newest 200 calls first', () => {
  const at = (minute: number) => new Date(Date.UTC(2026, 2, 1, 18, minute)).toISOString();
  const call = { phoneNumber: '347', customerId: null, outcome: 'answered' } as const;
  for (let minute = 0; minute < 201; minute++) recordCall(db, { ...call, at: at(minute) });
  const twin = recordCall(db, { ...call, at: at(200), customerId: 'rossi' });
  db.run(`UPDATE local_call SET outcome = 'refused' WHERE id = ?`, [twin]);

  const history = readCallHistory(db);
  expect(history).toHaveLength(200);
  expect(history.at(-1)?.at).toBe(at(2));
  const [first, second] = history as [(typeof history)[0], (typeof history)[0]];
  expect([first.at, second.at, first.id > second.id]).toEqual([at(200), at(200), true]);
  expect([first, second].find(({ id }) => id === twin)).toEqual({
    id: twin,
    at: at(200),
    phoneNumber: '347',
    customerId: 'rossi',
    outcome: 'missed',
  });
});

it('finds what a caller has ordered, by who they are and by their number', () => {
  downloadCustomers(db, { id: 'rossi', firstName: 'Anna', lastName: 'Rossi' });
  downloadContacts(db, { id: 'mobile', phone: '347 123 4501' });
  const caller = { ...recognizeCaller(db, 'trattoria', '+39 3471234501'), phoneNumber: '+39 3471234501' };
  expect(caller).toMatchObject({ customerId: 'rossi', displayName: 'Anna Rossi' });
  expect(recognizeCaller(db, 'trattoria', '')).toEqual({ customerId: null, displayName: null });

  addOrder(db, 'pickup', { channel: 'takeaway', customerPhone: '3471234501' });
  addOrder(db, 'delivery', { channel: 'delivery', customerId: 'rossi' });
  addOrder(db, 'table', { customerPhone: '3471234501' });
  addOrder(db, 'other', { channel: 'takeaway', customerPhone: '0105550101' });
  const idsFor = (who: Parameters<typeof openOrdersForCaller>[2]) =>
    openOrdersForCaller(db, 'trattoria', who).map(({ id }) => id);
  expect(idsFor(caller)).toEqual(['delivery', 'pickup']);
  expect(idsFor({ customerId: null, phoneNumber: '' })).toEqual([]);
});
