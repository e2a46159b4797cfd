import { beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { priceOfDish } from '../../../domain/order-lines/dish-price';
import { isLive } from '../../../domain/order-lines/order-item';
import { syncCatalog } from '../../../store/catalogue/download/sync-catalog';
import { readProducts } from '../../../store/catalogue/readers/products';
import { orderTotals } from '../../../store/orders/order-totals';
import { readItems } from '../../../store/orders/work-order-item';
import { sendAll } from '../../send/send-passes';
import { openTillWithCloud } from '../../send/till-fixture';
import { doAddOrderItem } from '../lines/add-item';
import { entryOf } from '../lines/chosen-modifiers';
import { doSetOrderItemModifiers } from './set-item-modifiers';

beforeEach(() => void vi.spyOn(console, 'info').mockReturnValue());

it('charges a size in place of the price of the beer, and gives the price back with the size, like the cloud', async () => {
  const { db, cloud, sender, open, serverOrder } = openTillWithCloud();
  const sizes = [...cloud.state.modifierGroups].find(({ name }) => name === 'Misura')!;
  cloud.state.modifierGroups.put({ ...sizes, minSelect: 0 });
  await syncCatalog(executorAs(cloud, 'marta'), db, 'porto');
  const beer = readProducts(db, 'porto').find(({ name }) => name === 'Birra alla spina')!;
  const litre = entryOf(beer.modifierGroups.flatMap(({ options }) => options).find(({ name }) => name === 'Litro')!);
  const orderId = open();
  const list = { unitPriceCents: beer.priceCents!, vatRateBasisPoints: 1000 };
  const facts = { orderId, productId: beer.id, name: beer.name, quantity: 2 };
  const itemId = doAddOrderItem(db, { ...facts, ...priceOfDish(beer, [litre], list), modifiers: [litre] });

  const totals = async () => {
    while ((await sendAll(sender, db)).sent > 0);
    return [orderTotals(db, orderId).totalCents, serverOrder(orderId)!.totalCents];
  };
  expect(await totals()).toEqual([2000, 2000]);
  const change = { itemId, printCorrection: false };
  doSetOrderItemModifiers(db, { ...change, modifiers: [] });
  expect(await totals()).toEqual([700, 700]);
  doSetOrderItemModifiers(db, { ...change, modifiers: [litre] });
  expect(await totals()).toEqual([2000, 2000]);
  // An option has its place under its dish, not on the order.
  const lines = readItems(db, orderId)
    .filter(isLive)
    .toSorted((a, b) => Number(a.parentId !== null) - Number(b.parentId !== null));
  expect(lines.map((line) => [line.unitPriceCents, line.vatRateBasisPoints])).toEqual([
    [0, 0],
    [1000, litre.vatRateBasisPoints],
  ]);
});
