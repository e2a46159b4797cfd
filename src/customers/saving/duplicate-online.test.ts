import { expect, it, vi } from 'vitest';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { downloadCustomers } from '../../store/customers/customer-fixtures';
import { readCustomer } from '../../store/customers/customers';
import { DiskError } from '../../store/db/disk-error';
import { atEachStatement } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { newTillDb } from '../../store/orders/order-fixtures';
import { duplicateCustomerOnline } from './duplicate-online';

const ROSSI = { id: 'rossi', kind: 'fiscal', companyName: 'Rossi Srl', vatNumber: 'IT01784500991', archivedAt: null };
const OTHER = { ...ROSSI, id: 'other', vatNumber: 'IT03456780992' };

const answering = (customers: object[], delayMs = 0) => {
  const execute = vi.fn<(...call: unknown[]) => Promise<unknown>>(async () => {
    await new Promise((resolve) => setTimeout(resolve, delayMs));
    return { customers };
  });
  return { execute } as unknown as GraphqlExecutor & { execute: typeof execute };
};

it('asks the cloud about whole numbers only, and believes no answer about others', async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const db = newTillDb();
  const executor = answering([OTHER, ROSSI]);
  const find = (vatNumber: string) =>
    duplicateCustomerOnline(executor, db, 'trattoria', { vatNumber, fiscalCode: null });
  expect(await find('IT')).toBeNull();
  expect(executor.execute).not.toHaveBeenCalled();
  expect(await find('01784500991')).toMatchObject({ customer: { id: 'rossi' }, archived: false });
  expect(readCustomer(db, 'trattoria', 'other')).toBeNull();
});

it('does without an answer that comes too late', async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const db = newTillDb();
  const ids = { vatNumber: 'IT01784500991', fiscalCode: null };
  expect(await duplicateCustomerOnline(answering([ROSSI], 30), db, 'trattoria', ids, 5)).toBeNull();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(readCustomer(db, 'trattoria', 'rossi')).toBeNull();
});

it('knows that a customer was archived after the last list', async () => {
  const db = newTillDb();
  downloadCustomers(db, { id: 'rossi', vatNumber: ROSSI.vatNumber });
  const archived = answering([{ ...ROSSI, archivedAt: '2026-01-01T00:00:00.000Z' }]);
  const ids = { vatNumber: 'IT01784500991', fiscalCode: null };
  expect(await duplicateCustomerOnline(archived, db, 'trattoria', ids)).toMatchObject({ archived: true });
});

it('goes on with the customer whom the office has kept of two', async () => {
  const db = newTillDb();
  downloadCustomers(
    db,
    { id: 'old', companyName: 'Rossi', vatNumber: ROSSI.vatNumber },
    { id: 'rossi', companyName: 'Rossi Srl', vatNumber: ROSSI.vatNumber },
  );
  const cloud = answering([{ ...ROSSI, id: 'old', archivedAt: '2026-01-01T00:00:00.000Z' }, ROSSI]);
  const ids = { vatNumber: ROSSI.vatNumber, fiscalCode: null };
  expect(await duplicateCustomerOnline(cloud, db, 'trattoria', ids)).toMatchObject({
    customer: { id: 'rossi' },
    archived: false,
  });
});

it('takes no disk that fails for a customer whom nobody knows', async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const ids = { vatNumber: ROSSI.vatNumber, fiscalCode: null };
  await atEachStatement(3, async (disk) => {
    const db = openTillDb(':memory:', undefined, disk.open);
    return async () => {
      const match = duplicateCustomerOnline(answering([ROSSI]), db, 'trattoria', ids);
      await match.then(
        (found) => expect(found?.customer.id).toBe('rossi'),
        (error) => expect(error).toBeInstanceOf(DiskError),
      );
    };
  });
});
