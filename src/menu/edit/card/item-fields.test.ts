import { expect, it } from 'vitest';
import type { CatalogProduct } from '../../../store/catalogue/records';
import { editCapabilities } from '../access/edit-capabilities';
import type { MenuItemTarget } from '../access/edit-target';
import { isItemDirty, itemSaveReason, loadedFields, type ItemFields, type SaveFacts } from './item-fields';
import { filledFields } from './item-readings';

const SOUP = { name: 'Zuppa', internalName: null, color: null, priceCents: 770, vatRatePercent: 10 } as CatalogProduct;
const edited = { kind: 'product-edit', product: SOUP, categoryId: 'primi', categoryName: 'Primi' } as const;
const free = { ...edited, product: { ...SOUP, priceCents: 0 } };
const unpriced = { ...edited, product: { ...SOUP, priceCents: null, vatRatePercent: null } };
const created = { kind: 'product-create', categoryId: 'primi', categoryName: 'Primi' } as const;

const READY: Omit<SaveFacts, 'before'> = {
  online: true,
  capabilities: editCapabilities({ quickEdit: true, write: true, device: false }),
  hasVatRates: true,
  priceListId: 'sala',
  reading: { grossCents: 770, netCents: 700 },
  isTicketOpen: false,
};

it.each<[MenuItemTarget, Partial<ItemFields>, Partial<SaveFacts>, string | undefined]>([
  [edited, {}, {}, undefined],
  [edited, {}, { online: false }, 'Serve la rete: la modifica del menù non si fa offline'],
  [edited, { name: ' ' }, { priceListId: null }, 'Scrivi un nome'],
  [edited, {}, { priceListId: null }, 'Listino del canale non ancora letto'],
  [edited, {}, { reading: 'unread' }, 'Prezzo non ancora letto'],
  [edited, { name: 'Minestra' }, { reading: 'failed' }, undefined],
  [edited, { vatPercent: 4 }, { reading: 'failed' }, 'Prezzo non letto: riprova la lettura per cambiare prezzo o IVA'],
  [free, { name: 'Acqua del sindaco' }, {}, undefined],
  [free, { priceText: '0', priceTouched: true }, {}, 'Prezzo non valido: scrivi un importo sopra zero, come 8,50'],
  [unpriced, {}, { priceListId: null, reading: 'unread' }, undefined],
  [created, { name: 'Farinata', priceText: '5' }, { reading: 'unread' }, 'Scegli l’IVA'],
  [created, { name: 'Farinata', priceText: '5', vatPercent: 10 }, { reading: 'unread' }, undefined],
  [
    created,
    { name: 'Farinata', priceText: '5', vatPercent: 10 },
    { isTicketOpen: true },
    'Scegli dove esce la comanda',
  ],
])('a card of %o with %o and %o', (target, typed, facts, reason) => {
  const loaded = loadedFields(target, {});
  expect(itemSaveReason(target, { ...loaded, ...typed }, { ...READY, before: [loaded], ...facts })).toBe(reason);
});

it('fills in what was read, but never over what was typed', () => {
  const loaded = loadedFields(edited, {});
  const stored = { grossCents: 770, netCents: 700 };
  const shown = filledFields(loaded, stored, null);
  expect(shown).toMatchObject({ priceText: '7,00', side: 'net' });
  expect(isItemDirty(edited, [loaded], shown)).toBe(false);
  const typed = { ...loaded, priceText: '8', priceTouched: true };
  expect(filledFields(typed, stored, { basisPoints: 2200, notice: null })).toEqual(typed);
});

it('a short name that comes to the same is no change', () => {
  const loaded = loadedFields(edited, {});
  const isDirty = (typed: Partial<ItemFields>) => isItemDirty(edited, [loaded], { ...loaded, ...typed });
  expect(isDirty({ autoShortName: false, shortName: '  ' })).toBe(false);
  expect(isDirty({ autoShortName: false, shortName: 'Z' })).toBe(true);
  expect(isDirty({ roles: { cucina: 'primary' } })).toBe(true);
});
