import { expect, it } from 'vitest';
import { newTillDb } from '../../../store/orders/order-fixtures';
import type { TillSession } from '../../../store/session/till-session';
import { startMotherServer } from './mother-server';

it('tells the cloud where the till is for as long as it is this device, and again when it is once more', async () => {
  let session: TillSession | null = { locationId: 'porto', terminalId: 'cassa', menuId: 'menu' };
  let sessionChanged = (): void => {};
  let address = '10.0.0.1';
  const reported: string[] = [];
  const stop = startMotherServer({
    db: newTillDb(),
    session: () => session,
    onSessionChange: (listener) => {
      sessionChanged = listener;
      return () => {};
    },
    keys: () => [],
    listen: () => ({ close: async () => {} }),
    discovery: {
      publishMother: async () => {},
      unpublishMother: async () => {},
      resolveMother: async () => null,
      localIpv4: async () => address,
    },
    onOrdersTouched: () => () => {},
    kickSync() {},
    fetchLanKeys: () => new Promise(() => {}),
    reportAddress: async (place) => reported.push(place),
    standstill: () => null,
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
