import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startPhone, type Phone } from '../../../dev/devices/phone/phone';
import type { HandsFree } from '../../platform/hands-free/hands-free';
import { pipeOverTcp } from '../../platform/hands-free/pipe-over-tcp';
import { openTcp } from '../../platform/tcp/index.node';
import { readCallHistory } from '../../store/calls/call-history';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import { writeCallDevice } from '../../store/settings/call-device';
import { createPhoneConnection, type PhoneConnection } from './phone-connection';

const GIULIA = { number: '+393471234501', name: 'Giulia, la zia' };
const MARCO = { number: '3471234502', name: '' };

const phones: HandsFree = {
  requestPermissions: vi.fn(async () => true),
  hasPermissions: async () => true,
  listPaired: async () => [],
  search: async () => {},
  stopSearch: async () => {},
  pair: async () => true,
  openSettings() {},
  openPipe: pipeOverTcp(openTcp),
};

let db: LocalDb;
let phone: Phone;
let connection: PhoneConnection;

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'warn').mockReturnValue();
  db = newTillDb();
});
afterEach(async () => {
  vi.useRealTimers();
  connection.stop();
  await phone.stop();
});

const status = () => connection.state.get().status;
const atHand = () => connection.atHand.get();
const history = () =>
  readCallHistory(db)
    .map(({ phoneNumber, outcome }) => `${phoneNumber} ${outcome}`)
    .reverse();

function connect(device: Phone = phone, reached: HandsFree | null = phones): void {
  writeCallDevice(db, device);
  connection = createPhoneConnection(db, reached);
  connection.retry();
}

it.each(['android', 'others'] as const)('tells who has called a phone of %s, and how it ended', async (numbering) => {
  phone = await startPhone({ numbering, ringEveryMs: 5 });
  connect();
  await expect.poll(status).toBe('connected');

  phone.ring(GIULIA);
  await expect.poll(atHand).toEqual({ caller: GIULIA, is: 'ringing', shown: 'open' });
  // It goes on ringing: who was put aside stays there, also once somebody speaks with them.
  connection.atHand.show('waiting');
  await new Promise((later) => setTimeout(later, 50));
  expect(atHand()).toMatchObject({ is: 'ringing', shown: 'waiting' });
  phone.answer();
  await expect.poll(atHand).toMatchObject({ is: 'answered', shown: 'waiting' });
  phone.setCoverage(false);
  phone.setCoverage(true);
  phone.hangUp();
  await expect.poll(history).toEqual([`${GIULIA.number} answered`]);
  expect(atHand()).toEqual({ caller: GIULIA, is: 'ended', shown: 'waiting' });

  // A call that the staff make is nobody's.
  phone.dial();
  phone.answer();
  phone.hangUp();
  phone.ring({ number: '' });
  phone.hangUp();
  phone.ring(MARCO);
  await expect.poll(atHand).toMatchObject({ caller: MARCO, shown: 'open' });
  connection.atHand.show('waiting');
  phone.hangUp();
  await expect.poll(history).toEqual([`${GIULIA.number} answered`, `${MARCO.number} missed`]);
  expect(atHand()).toEqual({ caller: MARCO, is: 'missed', shown: 'closed' });
});

it('links a phone that was away again, without asking for permissions over whatever is on screen', async () => {
  phone = await startPhone();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  connect();
  await vi.waitUntil(() => status() === 'connected');
  phone.ring(GIULIA);
  await vi.waitUntil(() => atHand() !== null);
  phone.answer();
  phone.setAway(true);
  await vi.waitUntil(() => status() === 'disconnected');
  phone.hangUp();

  vi.advanceTimersByTime(15_000);
  expect(status()).toBe('connecting');
  await vi.waitUntil(() => status() === 'disconnected');
  phone.setAway(false);
  vi.advanceTimersByTime(15_000);
  await vi.waitUntil(() => status() === 'connected');
  expect(history()).toHaveLength(1);
  expect(phones.requestPermissions).toHaveBeenCalledTimes(1);
});

it('lets go of a phone that was forgotten while it was being linked', async () => {
  phone = await startPhone();
  const other = await startPhone({ name: 'Nuovo' });
  const opening = Promise.withResolvers<void>();
  const openPipe = vi.fn<HandsFree['openPipe']>(async (...to) => {
    await opening.promise;
    return phones.openPipe(...to);
  });
  connect(phone, { ...phones, openPipe });
  await expect.poll(() => openPipe.mock.calls).toHaveLength(1);
  connection.forget();
  expect(connection.state.get()).toEqual({ status: 'unpaired', deviceName: null });

  connection.choose(other);
  // The module takes one wish at a time.
  expect(openPipe).toHaveBeenCalledTimes(1);
  opening.resolve();
  await expect.poll(() => connection.state.get()).toEqual({ status: 'connected', deviceName: 'Nuovo' });
  expect([phone.isLinked(), other.isLinked()]).toEqual([false, true]);
  connection.stop();
  await other.stop();
});

it('says so where no phone can be reached', async () => {
  phone = await startPhone();
  connect(phone, null);
  expect(status()).toBe('unavailable');
});
