import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { troubleText } from '../../domain/troubles/trouble';
import { addDish, openHouse, type House } from '../../links/lan/house-fixture';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { doCreateOrder } from '../../sync/gestures/order/order-life';
import { currentLinkState } from '../../sync/link-state';
import { unsentCount } from '../../sync/outbox/queue/outbox-queries';
import { noteOutcomeSeen } from '../../sync/outbox/queue/unseen-outcomes';
import { payCash } from '../../sync/send/till-fixture';
import { outcomeTroubles } from './outcome-troubles';

let house: House;
beforeAll(() => loadAtRestKey(memoryKeyStore()));
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  house = await openHouse();
  house.startMother();
  house.startHandheld();
});
afterEach(() => house.stop());

type Device = 'mother' | 'handheld';

const TOLD = ['Tavolo 1: 2 Patate fritte: pagati e mai mandati in cucina.'];

interface Evening {
  typed: Device;
  paid: Device;
  isSent?: boolean;
  /** The waiter is in the garden. */
  byInternet?: boolean;
  isOffline?: boolean;
  atCounter?: boolean;
  told: boolean;
}

it.each<Evening>([
  { typed: 'handheld', paid: 'mother', told: true },
  { typed: 'handheld', paid: 'mother', isOffline: true, told: true },
  { typed: 'handheld', paid: 'mother', atCounter: true, told: false },
  { typed: 'handheld', paid: 'mother', byInternet: true, told: true },
  { typed: 'mother', paid: 'handheld', told: true },
  { typed: 'mother', paid: 'handheld', atCounter: true, told: false },
  { typed: 'mother', paid: 'mother', told: false },
  { typed: 'handheld', paid: 'handheld', told: false },
  { typed: 'handheld', paid: 'mother', isSent: true, told: false },
  { typed: 'handheld', paid: 'mother', byInternet: true, isSent: true, told: false },
])('tells both of paid dishes that nobody sent, and nobody of others: %o', async (evening) => {
  const { typed, paid, isSent, byInternet, isOffline, atCounter, told } = evening;
  const { mother, handheld } = house;
  const dbs = { mother: mother.db, handheld: handheld.db };
  const texts = (db: LocalDb) => outcomeTroubles(db).map(troubleText);
  const arrives = (isSo: () => boolean) => house.until(isSo).then((did) => expect(did).toBe(true));
  await arrives(() => currentLinkState() === 'mother');
  if (byInternet) handheld.device.setFault('out of reach');
  if (byInternet) await arrives(() => currentLinkState() === 'server');
  house.cutInternet(isOffline === true);

  const tableId = atCounter ? null : 'porto-tavolo-1';
  const orderId = doCreateOrder(dbs[typed], { locationId: 'porto', tableId, channel: 'dine_in', people: 0 });
  addDish(dbs[typed], orderId, 'Patate fritte');
  addDish(dbs[typed], orderId, 'Patate fritte');
  const kick = () => [mother, handheld].forEach(({ engine }) => engine.kick());
  kick();
  await arrives(() => readOrder(dbs[paid], orderId) !== null && unsentCount(handheld.db) === 0);
  await house.pass(1000);
  // The cashier hasn't heard of it yet.
  if (byInternet && isSent) house.deafenMother();
  if (isSent) doSubmitOrder(dbs[typed], orderId);
  kick();
  await house.pass(1000);

  payCash(dbs[paid], orderId);
  kick();
  for (let seconds = 0; seconds < 5; seconds++) {
    if (!told) for (const db of Object.values(dbs)) expect(texts(db)).toEqual([]);
    await house.pass(1000);
  }
  if (byInternet) await house.readOrder(orderId);
  for (const db of Object.values(dbs)) {
    // The cloud has closed the bill before it heard of the sheet.
    if (isSent && !byInternet) db.run(`UPDATE work_order_item SET status = 'new'`);
    expect(texts(db)).toEqual(told ? TOLD : []);
    noteOutcomeSeen(db, orderId);
    expect(texts(db)).toEqual([]);
  }
});

it('tells the waiter whose sending came after the bill was closed, whoever had typed the dish', async () => {
  const { mother, handheld } = house;
  await house.until(() => currentLinkState() === 'mother');
  const on = { locationId: 'porto', tableId: 'porto-tavolo-1', channel: 'dine_in', people: 0 } as const;
  const orderId = doCreateOrder(mother.db, on);
  addDish(mother.db, orderId, 'Patate fritte');
  mother.engine.kick();
  await house.until(() => readOrder(handheld.db, orderId)?.serverUpdatedAt != null);
  handheld.device.setFault('out of reach');
  doSubmitOrder(handheld.db, orderId);
  payCash(mother.db, orderId);
  mother.engine.kick();
  await house.until(() => unsentCount(mother.db) === 0);
  handheld.engine.kick();
  await house.until(() => unsentCount(handheld.db) === 0);
  await house.readOrder(orderId);
  expect(house.kitchen).toEqual([]);
  expect(outcomeTroubles(handheld.db).map(troubleText)).toEqual([expect.stringContaining('mai mandati in cucina')]);
  noteOutcomeSeen(handheld.db, orderId);
  expect(outcomeTroubles(handheld.db)).toEqual([]);
});
