import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { DEMO_PASSWORD } from '../../../dev/cloud/demo/staff';
import { handOverPermissions, refreshActivePermissions } from '../../accounts/access/active-permissions';
import { loadAccess, type BusinessAccess } from '../../accounts/access/business-access';
import { startStaffedTill } from '../../accounts/access/linked-staff-fixture';
import {
  forgetAllAccounts,
  removeAccount,
  sessionFor,
  setActiveAccount,
} from '../../accounts/session/linked-accounts/till-accounts';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { PermissionKey } from '../../domain/permission-keys';
import { foreground } from '../../platform/foreground';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import { atEachStatement } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { writeAccountPermissions } from '../../store/identity/linked-accounts';
import { readPermissions } from '../../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { saveSession } from '../../store/session/till-session';
import { clearSessionChoice } from '../../store/settings/session-choice';
import { createSyncEngine } from '../../sync/engine/sync-engine';
import { queued } from '../../sync/outbox/queue/outbox-fixture';
import { pendingCount } from '../../sync/outbox/queue/outbox-queries';
import { TillRoot } from './till-root';

const SESSION = { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu-ristorante' };

let device: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  device = await startStaffedTill();
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'warn').mockReturnValue();
});
afterAll(() => device.world.stop());

let engine: ReturnType<typeof createSyncEngine>;
beforeEach(() => {
  forgetAllAccounts();
  device.db.exec('DELETE FROM till_account_permission; DELETE FROM outbox_command');
  saveSession(device.db, SESSION);
  engine = createSyncEngine({ execute: () => Promise.reject(new TypeError('fetch failed')) }, device.db);
  vi.spyOn(engine, 'start').mockReturnValue();
  vi.spyOn(engine, 'stop').mockReturnValue();
  vi.spyOn(engine, 'kick').mockReturnValue();
});

/** The last to come is at work. */
async function staff(...names: string[]): Promise<void> {
  for (const name of names) {
    await device.link(name);
    setActiveAccount(name);
    await refreshActivePermissions(device.db, asLocationId('porto'));
  }
}

const start = () => new TillRoot({ db: device.db, engine }, () => Promise.reject(new Error('no')));

function loseSession(name: string): void {
  sessionFor(name)!.signOut();
  setActiveAccount(name);
}

describe('without a word of the cloud a device that was a till starts', () => {
  it('as that till', async () => {
    await staff('marta');
    expect(start().getPhase()).toMatchObject({ name: 'session', opensByItself: true });
    expect(engine.start).toHaveBeenCalledOnce();
  });

  it('without it for somebody who may not use one', async () => {
    await staff('marta', 'sara');
    expect(start().getPhase()).toMatchObject({ name: 'noTill', access: { businessId: 'levante' } });
  });

  it('locked when whoever was at work has to sign in again, and colleagues need not', async () => {
    await staff('marta', 'luca');
    loseSession('luca');
    expect(start().getPhase().name).toBe('session');
    expect(device.accounts.getSnapshot().locked).toBe(true);
  });

  it('at the login screen when nobody is left with a session', async () => {
    await staff('marta');
    loseSession('marta');
    expect(start().getPhase()).toEqual({ name: 'login', email: '' });
    expect(engine.start).not.toHaveBeenCalled();
  });
});

describe('the login screen of a till', () => {
  const signIn = async (name: string) => {
    await staff('marta');
    loseSession('marta');
    const root = start();
    await root.signIn(`${name}@levante.test`, DEMO_PASSWORD);
    root.signedIn();
    return device.accounts.getSnapshot();
  };

  it('admits nobody whom the till itself would not', async () => {
    await expect(signIn('sara')).rejects.toThrow('tillAccount.add');
    expect(await signIn('luca')).toMatchObject({ active: { userId: 'luca' }, locked: false });
  });

  it('puts nobody of another location to work', async () => {
    saveSession(device.db, { ...SESSION, locationId: 'boccadasse' });
    expect(await signIn('luca')).toMatchObject({ active: { userId: 'marta' }, locked: true });
  });
});

it('goes on from the start once the disk answers', async () => {
  await staff('marta');
  const root = start();
  vi.spyOn(log, 'error').mockReturnValue();
  // Nothing of what was read before counts after a change.
  saveSession(device.db, { ...SESSION, menuId: 'menu-bar' });
  vi.spyOn(device.db, 'all').mockImplementationOnce(() => {
    throw new DiskError('database is locked');
  });
  await root.askAccess();
  expect(root.getPhase().name).toBe('session');
  expect(log.error).toHaveBeenCalledOnce();
});

it('forgets what it asked for somebody who has left before the answer', async () => {
  await staff('marta');
  clearSessionChoice(device.db);
  const root = start();
  const asked = root.askAccess();
  root.nobodyLeft();
  await asked;
  expect(root.getPhase().name).toBe('login');
});

