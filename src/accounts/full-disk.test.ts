import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { DEMO_PASSWORD } from '../../dev/cloud/demo/staff';
import { TillRoot } from '../app/root/till-root';
import { removeOrderRows } from '../register/actions/clear-order/remove-order-rows';
import { log } from '../platform/log';
import { atEachStatement, type FailingDisk } from '../store/db/failing-disk-fixture';
import { openTillDb } from '../store/db/open-till';
import { writeAccountPermissions } from '../store/identity/linked-accounts';
import type { LocalDb } from '../store/local-db';
import { addItem, addOrder } from '../store/orders/order-fixtures';
import { readPermissions } from '../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../store/permissions/ids';
import { saveSession } from '../store/session/till-session';
import { readOperatorName } from '../store/settings/operator';
import { writeSessionIdentity } from '../store/settings/session-identity';
import { SETTING_KEYS } from '../store/settings/setting-keys';
import { readSetting } from '../store/settings/settings';
import { createSyncEngine } from '../sync/engine/sync-engine';
import { startStaffedTill } from './access/linked-staff-fixture';
import { authorize, hostRequests, usePendingRequest, type PendingRequest } from './authorize/authorize';
import { forgetDevice, restartAfterForget } from './exit/forget-device';

const PORTO = asLocationId('porto');
const [marta, luca] = [asUserId('marta'), asUserId('luca')];
const SESSION = { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu-ristorante' };
const noRestart = () => Promise.reject(new Error('no'));

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => void (till = await startStaffedTill()));
afterAll(() => till.world.stop());
beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});

/** The database itself tries each twice. */
const SPANS = [
  ['for a moment', 2],
  ['for a minute', 1_000_000],
] as const;

function openDevice(disk: FailingDisk): { db: LocalDb; root: TillRoot } {
  const db = openTillDb(':memory:', undefined, disk.open);
  writeSessionIdentity(db, { businessId: 'levante', businesses: [], locations: [] });
  saveSession(db, SESSION);
  const engine = createSyncEngine({ execute: () => Promise.reject(new TypeError('fetch failed')) }, db);
  vi.spyOn(engine, 'start').mockReturnValue();
  return { db, root: new TillRoot({ db, engine }, noRestart) };
}

async function linkBoth(): Promise<void> {
  till.accounts.forgetAll();
  await Promise.all([till.link('marta'), till.link('luca')]);
  till.accounts.setProtection(marta, 'pin', '1234');
}

/** Marta may do more than Luca. */
function openStaffed(disk: FailingDisk) {
  const device = openDevice(disk);
  writeAccountPermissions(device.db, marta, PORTO, ['order.write', 'order.removeFired']);
  writeAccountPermissions(device.db, luca, PORTO, ['order.write']);
  return device;
}

/** Tries again as somebody does who reads that it didn't work; the minute is over by then. */
async function untilDone(disk: FailingDisk, work: () => Promise<unknown>): Promise<void> {
  for (let tries = 0; tries < 3; tries += 1) {
    const isDone = await work().then(
      (answer) => answer !== false,
      () => false,
    );
    disk.clear();
    if (isDone) return;
  }
  throw new Error('It never worked');
}

