/*
 * Checks what openSession sets in motion when a device becomes a till or a handheld: the search
 * for kitchen routes, the resending of what a mother till had taken, and the mark of a lost claim.
 * The tests share one staffed till and its database, so each starts from the session that the one
 * before saved. Requests go to a simulated cloud whose next answer can be made to fail.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startStaffedTill } from '../../../accounts/access/linked-staff-fixture';
import { NO_DEVICES } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { saveSession } from '../../../store/session/till-session';
import { addOrder } from '../../../store/orders/order-fixtures';
import { queued } from '../../../sync/outbox/queue/outbox-fixture';
import { readCommand } from '../../../sync/outbox/queue/outbox-queries';
import { markTakenByMother } from '../../../sync/snapshots/taken-by-mother';
import {
  clearReceiptsTakenOver,
  readReceiptsTakenOverAt,
  readTerminalClaimLost,
  writeTerminalClaimLost,
} from '../../../store/settings/session-choice';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { readSetting } from '../../../store/settings/settings';
import { openSession } from './open-session';

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  // Besides keeping the output quiet, the spy on warn is what the first test counts failed
  // attempts with.
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  till = await startStaffedTill();
  till.accounts.setActive((await till.link('marta')).userId);
});
afterAll(() => till.world.stop());

it('asks for the kitchen routes until it has them, while the device is that till', async () => {
  // Fakes just the timeouts, which the pause between two attempts rests on. While they are faked,
  // waitFor moves the clock by its interval at each check, and steps of 5 ms stay well short of
  // the 30 seconds of that pause.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const driven = vi.fn(async () => ({ ok: true }));
  const devices = { ...NO_DEVICES, runHubCommandLocally: driven };
  const session = { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu-ristorante' };
  const failed = () => vi.mocked(log.warn).mock.calls.length;

  till.world.faults.next({ kind: 'cut' }, 'PosTerminalRouting');
  openSession(till.db, session, devices);
  await vi.waitFor(() => expect(failed()).toBe(1), { interval: 5 });
  // The device is another till now, so the loop finds on waking that its session no longer stands,
  // and ends. The 60 seconds cover two pauses: a loop that went on would have stored the routes
  // and driven the jobs by then.
  saveSession(till.db, { ...session, terminalId: 'porto-cassa-2' });
  await vi.advanceTimersByTimeAsync(60_000);
  expect([driven.mock.calls.length, readSetting(till.db, SETTING_KEYS.routingSyncedAt)]).toEqual([0, null]);

  till.world.faults.next({ kind: 'cut' }, 'PosTerminalRouting');
  openSession(till.db, session, devices);
  await vi.waitFor(() => expect(failed()).toBe(2), { interval: 5 });
  expect(driven).not.toHaveBeenCalled();
  // Exactly one pause. The fault was used up by the first request, so the second attempt succeeds
  // and drives the waiting jobs once.
  await vi.advanceTimersByTimeAsync(30_000);
  await vi.waitFor(() => expect(driven).toHaveBeenCalledOnce(), { interval: 5 });
  expect(readSetting(till.db, SETTING_KEYS.routingSyncedAt)).not.toBeNull();
  vi.useRealTimers();
});

it.each([
  ['the till that it worked for', { terminalId: 'porto-cassa-1' }],
  ['a handheld of another one', { terminalId: 'porto-cassa-2', handheld: true }],
] as const)('tells what only its mother till knows before a handheld becomes %s', (_what, next) => {
  const { db } = till;
  const handheld = {
    locationId: 'porto',
    terminalId: 'porto-cassa-1',
    menuId: 'menu-ristorante',
    handheld: true,
  } as const;
  // Saved beforehand so that the first openSession finds the same handheld and changes nothing:
  // the command is still done after it.
  saveSession(db, handheld);
  addOrder(db, 'order', { locationId: 'porto' });
  const id = queued(db, 'order', { kind: 'addOrderItem', variables: { id: 'dish' }, state: 'done' });
  markTakenByMother(db, id);
  clearReceiptsTakenOver(db);
  openSession(db, handheld, NO_DEVICES);
  expect(readCommand(db, id)?.state).toBe('done');
  openSession(db, { locationId: 'porto', menuId: 'menu-ristorante', ...next }, NO_DEVICES);
  // Both rows count as a change, the first through the handheld flag alone and the second through
  // the terminal too. The command is pending again, to be sent once more.
  expect(readCommand(db, id)?.state).toBe('pending');
  // As a till it looks for what another device has left there.
  expect(readReceiptsTakenOverAt(db) !== null).toBe(!('handheld' in next));
  // The next row adds an order with the same id to the same database.
  db.run('DELETE FROM work_order');
  db.run('DELETE FROM outbox_command');
});

it('prints as the till that another device had taken from it, once somebody has chosen it anew', () => {
  const { db } = till;
  const session = { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu-ristorante' };
  openSession(db, session, NO_DEVICES);
  writeTerminalClaimLost(db, true);
  // Opening the same till again isn't a new choice, so the mark of the lost claim survives.
  openSession(db, session, NO_DEVICES);
  expect(readTerminalClaimLost(db)).toBe(true);
  // Passing through a handheld makes the next opening a real change, although the terminal is the
  // same one throughout.
  openSession(db, { ...session, handheld: true }, NO_DEVICES);
  openSession(db, session, NO_DEVICES);
  expect(readTerminalClaimLost(db)).toBe(false);
});
