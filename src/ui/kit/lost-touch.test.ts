import { expect, it, vi } from 'vitest';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { writeSetting } from '../../store/settings/settings';
import { isTouchLost, TOLD_MS } from './lost-touch';
import { noteUserActivity } from './user-activity';

it('tells whoever has just touched the till that the disk refused something, though somebody has caught the error', async () => {
  vi.useFakeTimers();
  const disk = new FailingDisk();
  const db = openTillDb(':memory:', undefined, disk.open);
  const isTold = async () => {
    try {
      writeSetting(db, 'page', 'floor');
    } catch {}
    await vi.advanceTimersByTimeAsync(0);
    return isTouchLost.get();
  };
  disk.fill();
  expect(await isTold()).toBe(false);
  noteUserActivity();
  expect(await isTold()).toBe(true);
  await vi.advanceTimersByTimeAsync(TOLD_MS);
  expect([isTouchLost.get(), await isTold()]).toEqual([false, false]);
  disk.clear();
  noteUserActivity();
  expect(await isTold()).toBe(false);
  vi.useRealTimers();
});
