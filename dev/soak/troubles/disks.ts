import type { FailingDisk } from '../../../src/store/db/failing-disk-fixture';
import { HOUSE_CLOCK, MINUTE, SECOND } from '../clockwork/timeline';
import type { Opening } from '../lines/weather';

const WRITES = /^\s*(INSERT|UPDATE|DELETE)/i;

/** Now and then some statements fail, and sometimes there is no room left until somebody has deleted their videos. */
export function spoilDisk(opening: Opening, disk: FailingDisk): void {
  const { timeline, dice, closing } = opening;
  timeline.after(dice.between(1, 10) * MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing) return disk.clear();
    if (dice.falls(0.8)) disk.failNext(dice.between(1, 4), dice.oneOf([/./, WRITES]));
    else {
      disk.fill();
      timeline.after(dice.upTo(5 * 60) * SECOND, HOUSE_CLOCK, () => disk.clear());
    }
    spoilDisk(opening, disk);
  });
}
