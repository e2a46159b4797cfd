import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { startStaffedTill } from '../../../accounts/access/linked-staff-fixture';
import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import { hostRequests } from '../../../accounts/authorize/authorize';
import type { HubPresenceSample } from '../../../links/hub-presence';
import { NO_DEVICES, type TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { syncCatalog } from '../../../store/catalogue/download/sync-catalog';
import { readLocationHub } from '../../../store/catalogue/readers/tills';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { saveSession } from '../../../store/session/till-session';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { clearSetting, readSetting } from '../../../store/settings/settings';
import { currentObjection, expectObjections } from '../opened/objections';
import { HubTransfer } from './hub-transfer';

const HUB = 'porto-cassa-1';
const HERE = { locationId: 'porto', terminalId: 'porto-cassa-2', menuId: 'menu-ristorante' };
const LINK = { connectionState: 'connected', role: 'terminal' } as const;

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  till = await startStaffedTill();
  till.accounts.setActive((await till.link('marta')).userId);
  hostRequests(till.db, 'porto');
  saveSession(till.db, HERE);
});
afterAll(() => till.world.stop());

/** Which hosts of the local network answer this till. */
let answers: (host: string) => boolean;
vi.mock('../../../printers/transports/probe-over-tcp', () => ({
  probeOverTcp: async (host: string) => ({ ok: answers(host) }),
}));

let sample: HubPresenceSample | null;
let announce: () => void;
let devices: TillDevices;
let transfer: HubTransfer;
beforeEach(async () => {
  const { locationHubs } = till.world.cloud.state;
  const hub = locationHubs.get('porto')!;
  locationHubs.put({ ...hub, fiscalHubTerminalId: HUB, orderTicketHubTerminalId: HUB });
  expect(await syncCatalog(TILL_CATALOG_DEPS, till.db, 'porto')).toMatchObject({ status: 'applied' });
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  sample = { presence: { clientId: `t-${HUB}`, connected: true }, receivedAt: Date.now() };
  answers = (host) => host !== 'hub';
  devices = {
    ...NO_DEVICES,
    getHubPresenceSample: () => sample,
    subscribeHubPresence: (listener) => {
      announce = listener;
      return () => {};
    },
    resolveMother: async () => ({ address: 'hub', port: 1 }),
    runHubCommandLocally: vi.fn(async () => ({ ok: true })),
  };
  transfer = new HubTransfer(till.db, HERE, devices);
});
afterEach(() => {
  transfer.stop();
  vi.useRealTimers();
  clearSetting(till.db, SETTING_KEYS.hubTransferredTo);
});

const question = () => transfer.shown.get().question;
const minutes = (count: number) => vi.advanceTimersByTimeAsync(count * 60_000);

/** The cloud says first whether the till is still this device's. */
const asked = () => vi.waitFor(() => expect(question()).not.toBeNull());

async function silence() {
  transfer.follow(LINK);
  await minutes(3);
  await asked();
  expect(question()).toMatchObject({ hubTerminalId: HUB, hubName: 'Cassa sala', roles: ['fiscal', 'orderTicket'] });
}

it('tells a till that another device has taken so, before it asks anything about the hub', async () => {
  const { terminals } = till.world.cloud.state;
  const mine = terminals.get(HERE.terminalId)!;
  const at = new Date().toISOString();
  terminals.put({
    ...mine,
    claim: { deviceId: 'other', deviceLabel: 'Tablet di Luca', claimedAt: at, lastUsedAt: at },
  });
  expectObjections(HERE);
  transfer.follow(LINK);
  await minutes(3);
  await vi.waitFor(() => expect(currentObjection()).toMatchObject({ holder: { deviceLabel: 'Tablet di Luca' } }));
  expect(question()).toBeNull();
  terminals.put(mine);
  expectObjections(null);
});

