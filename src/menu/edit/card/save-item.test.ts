import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { startStaffedTill } from '../../../accounts/access/linked-staff-fixture';
import { syncCatalog } from '../../../store/catalogue/download/sync-catalog';
import { editCapabilities } from '../access/edit-capabilities';
import type { MenuItemTarget, ProductEditTarget } from '../access/edit-target';
import { catalogProductFromOnline } from '../rules/similar-candidates';
import { neighbourRoles } from '../routing/neighbour-roles';
import { Creation } from './creation';
import { loadedFields, type ItemFields } from './item-fields';
import { saveItem } from './save-item';
import { sortCategory } from './sort-category';

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  till = await startStaffedTill();
  till.accounts.setActive((await till.link('marta')).userId);
});
afterAll(() => till.world.stop());
beforeEach(() => till.world.faults.stop());

const ALL = editCapabilities({ quickEdit: true, write: true, device: true });

/** A card that stays open from one save to the next. */
function openCard(target: MenuItemTarget) {
  const loaded = loadedFields(target, {});
  const creation = new Creation();
  const attempts: ItemFields[] = [];
  return (typed: Partial<ItemFields>, storedPrice = { grossCents: 0, netCents: null as number | null }) => {
    const fields = { ...loaded, ...typed };
    const sent = [...attempts];
    attempts.push(fields);
    return saveItem({
      target,
      loaded,
      sent,
      fields,
      locationId: 'porto',
      channel: 'dine_in',
      capabilities: ALL,
      priceListId: 'listino-sala',
      storedPrice,
      creation,
    });
  };
}

const productsCalled = (...names: string[]) =>
  [...till.world.cloud.state.products].filter(({ name }) => names.includes(name));

/** Every price that guests could have been charged since. */
function watchPrices(name: string) {
  const seen = new Set<string>();
  const { products } = till.world.cloud.state;
  const stop = products.watch(() => {
    for (const { prices } of productsCalled(name)) seen.add(String(prices.dine_in?.priceCents));
  });
  return { seen, stop };
}

describe('a new product', () => {
  const target = { kind: 'product-create', categoryId: 'dolci', categoryName: 'Dolci' } as const;
  const pirlo = { name: 'Pirlo', priceText: '7', vatPercent: 22 };

  it('is there once, with its VAT and departments, though the first attempt stopped half way', async () => {
    const save = openCard(target);
    till.world.faults.next({ kind: 'refused', code: 'INTERNAL' }, 'PosSetProductPrice');
    await expect(save(pirlo)).rejects.toThrow();
    await save({ ...pirlo, name: 'Bicicletta', roles: { 'porto-bar': 'primary' } });
    expect(productsCalled('Pirlo', 'Bicicletta')).toMatchObject([
      {
        name: 'Bicicletta',
        prices: { dine_in: { priceCents: 700, vatRate: 22 } },
        departments: [{ departmentId: 'porto-bar', role: 'primary' }],
      },
    ]);
  });

  it.each(['lost', 'cut'] as const)('is there once after an answer that was %s', async (kind) => {
    const save = openCard(target);
    // The line gives way twice: what sends a call again by itself must not get through either.
    for (let times = 0; times < 2; times++) till.world.faults.next({ kind }, 'PosQuickCreateProduct');
    await expect(save({ ...pirlo, name: `Bellini ${kind}` })).rejects.toThrow();
    till.world.faults.stop();
    await save({ ...pirlo, name: `Mimosa ${kind}`, priceText: '6,50' });
    expect(productsCalled(`Bellini ${kind}`, `Mimosa ${kind}`)).toMatchObject([
      { name: `Mimosa ${kind}`, prices: { dine_in: { priceCents: 650 } } },
    ]);
  });

  it('never has another price than the one that was typed without VAT', async () => {
    const { seen, stop } = watchPrices('Garibaldi');
    await openCard(target)({ name: 'Garibaldi', priceText: '10', side: 'net', vatPercent: 22 });
    stop();
    expect([...seen]).toEqual(['1220']);
    expect(productsCalled('Garibaldi')).toMatchObject([{ prices: { dine_in: { netPriceCents: 1000, vatRate: 22 } } }]);
  });
});

