import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { linkedTill } from '../../../dev/cloud/mqtt/linked-till';
import { startWorld, type World } from '../../../dev/world';
import { PosClaimTerminalDocument } from '../../api/operations/orders/claims';
import { log } from '../../platform/log';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { readTerminalClaimLost, readTerminalTakenOver } from '../../store/settings/session-choice';
import { followTill } from './follow-till';

let world: World;
beforeAll(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  world = await startWorld();
});
afterAll(() => world.stop());

/** A device at work as a till. */
function work(deviceId: string, terminalId: string, disk = new FailingDisk()) {
  const db = openTillDb(':memory:', undefined, disk.open);
  const link = linkedTill(world, 'marta', deviceId);
  const claim = () => {
    const input = { locationId: 'porto', terminalId, deviceId, deviceLabel: `Tablet ${deviceId}`, takeOver: true };
    return link.executor.execute(PosClaimTerminalDocument, { input });
  };
  let stop = () => {};
  return {
    ...link,
    db,
    claim,
    state: () => link.manager.state.get(),
    async begin() {
      await claim();
      stop = followTill({ db, executor: link.executor, manager: link.manager }, { locationId: 'porto', terminalId });
      await expect.poll(() => link.manager.state.get().connectionState).toBe('connected');
    },
    stop: () => stop(),
  };
}

let hub: ReturnType<typeof work>;
let till: ReturnType<typeof work>;
let disk: FailingDisk;
beforeEach(async () => {
  disk = new FailingDisk();
  hub = work('a', 'porto-cassa-1');
  till = work('b', 'porto-cassa-2', disk);
  await hub.begin();
  await till.begin();
});
afterEach(() => {
  hub.stop();
  till.stop();
});

it('hears the hub come and go', async () => {
  const heard = () => till.election.presence.get()?.presence;
  expect([hub.state().role, till.state().role]).toEqual(['hub', 'terminal']);
  await expect.poll(heard).toMatchObject({ connected: true, clientId: 't-porto-cassa-1', deviceToken: 'a' });
  hub.stop();
  await expect.poll(heard).toMatchObject({ connected: false, clientId: null });
  expect(till.state().connectionState).toBe('connected');
});

it('rests while another device has the till, and prints nothing until it is taken back', async () => {
  const thief = work('c', 'porto-cassa-2');
  // The disk is full just then.
  disk.failNext(6, /local_setting/);
  await thief.begin();
  await expect.poll(() => till.state().claimLost).toMatchObject({ deviceLabel: 'Tablet c', fiscalHub: false });
  await expect.poll(() => readTerminalClaimLost(till.db)).toBe(true);
  till.manager.reconnectNow('hub-transferred');
  expect(till.state().connectionState).toBe('disconnected');

  await till.claim();
  till.manager.resumeAfterClaim();
  await expect.poll(() => till.state()).toMatchObject({ connectionState: 'connected', claimLost: null });
  expect([readTerminalClaimLost(till.db), readTerminalTakenOver(till.db)]).toEqual([false, true]);
  await expect.poll(() => thief.state().claimLost).toMatchObject({ deviceLabel: 'Tablet b' });
  thief.stop();
  await expect.poll(() => thief.state().claimLost).toBeNull();
});
