import { expect, it } from 'vitest';
import { catalogSyncBusy, withCatalogLock } from './catalogue-lock';

it('runs one task at a time, past one that fails', async () => {
  const steps: string[] = [];
  const task = (name: string, fails = false) =>
    withCatalogLock(async () => {
      steps.push(`${name} begins`);
      await Promise.resolve();
      steps.push(`${name} ends`);
      if (fails) throw new Error(name);
    });
  const all = [task('a', true), task('b'), task('c')];
  expect(catalogSyncBusy()).toBe(true);
  await expect(all[0]).rejects.toThrow('a');
  await all[1];
  expect(catalogSyncBusy()).toBe(true);
  await all[2];
  expect(catalogSyncBusy()).toBe(false);
  expect(steps).toEqual(['a begins', 'a ends', 'b begins', 'b ends', 'c begins', 'c ends']);
});
