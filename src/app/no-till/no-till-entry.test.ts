import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { loadAccess } from '../../accounts/access/business-access';
import { startStaffedTill } from '../../accounts/access/linked-staff-fixture';
import { TILL_CATALOG_DEPS } from '../../accounts/access/till-catalog-deps';
import { setActiveAccount } from '../../accounts/session/linked-accounts/till-accounts';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import { prepareNoTill } from '../../store/identity/no-till-access';
import { readPermissions } from '../../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { createSyncEngine } from '../../sync/engine/sync-engine';
import { NoTillEntry } from './no-till-entry';

const PORTO = { id: 'porto', name: 'Porto Antico' };

let device: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  device = await startStaffedTill();
});
afterAll(() => device.world.stop());
afterEach(() => {
  vi.useRealTimers();
  device.world.faults.stop();
});

/** Somebody whom the device knows already goes to work without a till. */
async function entryOf(name: string, initialLocationId: string | null): Promise<NoTillEntry> {
  const { db, link } = device;
  await link(name);
  setActiveAccount(name);
  await prepareNoTill(TILL_CATALOG_DEPS, db, 'levante', asLocationId('porto'), asUserId(name));
  const access = (await loadAccess(graphqlExecutor, 'levante'))!;
  const engine = createSyncEngine(graphqlExecutor, db);
  return new NoTillEntry({
    stack: { db, engine },
    access,
    initialLocationId,
    fromMemory: false,
    onTillUsable: vi.fn(),
  });
}

describe('without the network', () => {
  it.each(['Locations', 'PosTillAccount'])(
    'a manager still gets from her till to her works, and back, when %s finds nobody',
    async (operation) => {
      const entry = await entryOf('marta', 'porto');
      for (let call = 0; call < 2; call++) device.world.faults.next({ kind: 'cut' }, operation);
      await entry.start();
      expect(entry.shown.get()).toMatchObject({ step: 'inside', location: PORTO });
      expect(readPermissions(device.db, 'porto')).toContain('payment.write');
    },
  );
});

it('takes nobody’s rights away because the disk is full, and lets them try again', async () => {
  const entry = await entryOf('sara', 'porto');
  vi.spyOn(log, 'error').mockReturnValue();
  // What is stored as the cloud says it needs no room.
  device.db.exec('DELETE FROM till_account_permission');
  const full = vi.spyOn(device.db, 'run').mockImplementation(() => {
    throw new DiskError('database or disk is full');
  });
  await entry.start();
  expect(entry.shown.get().step).toBe('notStored');
  full.mockRestore();
  expect(readPermissions(device.db, 'porto')).toContain('customer.read');
  await entry.start();
  expect(entry.shown.get()).toMatchObject({ step: 'inside', location: PORTO });
});

it('leads somebody who finds nothing to do at one location back to the others', async () => {
  const entry = await entryOf('sara', 'porto');
  await entry.start();
  expect(entry.shown.get()).toMatchObject({ step: 'inside', location: PORTO });
  entry.choose();
  expect(entry.shown.get()).toMatchObject({ step: 'choice', location: null });
  expect(entry.shown.get().locations.length).toBeGreaterThan(1);
});

it('waits once for a cloud that says nothing', async () => {
  const entry = await entryOf('sara', null);
  device.world.faults.atRandom({ rate: 1, seed: 1, faults: [{ kind: 'stalled' }] });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const entered = entry.enter(PORTO);
  await vi.advanceTimersByTimeAsync(12_000);
  expect(entry.shown.get().step).toBe('profileUnread');
  await entered;
});
