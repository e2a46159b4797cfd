import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createCloud, type Cloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { log } from '../../platform/log';
import { DiskError } from '../db/disk-error';
import { atEachStatement, FailingDisk } from '../db/failing-disk-fixture';
import { openTillDb } from '../db/open-till';
import type { LocalDb } from '../local-db';
import { readAccountPermissions } from '../permissions/account-permissions';
import { readPermissions } from '../permissions/active-permissions';
import { asLocationId, asUserId } from '../permissions/ids';
import { readSelectedLocationId, writeSessionChoice } from '../settings/session-choice';
import {
  readBusinessId,
  readKnownLocations,
  readLocationOpeningHours,
  writeSessionIdentity,
} from '../settings/session-identity';
import { lastKnownLocationId, resolveLocationId } from './current-location';
import { syncLinkedAccounts, type LinkedAccounts } from './linked-accounts';
import { syncNoTillAccess } from './no-till-access';
import { refreshSessionIdentity, selectSessionBusiness } from './session-identity-refresh';

const [marta, luca, sara] = [asUserId('marta'), asUserId('luca'), asUserId('sara')];
const BOCCADASSE = asLocationId('boccadasse');
const fails = () => {
  throw new TypeError('Network request failed');
};

let db: LocalDb;
let disk: FailingDisk;
let cloud: Cloud;
beforeEach(() => {
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'warn').mockReturnValue();
  disk = new FailingDisk();
  db = openTillDb(':memory:', undefined, disk.open);
  cloud = createCloud(osteria());
});

it("reads every linked account's rights, and locks out the active one that lost the location", async () => {
  const accounts = {
    activeUserId: () => luca,
    all: () => [
      { userId: luca, ...executorAs(cloud, 'luca') },
      { userId: marta, ...executorAs(cloud, 'marta', { PosTillAccount: fails }) },
      { userId: sara, ...executorAs(cloud, 'sara') },
    ],
    onProfile: vi.fn(),
    onActiveLocationLost: vi.fn(),
  } satisfies LinkedAccounts;
  await syncLinkedAccounts(db, BOCCADASSE, 'levante', accounts);
  expect(readAccountPermissions(db, BOCCADASSE, luca)).toEqual([]);
  expect(accounts.onActiveLocationLost.mock.calls).toEqual([[luca]]);
  expect(readAccountPermissions(db, BOCCADASSE, marta)).toBeNull();
  expect(readAccountPermissions(db, BOCCADASSE, sara)).toContain('invoice.write');
  expect(accounts.onProfile.mock.calls).toEqual([
    [sara, { displayName: 'Sara Traverso', roleName: 'Amministrazione' }],
  ]);
});

it('takes a full disk for no answer, and closes the till to somebody who has lost the location all the same', async () => {
  const onActiveLocationLost = vi.fn();
  const all = () => [{ userId: luca, ...executorAs(cloud, 'luca') }];
  const accounts = { activeUserId: () => luca, all, onProfile: vi.fn(), onActiveLocationLost };
  expect(await syncNoTillAccess(executorAs(cloud, 'sara'), db, 'levante', BOCCADASSE, sara)).toBe('ok');
  disk.fill();
  await expect(syncLinkedAccounts(db, BOCCADASSE, 'levante', accounts)).rejects.toThrow(DiskError);
  expect(onActiveLocationLost).toHaveBeenCalledOnce();
  const again = syncNoTillAccess(executorAs(cloud, 'sara'), db, 'levante', BOCCADASSE, sara);
  await expect(again).rejects.toThrow(DiskError);
  expect(readPermissions(db, BOCCADASSE)).toContain('invoice.write');
});

