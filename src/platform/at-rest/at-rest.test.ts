import { beforeEach, expect, it, vi } from 'vitest';
import { memoryKeyStore } from '../key-store/index.node';

/** A till that has just started: nothing loaded yet. */
async function freshStart() {
  vi.resetModules();
  return import('./at-rest');
}

let keyStore: ReturnType<typeof memoryKeyStore>;
beforeEach(() => void (keyStore = memoryKeyStore()));

it('opens after a restart what it sealed before, and stores nothing readable', async () => {
  const before = await freshStart();
  await before.loadAtRestKey(keyStore);
  const sealed = before.sealAtRest('perché €');
  expect(sealed).not.toBe(before.sealAtRest('perché €'));

  const after = await freshStart();
  expect(after.openAtRest(sealed)).toBeNull();
  await after.loadAtRestKey(keyStore);
  expect(after.openAtRest(sealed)).toBe('perché €');
});

it('answers null for what this device did not seal', async () => {
  const otherDevice = await freshStart();
  await otherDevice.loadAtRestKey(memoryKeyStore());
  const foreign = otherDevice.sealAtRest('secret');

  const { loadAtRestKey, openAtRest, sealAtRest } = await freshStart();
  await loadAtRestKey(keyStore);
  const sealed = sealAtRest('secret');
  const altered = sealed.slice(0, -1) + (sealed.endsWith('0') ? '1' : '0');
  for (const bad of [foreign, altered, 'a password from before', '', 'ab']) expect(openAtRest(bad)).toBeNull();
});

it('refuses to seal without a key', async () => {
  const { sealAtRest } = await freshStart();
  expect(() => sealAtRest('secret')).toThrow('not loaded');
});

it('keeps its key out of reach of the sign-in tokens', async () => {
  const { loadAtRestKey } = await freshStart();
  await loadAtRestKey(keyStore);
  expect(await keyStore.list('com.brimel.pos.auth.token.')).toEqual([]);
});
