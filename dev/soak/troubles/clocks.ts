import { DAY, HOUR, HOUSE_CLOCK, MINUTE } from '../clockwork/timeline';
import type { Opening } from '../lines/weather';
import type { Device } from '../roaming';

/** Somebody took the clock for another zone's, or typed a wrong day. */
const MISTAKES = [-10 * DAY, -3 * HOUR, 3 * HOUR, 10 * DAY];

/** A device's clock goes wrong by hours or days in the middle of service, and is put right some time later. */
export function misleadClock(opening: Opening, device: Pick<Device, 'setClock'>): void {
  const { timeline, dice, closing } = opening;
  timeline.after(dice.between(5, 90) * MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing) return;
    device.setClock(dice.oneOf(MISTAKES));
    timeline.after(dice.upTo(90) * MINUTE, HOUSE_CLOCK, () => device.setClock(0));
    misleadClock(opening, device);
  });
}