describe('a hub', () => {
  it('is replaced after two minutes of silence, and asked about once a silence', async () => {
    transfer.follow(LINK);
    await minutes(2);
    expect(question()).toBeNull();
    await minutes(0.5);
    await asked();

    transfer.dismiss();
    await minutes(5);
    expect(question()).toBeNull();
    sample = { ...sample!, receivedAt: Date.now() };
    await minutes(3);
    await asked();
    sample = { ...sample, receivedAt: Date.now() };
    announce();
    expect(question()).toBeNull();
  });

  it.each<[string, () => void]>([
    ['has said good-bye', () => (sample!.presence.connected = false)],
    ['answers on the local network', () => (answers = () => true)],
    ['has printers that this till cannot reach', () => (answers = () => false)],
    [
      'is none of the business of whoever is at work',
      () => writeActivePermissions(till.db, 'porto', ['order.read'], ''),
    ],
    ['is this till', () => (sample!.presence.clientId = `t-${HERE.terminalId}`)],
  ])('is left alone when it %s', async (_name, arrange) => {
    arrange();
    transfer.follow(LINK);
    await minutes(5);
    expect(question()).toBeNull();
  });
});

it('moves the hub here, and takes up what waited for it', async () => {
  await silence();
  await transfer.confirm();
  expect(readLocationHub(till.db, 'porto')).toMatchObject({ fiscalHubTerminalId: HERE.terminalId });
  expect(devices.runHubCommandLocally).toHaveBeenCalledWith({ type: 'fetch_receipts' });
  expect(transfer.shown.get()).toEqual({ question: null, busy: false, error: null });
});

it('says who the hub is when somebody else was faster, and lets a failed move be tried again', async () => {
  await silence();
  till.world.faults.next({ kind: 'cut' }, 'PosTransferLocationHub');
  await transfer.confirm();
  expect(transfer.shown.get()).toMatchObject({
    busy: false,
    error: expect.stringMatching(/^Trasferimento non riuscito/),
  });

  const { locationHubs } = till.world.cloud.state;
  locationHubs.put({
    ...locationHubs.get('porto')!,
    fiscalHubTerminalId: 'porto-cassa-3',
    orderTicketHubTerminalId: null,
  });
  await transfer.confirm();
  expect(transfer.shown.get()).toEqual({ question: null, busy: false, error: null });
  expect(readSetting(till.db, SETTING_KEYS.hubTransferredTo)).toBe('un’altra cassa');
});

it('takes up the hub when the answer to its first try was lost', async () => {
  await silence();
  till.world.faults.next({ kind: 'lost' }, 'PosTransferLocationHub');
  await transfer.confirm();
  expect(devices.runHubCommandLocally).not.toHaveBeenCalled();
  await transfer.confirm();
  expect(devices.runHubCommandLocally).toHaveBeenCalledWith({ type: 'fetch_receipts' });
  expect(transfer.shown.get()).toEqual({ question: null, busy: false, error: null });
});

it('tells a till that was the hub who is it now', async () => {
  transfer.follow({ ...LINK, role: 'hub' });
  transfer.follow({ connectionState: 'connecting', role: null });
  transfer.follow(LINK);
  await vi.waitFor(() => expect(readSetting(till.db, SETTING_KEYS.hubTransferredTo)).toBe('Cassa sala'));
});

it('tells a till that opened without the network, when it hears that the hub has moved meanwhile', async () => {
  const { locationHubs } = till.world.cloud.state;
  const movedFrom = { ...locationHubs.get('porto')!, fiscalHubTerminalId: HERE.terminalId };
  const movedTo = locationHubs.get('porto')!;
  locationHubs.put(movedFrom);
  await syncCatalog(TILL_CATALOG_DEPS, till.db, 'porto');
  locationHubs.put(movedTo);

  vi.mocked(log.warn).mockClear();
  till.world.faults.next({ kind: 'cut' }, 'PosCatalog');
  transfer.follow(LINK);
  await vi.waitFor(() => expect(log.warn).toHaveBeenCalledWith('hub: catalogo non riscaricato', expect.anything()));
  expect(readSetting(till.db, SETTING_KEYS.hubTransferredTo)).toBeNull();
  transfer.follow({ connectionState: 'connecting', role: null });
  transfer.follow(LINK);
  await vi.waitFor(() => expect(readSetting(till.db, SETTING_KEYS.hubTransferredTo)).toBe('Cassa sala'));
});
