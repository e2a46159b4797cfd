import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TileDrag, type HeldTile } from './tile-drag';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const SIDE = 100;
const HERE = { x: 0, y: 100 };

/** Three tiles side by side, 250 dp of them in sight, taken at their upper left. */
function openGrid(count: number) {
  const ids = Array.from({ length: count }, (_, index) => `${index}`);
  const scroll = {
    axis: 'y' as const,
    offset: 0,
    wayAt: ({ y }: { y: number }) => (y > 200 ? 1 : 0),
    scrollBy(step: number) {
      const before = scroll.offset;
      scroll.offset = Math.min(before + step, Math.ceil(count / 3) * SIDE - 250);
      return scroll.offset - before;
    },
  };
  const seen = { held: null as HeldTile | null };
  const drag = new TileDrag({ scroll, gap: 0, show: (held) => (seen.held = held), scrolled: () => {} });
  drag.setTiles(ids, 3);
  for (const id of ids) drag.measured(id, { width: SIDE, height: SIDE });
  return { drag, scroll, seen };
}

it.each([
  ['to the end of the next row', '1', 110, 90, ['0', '2', '3', '4', '5', '1']],
  ['back to the start', '4', -110, -90, ['4', '0', '1', '2', '3', '5']],
  ['hardly away from its place', '4', 30, 30, null],
])('a tile dragged %s', (_where, id, x, y, order) => {
  const { drag, seen } = openGrid(6);
  drag.move(id, { x, y }, HERE);
  if (order) expect(seen.held?.order).toEqual(order);
  expect(drag.drop()).toEqual(order);
  expect(seen.held).toBeNull();
});

it('the others make room: one at the end of a row goes to the start of the next', () => {
  const { drag, seen } = openGrid(6);
  drag.move('3', { x: 0, y: -100 }, HERE);
  expect(Object.fromEntries(seen.held!.shifts)).toEqual({
    0: { x: 100, y: 0 },
    1: { x: 100, y: 0 },
    2: { x: -200, y: 100 },
  });
});

it('a tile held at the lower edge gets to places that were out of sight', () => {
  const { drag, scroll } = openGrid(30);
  drag.move('0', { x: 0, y: 210 }, { x: 0, y: 210 });
  vi.advanceTimersByTime(3000);
  expect(scroll.offset).toBe(750);
  expect(drag.drop()!.indexOf('0')).toBeGreaterThan(24);
  vi.advanceTimersByTime(100);
  expect(scroll.offset).toBe(750);
});

it('a tile goes on under the finger when the menu gets another one', () => {
  const { drag } = openGrid(3);
  drag.move('0', { x: 100, y: 0 }, HERE);
  drag.setTiles(['new', '0', '1', '2'], 3);
  drag.move('0', { x: 200, y: 0 }, HERE);
  expect(drag.drop()).toEqual(['1', '2', '0']);
});

it('a tile that is taken off the menu is let go of', () => {
  const { drag, seen } = openGrid(6);
  drag.move('2', { x: 0, y: 100 }, HERE);
  drag.setTiles(['0', '1'], 3);
  expect([seen.held, drag.drop()]).toEqual([null, null]);
});
