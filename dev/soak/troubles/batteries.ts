import { HOUSE_CLOCK, HOUR, MINUTE, SECOND } from '../clockwork/timeline';
import type { Opening } from '../lines/weather';
import type { Till } from '../till';

/**
 * Once in a while a till's battery is empty, and somebody finds the charger an hour later; or nobody has charged it since
 * yesterday, and it misses the whole evening.
 */
export function emptyBattery({ timeline, dice, closing }: Opening, till: Pick<Till, 'goDark'>): void {
  if (!dice.falls(0.3)) return;
  const isForgotten = dice.falls(0.2);
  const soon = isForgotten ? SECOND : dice.between(0, closing - timeline.now());
  timeline.after(soon, HOUSE_CLOCK, () => {
    const latest = closing + HOUR - timeline.now();
    till.goDark(isForgotten ? latest : Math.min(dice.between(10, 150) * MINUTE, latest));
  });
}
