import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { OrderStatus } from '../../api/schema-enums';
import { houseDay } from '../../domain/time/house-zone';
import { readFloorData } from '../../orders/floor/floor-data';
import { readListedOrders } from '../../orders/list/listed-orders';
import { reopenClosedOrder } from '../../orders/reopen/reopen-order';
import { log } from '../../platform/log';
import { runningClock } from '../../platform/running-clock/index';
import { isJobTooOld } from '../../print/fiscal/job-age';
import { refreshCustomersIfStale } from '../../store/catalogue/syncs/sync-customers';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { attachServerContactRecorder, houseInstant, houseNow, noteServerDate } from '../../store/server-clock';
import { SETTING_KEYS, settingKeyFor } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { tillNow } from '../../store/till-time';
import { doSetOrderPickup } from '../gestures/fulfilment/order-customer';
import { doCloseOrder, doCreateOrder } from '../gestures/order/order-life';
import { queued } from '../outbox/queue/outbox-fixture';
import { readCommand } from '../outbox/queue/outbox-queries';
import { createPruning } from './pruning';
import { applyBounds } from './send-retry-limits';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const EVENING = Date.parse('2026-03-01T19:00:00.000Z');
const AT_NINE = new Date(EVENING + HOUR).toISOString();
const GUESTS = { locationId: 'porto', people: 2 };

interface Decision {
  /** Takes something on, and answers how to ask about it half an hour later. */
  begin(db: LocalDb): () => unknown;
  answer: unknown;
}

/** What a wrong clock must never end. */
const KEPT: Record<string, Decision> = {
  'tonight’s closed bill is listed': {
    begin(db) {
      doCloseOrder(db, doCreateOrder(db, { ...GUESTS, tableId: null, channel: 'dine_in' }));
      db.run(`UPDATE outbox_command SET state = 'done'`);
      return () => {
        createPruning(db)();
        return readListedOrders(db, 'porto', OrderStatus.Closed).length;
      };
    },
    answer: 1,
  },
  'a refused gesture waits for somebody': {
    begin(db) {
      const id = queued(db, 'order', { state: 'flagged', rule: 'invalid_quantity', occurredAt: houseInstant() });
      return () => {
        applyBounds(db, tillNow(db), null);
        return readCommand(db, id)!.state;
      };
    },
    answer: 'flagged',
  },
};

const DECISIONS: Record<string, Decision> = {
  ...KEPT,
  'guests have sat there for half an hour': {
    begin(db) {
      const orderId = doCreateOrder(db, { ...GUESTS, tableId: 'four', channel: 'dine_in' });
      const since = () => Date.parse(readOrder(db, orderId)!.createdAt);
      return () => (readFloorData(db, 'porto').readAt.getTime() - since()) / MINUTE;
    },
    answer: 30,
  },
  'a sheet of half an hour ago is too old': {
    begin() {
      const jobAt = houseInstant();
      return () => isJobTooOld(jobAt, houseNow());
    },
    answer: false,
  },
  'customers that were read half an hour ago are read again after an hour, or after ten minutes': {
    begin(db) {
      writeSetting(db, settingKeyFor(SETTING_KEYS.customerSync, 'porto'), houseInstant());
      const offline = { execute: () => Promise.reject(new TypeError('fetch failed')) };
      const refresh = async (maxAgeMs: number) =>
        (await refreshCustomersIfStale(offline, db, 'porto', undefined, maxAgeMs)).status;
      return () => Promise.all([refresh(HOUR), refresh(10 * MINUTE)]);
    },
    answer: ['fresh', 'failed'],
  },
  'a takeaway for nine that is opened again is for nine': {
    begin(db) {
      const orderId = doCreateOrder(db, { ...GUESTS, tableId: null, channel: 'takeaway' });
      const who = { customerId: null, customerName: 'Ada', customerPhone: null };
      doSetOrderPickup(db, { orderId, locationId: 'porto', scheduledAt: AT_NINE, ...who });
      doCloseOrder(db, orderId);
      return () => readOrder(db, reopenClosedOrder(db, orderId, null).orderId)!.scheduledAt;
    },
    answer: AT_NINE,
  },
  'today is': { begin: () => () => houseDay(houseNow()), answer: '2026-03-01' },
};

const OFF = [3 * HOUR, -3 * HOUR, 10 * DAY, -10 * DAY, -EVENING];

let db: LocalDb;
let detach = () => {};
beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => {
  detach();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Begins on a device whose clock is so far off, and answers what is asked half an hour later, when it is off by so much. */
async function halfAnHour({ begin }: Decision, offAtFirst: number, offAtLast: number, meanwhile = () => {}) {
  vi.useFakeTimers({ now: EVENING + offAtFirst, toFake: ['Date', 'performance'] });
  db = newTillDb();
  detach = attachServerContactRecorder(db);
  noteServerDate(new Date(EVENING).toUTCString());
  const ask = begin(db);
  vi.advanceTimersByTime(30 * MINUTE);
  vi.setSystemTime(EVENING + 30 * MINUTE + offAtLast);
  meanwhile();
  return ask();
}

describe.each(Object.entries(DECISIONS))('%s', (_what, decision) => {
  it.each(OFF)('by a clock that is %i ms off, all the time, at first or at last', async (offMs) => {
    expect(await halfAnHour(decision, offMs, offMs)).toEqual(decision.answer);
    expect(await halfAnHour(decision, offMs, 0)).toEqual(decision.answer);
    expect(await halfAnHour(decision, 0, offMs)).toEqual(decision.answer);
  });
});

describe.each(Object.entries(KEPT))('%s', (_what, decision) => {
  it.each(OFF)('after a start without the network, %i ms off', async (offMs) => {
    const startAnew = () => {
      detach();
      vi.spyOn(runningClock, 'boot', 'get').mockReturnValue('another start');
      detach = attachServerContactRecorder(db);
    };
    expect(await halfAnHour(decision, 0, offMs, startAnew)).toEqual(decision.answer);
  });
});
