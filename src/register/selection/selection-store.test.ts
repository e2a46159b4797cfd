import { expect, it } from 'vitest';
import { rememberLineRenames } from '../../sync/cloud-ids/line-renames';
import { createSelectionStore } from './selection-store';

it('tells whoever listens of every change, and of nothing else', () => {
  const store = createSelectionStore();
  const nothing = store.get();
  const seen: string[] = [];
  const stop = store.subscribe(() => seen.push(store.get().join(' ')));

  store.clear();
  store.toggle(['soup', 'steak']);
  store.toggle(['steak', 'tart']);
  store.retain(new Set(['soup', 'steak', 'tart', 'wine']));
  store.retain(new Set(['tart', 'soup']));
  store.toggle(['tart', 'soup']);
  expect(store.get()).toBe(nothing);
  stop();
  store.toggle(['wine']);
  expect(seen).toEqual(['soup steak', 'soup steak tart', 'soup tart', '']);
});

it('keeps a line selected that the cloud renames, whichever of its ids is tapped', () => {
  const store = createSelectionStore();
  store.toggle(['cover']);
  rememberLineRenames([{ from: 'cover', to: 'cover in the cloud' }]);
  store.retain(new Set(['cover in the cloud']));
  expect([store.get(), store.has('cover')]).toEqual([['cover in the cloud'], true]);
  expect(store.toggle(['cover'])).toEqual([]);
});