it('follows what somebody without a till may do where they are, though they may use one elsewhere', async () => {
  let comeBack = (_active: boolean) => {};
  vi.spyOn(foreground, 'onChange').mockImplementationOnce((listener) => {
    comeBack = listener;
    return () => {};
  });
  const { grants } = device.world.cloud.state;
  const allow = (...permissions: PermissionKey[]) =>
    grants.put({ ...grants.get('luca-porto')!, id: 'luca-boccadasse', locationId: 'boccadasse', permissions });
  allow('customer.read');
  await staff('luca');
  const root = start();
  root.workWithoutTill('boccadasse', (await loadAccess(graphqlExecutor, 'levante', 'boccadasse'))!);
  allow('customer.read', 'till.customers');
  comeBack(true);
  const renewed = { access: { permissions: ['customer.read', 'till.customers'] } };
  await vi.waitFor(() => expect(root.getPhase()).toMatchObject({ name: 'noTill', access: renewed }));

  // Nobody is led away from their customers because they may use a till from now on.
  const withTill = [...grants.get('luca-porto')!.permissions, 'customer.read', 'till.customers'] as PermissionKey[];
  allow(...withTill);
  comeBack(true);
  await vi.waitFor(() =>
    expect((root.getPhase() as { access: BusinessAccess }).access.access.permissions.length).toBeGreaterThan(2),
  );
  expect(root.getPhase()).toMatchObject({ name: 'noTill', locationId: 'boccadasse' });
});

describe('a till that changes hands', () => {
  it('starts again from its first page, with what waited for somebody who may send it', async () => {
    await staff('luca', 'marta');
    const root = start();
    root.openTill(SESSION);
    queued(device.db, 'order', { state: 'parked' });
    await root.operatorChanged(device.accounts.getSnapshot().active!.userId);
    expect(root.getPhase()).toEqual({ name: 'till', session: SESSION, round: 1 });
    expect(pendingCount(device.db)).toBe(1);
    expect(engine.kick).toHaveBeenCalledOnce();
  });

  it('leaves them where they are when the cloud says that they may do something else now', async () => {
    await staff('luca');
    const root = start();
    root.openTill(SESSION);
    const { grants } = device.world.cloud.state;
    const grant = grants.get('luca-porto')!;
    grants.put({ ...grant, permissions: grant.permissions.slice(1) });
    const before = readPermissions(device.db, 'porto').length;
    await root.operatorChanged(asUserId('luca'));
    grants.put(grant);
    expect(readPermissions(device.db, 'porto')).toHaveLength(before - 1);
    expect(root.getPhase()).toMatchObject({ name: 'till', round: 1 });
  });

  it('goes at once where the new hands may, while no till is open', async () => {
    await staff('marta', 'sara');
    const root = start();
    queued(device.db, 'order', { state: 'parked' });
    const phases = ['marta', 'sara'].map((name) => {
      setActiveAccount(name);
      void root.operatorChanged(asUserId(name));
      return root.getPhase().name;
    });
    expect(phases).toEqual(['session', 'noTill']);
    expect(engine.kick).toHaveBeenCalledOnce();
  });

  it.each([
    ['is handed over', () => setActiveAccount('luca')],
    ['is left', () => removeAccount('marta')],
  ])('never works with the rights of the one before, whatever the disk refuses when it %s', async (_how, change) => {
    vi.spyOn(log, 'error').mockReturnValue();
    await staff('luca', 'marta');
    const rights = { marta: ['order.discount', 'order.write'], luca: ['order.write'] } as const;
    await atEachStatement(2, async (disk) => {
      const db = openTillDb(':memory:', undefined, disk.open);
      saveSession(db, SESSION);
      for (const [name, keys] of Object.entries(rights)) {
        writeAccountPermissions(db, asUserId(name), asLocationId('porto'), keys);
      }
      await staff('marta');
      new TillRoot({ db, engine }, () => Promise.reject(new Error('no'))).openTill(SESSION);
      expect(readPermissions(db, 'porto')).toEqual(rights.marta);
      return () => {
        change();
        for (let tries = 0; tries < 2 && device.accounts.getSnapshot().locked; tries += 1) setActiveAccount('luca');
        disk.clear();
        expect(device.accounts.getSnapshot()).toMatchObject({ active: { userId: 'luca' }, locked: false });
        expect(readPermissions(db, 'porto')).toEqual(rights.luca);
      };
    });
  });

  it('has the rights of whoever is at work after it died while somebody else took over', async () => {
    await staff('luca', 'marta');
    start();
    const martas = readPermissions(device.db, 'porto');
    handOverPermissions(device.db, asUserId('luca'), asUserId('marta'));
    expect(readPermissions(device.db, 'porto')).not.toEqual(martas);
    start();
    expect(readPermissions(device.db, 'porto')).toEqual(martas);
  });
});
