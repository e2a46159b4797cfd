import { HOUSE_CLOCK, HOUR, MINUTE } from '../clockwork/timeline';
import type { Opening } from '../lines/weather';
import type { Till } from '../till';

/** Once in a while a till's battery is empty, and somebody finds the charger an hour later. */
export function emptyBattery({ timeline, dice, closing }: Opening, till: Pick<Till, 'goDark'>): void {
  if (!dice.falls(0.3)) return;
  timeline.after(dice.between(0, closing - timeline.now()), HOUSE_CLOCK, () => {
    const latest = closing + HOUR - timeline.now();
    till.goDark(Math.min(dice.between(10, 150) * MINUTE, latest));
  });
}
