import { expect, it } from 'vitest';
import { SteadyPick } from './steady-pick';

it('sells nothing to a finger whose tile has changed under it', () => {
  const sold: string[] = [];
  const grid = new SteadyPick((productId) => sold.push(productId));
  const touch = grid.touches as Record<'onTouchStart' | 'onTouchEnd', () => void>;

  touch.onTouchStart();
  touch.onTouchEnd();
  grid.tilesChanged();
  grid.pick('from the keyboard');
  touch.onTouchStart();
  grid.tilesChanged();
  touch.onTouchEnd();
  grid.pick('slipped');
  touch.onTouchStart();
  grid.pick('next');
  expect(sold).toEqual(['from the keyboard', 'next']);
});