it('a product gets its new price and VAT together', async () => {
  const [caffe] = productsCalled('Tiramisù');
  const online = { ...caffe!, sellable: true };
  const product = catalogProductFromOnline(online, { priceCents: 600, vatRate: 10 });
  const target: ProductEditTarget = { kind: 'product-edit', product, categoryId: 'dolci', categoryName: 'Dolci' };
  const { seen, stop } = watchPrices('Tiramisù');
  await openCard(target)({ priceText: '5', side: 'net', vatPercent: 4 }, { grossCents: 600, netCents: null });
  stop();
  expect([...seen]).toEqual(['600', '520']);
});

it('what an attempt without a good end has changed can be taken back', async () => {
  const stored = productsCalled('Panna cotta')[0]!;
  const { priceCents, vatRate } = stored.prices.dine_in!;
  const product = catalogProductFromOnline({ ...stored, sellable: true }, { priceCents, vatRate });
  const save = openCard({ kind: 'product-edit', product, categoryId: 'dolci', categoryName: 'Dolci' });
  const price = { grossCents: priceCents, netCents: null };
  till.world.faults.next({ kind: 'lost' }, 'PosSetProductDepartment');
  till.world.faults.next({ kind: 'lost' }, 'PosSetProductDepartment');
  const typed = { priceText: '9', vatPercent: 22, autoShortName: false, shortName: 'Panna' };
  await expect(save({ ...typed, roles: { 'porto-bar': 'primary' } }, price)).rejects.toThrow();
  till.world.faults.stop();
  expect(productsCalled('Panna cotta')).not.toEqual([stored]);
  await save({}, price);
  expect(productsCalled('Panna cotta')).toEqual([stored]);
});

it('a colour that a colleague has given the product meanwhile stays', async () => {
  const { products } = till.world.cloud.state;
  const stored = productsCalled('Panna cotta')[0]!;
  const { priceCents, vatRate } = stored.prices.dine_in!;
  const product = catalogProductFromOnline({ ...stored, color: '#aa0000', sellable: true }, { priceCents, vatRate });
  const save = openCard({ kind: 'product-edit', product, categoryId: 'dolci', categoryName: 'Dolci' });
  products.put({ ...stored, color: '#00aa00' });
  await save({ name: 'Panna al caffè' }, { grossCents: priceCents, netCents: null });
  expect(productsCalled('Panna al caffè')).toMatchObject([{ color: '#00aa00' }]);
  products.put(stored);
});

it('a category is sorted through all its sections', async () => {
  const { world, db } = till;
  await syncCatalog(executorAs(world.cloud, 'marta'), db, 'porto');
  await sortCategory(db, { locationId: 'porto', channel: 'dine_in', categoryId: 'secondi' }, 'price-asc');
  for (const section of ['secondi-carne', 'secondi-pesce']) {
    const { productIds } = world.cloud.state.categories.get(section)!;
    const prices = productIds.map((id) => world.cloud.state.products.get(id)!.prices.dine_in!.priceCents);
    expect(prices.length).toBeGreaterThan(1);
    expect(prices).toEqual(prices.toSorted((a, b) => a - b));
  }
});

it('a new dish is cooked where the others of its category are, also when nobody cooks them', async () => {
  const { world, db } = till;
  const { categories, products } = world.cloud.state;
  products.put({ ...products.get('tiramisu')!, departments: [] });
  categories.put({ ...categories.get('dolci')!, productIds: ['tiramisu'] });
  categories.put({ ...categories.get('secondi-pesce')!, productIds: [] });
  await syncCatalog(executorAs(world.cloud, 'marta'), db, 'porto');
  const rolesIn = (categoryId: string) => neighbourRoles(db, 'porto', 'dine_in', categoryId);
  expect(['secondi', 'dolci', 'secondi-pesce'].map(rolesIn)).toEqual([{ 'porto-cucina': 'primary' }, {}, null]);
});

it('a new category stands last on its menu, and once', async () => {
  const { categories, menus } = till.world.cloud.state;
  const menuId = [...menus][0]!.id;
  const save = openCard({ kind: 'category-create', menuId });
  till.world.faults.next({ kind: 'refused', code: 'INTERNAL' }, 'PosSetMenuCategory');
  await expect(save({ name: 'Piatti del giorno' })).rejects.toThrow();
  await save({ name: 'Oggi' });
  const onMenu = [...categories].filter((category) => category.menuIds.includes(menuId) && !category.isDraft);
  const last = onMenu.toSorted((a, b) => a.sortOrder - b.sortOrder).at(-1);
  expect(last?.name).toBe('Oggi');
  expect([...categories].filter(({ name }) => name === 'Piatti del giorno')).toEqual([]);
});