describe.each(SPANS)('a disk that refuses any statement %s', (_span, times) => {
  it('lets somebody sign in, with their own name and rights', () =>
    atEachStatement(times, async (disk) => {
      till.accounts.forgetAll();
      const { db, root } = openDevice(disk);
      return async () => {
        await untilDone(disk, () => root.signIn('luca@levante.test', DEMO_PASSWORD).then(root.signedIn));
        // The lock page says that the till isn't theirs yet, and asks them to tap their name again.
        if (till.accounts.getSnapshot().isEntryLost) {
          till.accounts.setActive(luca);
          void root.operatorChanged(luca);
        }
        await vi.waitFor(() => {
          expect(root.getPhase().name).toBe('session');
          expect([readSetting(db, SETTING_KEYS.operatorUserId), readOperatorName(db)]).toEqual(['luca', 'Luca Canepa']);
        });
        expect(till.accounts.getSnapshot()).toMatchObject({ active: { userId: 'luca' }, locked: false });
        expect(readPermissions(db, 'porto')).toContain('order.write');
        expect(readPermissions(db, 'porto')).not.toContain('order.removeFired');
      };
    }));

  it('lets a colleague take over, with their own name and rights', async () => {
    await linkBoth();
    await atEachStatement(times, async (disk) => {
      const { db, root } = openStaffed(disk);
      till.accounts.setActive(marta);
      root.openTill(SESSION);
      return async () => {
        await untilDone(disk, async () => {
          till.accounts.setActive(luca);
          return !till.accounts.getSnapshot().locked;
        });
        void root.operatorChanged(luca);
        await vi.waitFor(() => expect(readSetting(db, SETTING_KEYS.operatorUserId)).toBe('luca'));
        expect(readPermissions(db, 'porto')).not.toContain('order.removeFired');
        expect(root.getPhase()).toMatchObject({ name: 'till', round: 1 });
      };
    });
  });

  it('lets a colleague approve with their PIN what is done once', async () => {
    await linkBoth();
    await atEachStatement(times, async (disk) => {
      const { db } = openStaffed(disk);
      till.accounts.setActive(luca);
      hostRequests(db, PORTO);
      addOrder(db, 'order', { locationId: 'porto' });
      addItem(db, 'order', 'dish', { status: 'fired' });
      const remove = async () => {
        const removal = removeOrderRows(db, { orderId: 'order', itemIds: ['dish'] }, async (request) => {
          const signer = request && (await authorize(request));
          return signer && { signer };
        });
        await Promise.resolve();
        if (till.accounts.verifyPin(marta, '1234') === 'ok') asked()?.settle(marta);
        return (await removal).kind === 'done';
      };
      return async () => {
        await untilDone(disk, remove);
        expect(db.all(`SELECT kind, signer_user_id FROM outbox_command`)).toEqual([
          { kind: 'removeOrderItem', signer_user_id: 'marta' },
        ]);
      };
    });
  });

  it('leaves all of the house on a device or nothing, until somebody has wiped it', () =>
    atEachStatement(times, async (disk) => {
      const { db } = openDevice(disk);
      addOrder(db, 'order', { locationId: 'porto' });
      const count = () => db.all('SELECT 1 FROM work_order UNION ALL SELECT 1 FROM local_setting').length;
      const before = count();
      const forgetAccounts = vi.fn();
      const device = { db, engine: { start() {}, stop() {} }, engineRunning: true, cardBusy: () => false };
      return async () => {
        await untilDone(disk, async () => {
          const isForgotten = await forgetDevice({ ...device, forgetAccounts, resetToken: async () => {} }).then(
            () => true,
            () => false,
          );
          disk.clear();
          expect([count(), forgetAccounts.mock.calls.length]).toEqual(isForgotten ? [0, 1] : [before, 0]);
          return isForgotten;
        });
      };
    }));

  it('starts the app on an empty device, whatever was still written while it was wiped', () =>
    atEachStatement(times, async (disk) => {
      const { db } = openDevice(disk);
      addOrder(db, 'late', { locationId: 'porto' });
      return async () => {
        setTimeout(() => disk.clear(), 20);
        await new Promise((goOn) => void restartAfterForget(db, noRestart, goOn));
        disk.clear();
        expect(db.all('SELECT 1 FROM local_setting UNION ALL SELECT 1 FROM work_order')).toHaveLength(1);
      };
    }));
});

/** What the dialog would show. */
function asked(): PendingRequest | null {
  let pending: PendingRequest | null = null;
  renderToStaticMarkup(createElement(() => ((pending = usePendingRequest()), null)));
  return pending;
}
