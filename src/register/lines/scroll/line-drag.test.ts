import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LineDrag, type LiftedRow } from './line-drag';
import { RowPlaces } from './row-places';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const HEIGHT = 50;

/** A list of rows of one height, of which 300 dp are in sight and the first can't be moved. */
function openList(count: number, scrollTop = 0) {
  const ids = Array.from({ length: count }, (_, index) => `${index}`);
  const places = new RowPlaces(300);
  places.inSight(300, scrollTop);
  for (const id of ids) places.measured(id, HEIGHT);
  const seen = { lifted: null as LiftedRow | null };
  const drag = new LineDrag({
    places,
    scrollTo: (top) => places.inSight(300, Math.min(top, count * HEIGHT - 300)),
    show: (lifted) => (seen.lifted = lifted),
  });
  drag.setRows(ids, ids.slice(1));
  return { drag, places, seen };
}

it.each([
  [60, ['1', '3', '2', '4', '5'], 200],
  [-200, ['2', '1', '3', '4', '5'], 50],
  [20, null, 150],
  [900, ['1', '3', '4', '5', '2'], 300],
])('a row dropped %i dp away leaves the lines as %o', (dy, sequence, markAt) => {
  const { drag, seen } = openList(6);
  drag.move('2', dy);
  expect(seen.lifted).toEqual({ id: '2', top: 100, height: HEIGHT, markAt });
  expect(drag.drop()).toEqual(sequence);
  expect(seen.lifted).toBeNull();
});

it('a row held at an edge scrolls the list to its end, and goes there', () => {
  const { drag, places } = openList(20);
  drag.move('2', 190);
  vi.advanceTimersByTime(160);
  expect(places.scrollTop).toBe(120);
  vi.advanceTimersByTime(2000);
  expect(places.scrollTop).toBe(700);
  expect(drag.drop()?.at(-1)).toBe('2');
  vi.advanceTimersByTime(2000);
  expect(places.scrollTop).toBe(700);
});

it('a finger that rests on a handle drags nothing, nor does one whose row was taken away', () => {
  const { drag, seen } = openList(6);
  drag.move('2', 3);
  expect(drag.isMoving).toBe(false);
  drag.move('2', 60);
  drag.setRows(['0', '1'], ['1']);
  expect([drag.isMoving, drag.drop(), seen.lifted]).toEqual([false, null, null]);
});

it('draws what is in sight, the row under the finger, and the last lines of a list that opens', () => {
  const { places } = openList(100, 2000);
  const ids = Array.from({ length: 100 }, (_, index) => `${index}`);
  const { first, end, above, below } = places.windowOf(ids, null);
  expect(first).toBeLessThan(40);
  expect(end).toBeGreaterThan(46);
  expect(end - first).toBeLessThan(24);
  expect(above + (end - first) * HEIGHT + below).toBe(100 * HEIGHT);
  expect(places.windowOf(ids, '70').end).toBeGreaterThan(70);
  expect(new RowPlaces(300).windowOf(ids, null)).toMatchObject({ end: 100, below: 0 });
});
