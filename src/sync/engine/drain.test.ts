import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { seededRandom } from '../../../dev/cloud/seeded-random';
import { readOrder } from '../../store/orders/work-order';
import { readLocalPayment } from '../../store/payments/local-payment';
import { openTillWithCloud } from '../send/till-fixture';
import type { CommandSender } from '../send/command-sender';
import { createSyncEngine } from './sync-engine';

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => void vi.useRealTimers());

it.each([1, 2, 3, 4, 5])(
  'takes every payment to the cloud once and in its place, through cuts, lost answers and restarts (seed %i)',
  async (seed) => {
    const till = openTillWithCloud();
    const { db, cloud, faults } = till;
    const tables = Array.from({ length: 5 }, (_, n) => `porto-tavolo-${n + 1}`);
    // Two sittings: the second guests of a table are queued behind the first ones.
    const payments = [...tables, ...tables].map((table) => {
      const orderId = till.open(table);
      for (let dishes = 0; dishes < 3; dishes++) till.add(orderId);
      return { orderId, paymentId: till.pay(orderId) };
    });
    faults.atRandom({
      rate: 0.4,
      seed,
      faults: [{ kind: 'cut' }, { kind: 'lost' }, { kind: 'refused', code: 'THROTTLED' }],
    });

    const random = seededRandom(seed);
    for (let starts = 0, isDrained = false; !isDrained; starts++) {
      expect(starts).toBeLessThan(100);
      let isDead = false;
      const mortal: CommandSender = {
        async execute(document, variables, options) {
          const isLast = random() < 0.1;
          const answer = await till.sender.execute(document, variables, options);
          if (!isLast) return answer;
          isDead = true;
          return new Promise(() => {});
        },
      };
      const engine = createSyncEngine(mortal, db);
      engine.start();
      while (!isDead && engine.status().pending > 0) await vi.advanceTimersByTimeAsync(1000);
      engine.stop();
      isDrained = !isDead;
    }

    for (const { orderId, paymentId } of payments) {
      expect(till.serverPayments(orderId)).toMatchObject([{ idempotencyKey: paymentId, amountCents: 3 * 750 }]);
      expect(till.serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents: 3 * 750 });
      expect(readOrder(db, orderId)).toMatchObject({ status: 'closed', paidCents: 3 * 750 });
      expect(readLocalPayment(db, paymentId)).toMatchObject({ serverPaymentId: paymentId, refusedRule: null });
    }
    expect([...cloud.state.orders]).toHaveLength(payments.length);
  },
);
