import { expect, it, vi } from 'vitest';
import { openCheckout } from '../../checkout/services/checkout-fixture';
import { Checkout } from '../../checkout/dialog/checkout';
import { log } from '../../platform/log';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { readOrderPayments } from '../../store/payments/local-payment';
import { appAtWork } from './app-at-work';
import type { TillRoot } from './till-root';

it('keeps an update waiting while cash that was taken waits for room on the disk', async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  const disk = new FailingDisk();
  const { db, services, open, sell } = await openCheckout({ disk });
  const orderId = open();
  sell(orderId, 'Focaccia', 2000);
  const register = { onClose: () => {}, onChanged: () => {}, onPrebillDiscard: () => {} };
  const checkout = new Checkout({ orderId, quick: 'cash' }, { db, locationId: 'porto', services, ...register });

  const heard = vi.fn();
  const silent = { subscribe: () => () => {} };
  const app = appAtWork({ stack: { db }, ...silent, cardInFlight: silent } as unknown as TillRoot);
  app.onChange(heard);

  disk.fill();
  checkout.confirm(checkout.view());
  await vi.waitFor(() => expect(app.isMoneyInFlight()).toBe(true));
  expect(heard).toHaveBeenCalledOnce();

  disk.clear();
  await vi.waitFor(() => expect(app.isMoneyInFlight()).toBe(false));
  expect(heard).toHaveBeenCalledTimes(2);
  expect(readOrderPayments(db, orderId)).toHaveLength(1);
});
