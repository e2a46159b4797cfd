import { expect, it } from 'vitest';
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
