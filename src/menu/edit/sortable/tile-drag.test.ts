import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScrollPlace } from './scroll-place';
import { TileDrag, type HeldTile } from './tile-drag';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const SIDE = 100;

/** Three tiles side by side, 250 dp of them in sight. */
function openGrid(count: number) {
  const ids = Array.from({ length: count }, (_, index) => `${index}`);
  const scroll = new ScrollPlace('y', () => {});
  Object.assign(scroll, { size: 250, length: Math.ceil(count / 3) * SIDE });
  const seen = { held: null as HeldTile | null };
  const drag = new TileDrag({ scroll, start: () => 0, show: (held) => (seen.held = held), scrolled: () => {} });
  drag.setTiles(ids);
  for (const [index, id] of ids.entries()) {
    drag.measured(id, { x: (index % 3) * SIDE, y: Math.floor(index / 3) * SIDE, width: SIDE, height: SIDE });
  }
  return { drag, scroll, seen };
}

it.each([
  ['to the end of the next row', '1', 110, 90, ['0', '2', '3', '4', '5', '1']],
  ['back to the start', '4', -110, -90, ['4', '0', '1', '2', '3', '5']],
  ['hardly away from its place', '4', 30, 30, null],
])('a tile dragged %s', (_where, id, x, y, order) => {
  const { drag, seen } = openGrid(6);
  drag.move(id, x, y);
  if (order) expect(seen.held?.order).toEqual(order);
  expect(drag.drop()).toEqual(order);
  expect(seen.held).toBeNull();
});

it('the others make room: one at the end of a row goes to the start of the next', () => {
  const { drag, seen } = openGrid(6);
  drag.move('3', 0, -100);
  expect(Object.fromEntries(seen.held!.shifts)).toEqual({
    0: { x: 100, y: 0 },
    1: { x: 100, y: 0 },
    2: { x: -200, y: 100 },
  });
});

it('a tile held at the lower edge gets to places that were out of sight', () => {
  const { drag, scroll } = openGrid(30);
  drag.move('0', 0, 140);
  vi.advanceTimersByTime(3000);
  expect(scroll.offset).toBe(750);
  expect(drag.drop()!.indexOf('0')).toBeGreaterThan(24);
  vi.advanceTimersByTime(100);
  expect(scroll.offset).toBe(750);
});

it('a tile that is taken off the menu is let go of', () => {
  const { drag, seen } = openGrid(6);
  drag.move('2', 0, 100);
  drag.setTiles(['0', '1']);
  expect([seen.held, drag.drop()]).toEqual([null, null]);
});
