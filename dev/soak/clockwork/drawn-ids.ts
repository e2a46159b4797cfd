import { drawRandomBytesFrom } from '../../../src/platform/random/index.node';
import { newId } from '../../../src/platform/random/new-id';
import type { Dice } from './dice';

/** All ids that the tills make from now on come from the dice. */
export function drawIdsFrom(dice: Dice): void {
  let isDrawn = false;
  drawRandomBytesFrom((length) => {
    isDrawn = true;
    return Uint8Array.from({ length }, () => dice.between(0, 255));
  });
  // Some were drawn before, and are still in stock.
  while (!isDrawn) newId();
}
