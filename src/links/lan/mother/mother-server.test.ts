import { expect, it } from 'vitest';
import { DiskError } from '../../../store/db/disk-error';
import { newTillDb } from '../../../store/orders/order-fixtures';
import type { TillSession } from '../../../store/session/till-session';
import { startMotherServer, type MotherServerDeps } from './mother-server';

const SESSION: TillSession = { locationId: 'porto', terminalId: 'cassa', menuId: 'menu' };

const till = (): MotherServerDeps => ({
  db: newTillDb(),
  session: () => SESSION,
  onSessionChange: () => () => {},
  keys: () => [],
  listen: () => ({ close: async () => {} }),
  discovery: {
    publishMother: async () => {},
    unpublishMother: async () => {},
    resolveMother: async () => null,
    localIpv4: async () => '10.0.0.1',
  },
  onOrdersTouched: () => () => {},
  kickSync() {},
  fetchLanKeys: () => new Promise(() => {}),
  reportAddress: async () => {},
  standstill: () => null,
});

it('starts on a disk that is busy', async () => {
  const keys = () => {
    throw new DiskError('database is locked');
  };
  await startMotherServer({ ...till(), keys })();
});

it('tells the cloud where the till is for as long as it is this device, and again when it is once more', async () => {
  let session: TillSession | null = SESSION;
  let sessionChanged = (): void => {};
  let address = '10.0.0.1';
  const reported: string[] = [];
  const deps = till();
  const stop = startMotherServer({
    ...deps,
    session: () => session,
    onSessionChange: (listener) => {
      sessionChanged = listener;
      return () => {};
    },
    discovery: { ...deps.discovery, localIpv4: async () => address },
    reportAddress: async (place) => reported.push(place),
  });
  const become = async (next: TillSession | null) => {
    session = next;
    sessionChanged();
    await new Promise((resume) => setTimeout(resume));
  };
  const own = session;
  await become(own);
  reported.length = 0;

  address = '10.0.0.2';
  await become(null);
  expect(reported).toEqual([]);
  await become(own);
  expect(reported).toEqual(['10.0.0.2']);
  await stop();
});
