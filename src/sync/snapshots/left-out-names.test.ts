import { expect, it } from 'vitest';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { readProducts } from '../../store/catalogue/readers/products';
import { newTillDb } from '../../store/orders/order-fixtures';
import { readItems } from '../../store/orders/work-order-item';
import { applyOrderSnapshots } from './apply-order-snapshots';
import { lineOf, snapshotOf } from './snapshot-fixtures';

it('says what a guest goes without, though the cloud calls it by the ingredient alone', async () => {
  await loadAtRestKey(memoryKeyStore());
  const cloud = createCloud(osteria());
  const [group] = cloud.state.modifierGroups.where('name', 'Mozzarella');
  const bare = group!.options.map((option) => ({ ...option, name: 'Mozzarella' }));
  cloud.state.modifierGroups.put({ ...group!, options: bare });
  const db = newTillDb();
  await syncCatalog(executorAs(cloud, 'marta'), db, 'porto');
  const pizza = readProducts(db, 'porto').find(({ modifierGroups }) =>
    modifierGroups.some(({ id }) => id === group!.id),
  )!;
  const [more, none] = (['add', 'remove'] as const).map((role) => bare.find((option) => option.role === role)!);

  const under = { parentOrderItemId: 'pizza', name: 'Mozzarella' };
  const items = [
    lineOf('pizza', { productId: pizza.id }),
    lineOf('more', { ...under, productId: more!.productId, unitPriceCents: more!.price.priceCents }),
    lineOf('none', { ...under, productId: none!.productId, unitPriceCents: none!.price.priceCents }),
  ];
  applyOrderSnapshots(db, [snapshotOf('order', { locationId: 'porto', items })]);
  const names = Object.fromEntries(readItems(db, 'order').map(({ id, name }) => [id, name]));
  expect(names).toMatchObject({ more: 'Mozzarella', none: 'Senza mozzarella' });
});
