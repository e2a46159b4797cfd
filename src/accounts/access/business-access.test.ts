import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { log } from '../../platform/log';
import { loadAccess } from './business-access';

const cloud = createCloud(osteria());
const fails = () => {
  throw new TypeError('Network request failed');
};

beforeEach(() => void vi.spyOn(log, 'warn').mockReturnValue());
afterEach(() => void vi.useRealTimers());

it('tells what somebody may do in the business, and at one of its locations', async () => {
  const luca = executorAs(cloud, 'luca');
  const here = await loadAccess(luca, 'sold last year', 'porto');
  expect(here).toMatchObject({ businessId: 'levante', businessCount: 1 });
  expect(here!.access.permissions).toContain('order.write');
  expect(here!.access.knownKeys).toContain('till.floor');
  expect(await loadAccess(luca, 'levante', 'boccadasse')).toBeNull();
});

it.each([
  [{ MyBusinesses: () => ({ myBusinesses: [] }) }, { businessId: null, access: { permissions: [], knownKeys: null } }],
  [{ PosKnownPermissionKeys: fails }, { businessId: 'levante', access: { knownKeys: null } }],
])('makes do with less', async (twists, expected) => {
  expect(await loadAccess(executorAs(cloud, 'marta', twists))).toMatchObject(expected);
});

it.each(['MyBusinesses', 'PosAccess'])('answers nothing without an answer to %s', async (operation) => {
  expect(await loadAccess(executorAs(cloud, 'marta', { [operation]: fails }))).toBeNull();
  expect(log.warn).toHaveBeenCalledExactlyOnceWith('accesso: permessi non letti', 'Network request failed');
});

it('waits eight seconds and no longer', async () => {
  vi.useFakeTimers();
  const answer = loadAccess({ execute: () => new Promise(() => {}) });
  const settled = vi.fn();
  void answer.then(settled);
  await vi.advanceTimersByTimeAsync(7999);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(settled).toHaveBeenCalledExactlyOnceWith(null);
});
