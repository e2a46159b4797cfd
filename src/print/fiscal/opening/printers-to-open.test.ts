import { expect, it } from 'vitest';
import { createPrintTimer } from './print-timer';
import { allowedRts, pickHead, type SharedPrinter } from './printers-to-open';

const rt = (id: string, closures: number | null, facts: Partial<SharedPrinter> = {}): SharedPrinter => ({
  id,
  closures,
  priority: 0,
  openToday: false,
  needsClosure: false,
  usable: true,
  ...facts,
});
const leftOpen = { needsClosure: true };
const off = { usable: false };
const open = { openToday: true };

it.each<[why: string, head: string | null, from: string | null, rts: SharedPrinter[]]>([
  ['there is none', null, 'a', []],
  ['it has the fewest closures', 'b', null, [rt('a', 30), rt('b', 10), rt('c', null)]],
  ['it has the job and is not far ahead', 'a', 'a', [rt('a', 30), rt('b', 10)]],
  ['the old head is too far ahead', 'b', 'a', [rt('a', 31), rt('b', 10)]],
  ['the old head prints already, however far ahead', 'a', 'a', [rt('a', 90, open), rt('b', 10)]],
  ['the old head is off', 'b', 'a', [rt('a', 0, off), rt('b', 10)]],
  ['another prints already', 'c', null, [rt('a', 0), rt('b', 1), rt('c', 50, open)]],
  ['the first was left open yesterday', 'b', null, [rt('a', 0, leftOpen), rt('b', 5)]],
  ['all were left open yesterday', 'a', 'b', [rt('a', 0, leftOpen), rt('b', 5, leftOpen)]],
])('begins the day with a printer because %s', (_why, head, from, rts) => {
  expect(pickHead(rts, from)).toBe(head);
});

it.each<[waiting: number, allowed: string[]]>([
  [30, ['a']],
  [300, ['a', 'b']],
  [600, ['a', 'b', 'd']],
])('opens another printer when %i documents would take too long', (waiting, allowed) => {
  const rts = [rt('a', 5, open), rt('b', 6), rt('c', 0, off), rt('d', 7)];
  expect([...allowedRts({ rts, head: 'a', waiting, avgPrintMs: 6000 })]).toEqual(allowed);
});

it('times the last documents only', () => {
  const timer = createPrintTimer(2);
  expect(timer.average()).toBe(6000);
  [90_000, 4000, 5000].forEach(timer.note);
  expect(timer.average()).toBe(4500);
});