describe('working without a till', () => {
  const enter = (twists = {}, options = {}) =>
    syncNoTillAccess(executorAs(cloud, 'sara', twists), db, 'levante', BOCCADASSE, sara, options);

  it('needs the network the first time, and keeps what it learnt afterwards', async () => {
    expect(await enter()).toBe('ok');
    expect(readPermissions(db, BOCCADASSE)).toContain('invoice.write');
    expect(await enter({ PosTillAccount: fails }, { keepOnOffline: true })).toBe('offline');
    expect(readPermissions(db, BOCCADASSE)).toContain('invoice.write');
    expect(await enter({ PosTillAccount: fails })).toBe('offline');
    expect(readPermissions(db, BOCCADASSE)).toEqual([]);
  });

  it('ends where the account has no business to be', async () => {
    const access = syncNoTillAccess(executorAs(cloud, 'luca'), db, 'levante', BOCCADASSE, luca, {
      keepOnOffline: true,
    });
    expect(await access).toBe('refused');
    expect(readAccountPermissions(db, BOCCADASSE, luca)).toEqual([]);
  });

  it('gives nothing to somebody else who took over meanwhile', async () => {
    const linkedAccounts: LinkedAccounts = { activeUserId: () => luca, all: () => [], onProfile: () => {} };
    const executor = { ...executorAs(cloud, 'sara'), linkedAccounts };
    expect(await syncNoTillAccess(executor, db, 'levante', BOCCADASSE, sara)).toBe('ok');
    expect(readPermissions(db, BOCCADASSE)).toEqual([]);
  });
});

describe('the business to work for', () => {
  const refresh = (wanted?: string) => refreshSessionIdentity(executorAs(cloud, 'marta'), db, wanted);
  const workFor = (businessId: string) => {
    writeSessionIdentity(db, { businessId, businesses: [], locations: [] });
    writeSessionChoice(db, { locationId: 'porto', terminalId: 't', menuId: 'm' });
  };

  it.each([
    { stored: 'levante', location: 'porto' },
    { stored: 'sold last year', location: null },
  ])('is the first one when the user no longer has $stored', async ({ stored, location }) => {
    workFor(stored);
    expect(await refresh()).toBe('levante');
    expect(readBusinessId(db)).toBe('levante');
    expect(readSelectedLocationId(db)).toBe(location);
    await vi.waitFor(() => expect(readLocationOpeningHours(db, 'porto')?.days[2]).toHaveLength(2));
  });

  it('stays the one chosen while an earlier question was on its way', async () => {
    workFor('levante');
    const choosesAnother = () => workFor('ponente');
    expect(await refreshSessionIdentity(executorAs(cloud, 'marta', { Locations: choosesAnother }), db)).toBe('ponente');
    expect([readBusinessId(db), readSelectedLocationId(db)]).toEqual(['ponente', 'porto']);
  });

  it('keeps its locations when the cloud suddenly lists none', async () => {
    await refresh();
    const before = readKnownLocations(db);
    const none = executorAs(cloud, 'marta', { Locations: () => ({ locations: [] }) });
    expect(await refreshSessionIdentity(none, db)).toBeNull();
    expect(readKnownLocations(db).map(({ id }) => id)).toEqual(before.map(({ id }) => id));
  });

  it('changes with the till that was chosen in it, or not at all', () =>
    atEachStatement(2, async (failing) => {
      const device = openTillDb(':memory:', undefined, failing.open);
      writeSessionIdentity(device, { businessId: 'ponente', businesses: [], locations: [] });
      writeSessionChoice(device, { locationId: 'savona', terminalId: 't', menuId: 'm' });
      const move = () => selectSessionBusiness(executorAs(cloud, 'marta'), device, 'levante');
      return async () => {
        const hasMoved = await move().catch((error) => {
          expect(error).toBeInstanceOf(DiskError);
          return false;
        });
        failing.clear();
        const now = [readBusinessId(device), readSelectedLocationId(device)];
        expect(now).toEqual(hasMoved ? ['levante', null] : ['ponente', 'savona']);
      };
    }));

  it('cannot be one that the user does not have', async () => {
    workFor('levante');
    const before = db.all('SELECT * FROM local_setting');
    expect(await selectSessionBusiness(executorAs(cloud, 'marta'), db, 'somebody else’s')).toBe(false);
    expect(db.all('SELECT * FROM local_setting')).toEqual(before);
  });
});

it('finds the location to work at in what the device knows, then in the cloud', async () => {
  expect(lastKnownLocationId(db)).toBeNull();
  expect(await resolveLocationId(executorAs(cloud, 'marta'), db)).toBe('porto');
  const order = `INSERT INTO work_order (id, location_id, channel, people, status, local_updated_at, created_at)`;
  db.run(
    `${order} VALUES ('1', 'older', 'dine_in', 1, 'open', '', '1'), ('2', 'newer', 'dine_in', 1, 'open', '', '2')`,
  );
  expect(lastKnownLocationId(db)).toBe('newer');
});
