import { afterEach, expect, it } from 'vitest';

const own = Object.getOwnPropertyDescriptor(Array.prototype, 'toSorted')!;
afterEach(() => void Object.defineProperty(Array.prototype, 'toSorted', own));

it('sorts copies on an engine that can’t', async () => {
  Reflect.deleteProperty(Array.prototype, 'toSorted');
  await import('./engine');
  const tables = [12, 3, 7];
  expect([tables.toSorted((one, other) => one - other), tables.toSorted(), tables]).toEqual([
    [3, 7, 12],
    [12, 3, 7],
    [12, 3, 7],
  ]);
  expect(Object.keys(tables)).toEqual(['0', '1', '2']);
  const seen = [];
  for (const key in tables) seen.push(key);
  expect(seen).toHaveLength(3);
});
