import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { log } from '../../platform/log';
import { ReservationList } from './reservation-list';

const NOON = Date.parse('2026-03-06T11:00:00.000Z');

beforeEach(() => {
  vi.useFakeTimers({ now: NOON });
  vi.spyOn(log, 'warn').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

it('follows the day, by itself and by what the cloud tells, and keeps its guests while nobody answers', async () => {
  const cloud = createCloud(osteria(undefined, NOON));
  let network: 'on' | 'off' = 'on';
  let reads = 0;
  const executor = executorAs(cloud, 'marta', {
    PosReservations(answer) {
      reads++;
      if (network === 'off') throw new TypeError('Network request failed');
      return answer;
    },
  });
  let tell = () => {};
  const list = new ReservationList(executor, 'porto', (_locationId, onNews) => {
    tell = onNews;
    return () => void (tell = () => {});
  });
  const seen = () => [list.state.get().status, list.state.get().rows.length, reads];

  const stop = list.follow();
  // What is asked while a read is under way is read after it.
  void list.refresh();
  void list.refresh();
  await vi.advanceTimersByTimeAsync(0);
  expect(seen()).toEqual(['ready', 5, 2]);

  const sofia = cloud.state.reservations.get('porto-prenotazione-3')!;
  cloud.state.reservations.put({ ...sofia, status: 'cancelled' });
  tell();
  tell();
  await vi.advanceTimersByTimeAsync(500);
  expect(seen()).toEqual(['ready', 4, 3]);

  network = 'off';
  await vi.advanceTimersByTimeAsync(300_000);
  expect(seen()).toEqual(['failed', 4, 4]);
  network = 'on';
  await vi.advanceTimersByTimeAsync(10_000);
  expect(seen()).toEqual(['ready', 4, 5]);

  tell();
  stop();
  await vi.advanceTimersByTimeAsync(600_000);
  expect(reads).toBe(5);
});
