import type { Fault } from '../../cloud/faults';
import type { Dice } from '../clockwork/dice';
import type { Machine } from '../fiscal/machines';
import type { Device } from '../roaming';
import { HOUSE_CLOCK, MINUTE, SECOND, type Timeline } from '../clockwork/timeline';

/** The time until the house closes, and the luck in it. */
export interface Opening {
  timeline: Timeline;
  dice: Dice;
  closing: number;
}

const TROUBLES: readonly Fault[] = [
  { kind: 'cut' },
  { kind: 'lost' },
  { kind: 'stalled' },
  { kind: 'late', ms: 5 * SECOND },
  { kind: 'late', ms: 50 * SECOND },
  { kind: 'doubled' },
  { kind: 'refused', code: 'THROTTLED' },
  { kind: 'refused', code: 'UNAUTHENTICATED' },
  { kind: 'refused', code: 'INTERNAL_SERVER_ERROR' },
  { kind: 'status', status: 503 },
];

/** How a device's line is for a while. */
const SPELLS = [
  { rate: 0.02, faults: TROUBLES },
  { rate: 0.02, faults: TROUBLES },
  { rate: 0.3, faults: TROUBLES },
  { rate: 1, faults: [{ kind: 'cut' }] },
] as const;

export function changeWeather(opening: Opening, device: Device): void {
  const { timeline, dice, closing } = opening;
  if (timeline.now() >= closing) return device.faults.stop();
  device.faults.atRandom({ ...dice.oneOf(SPELLS), seed: dice.between(1, 2 ** 31) });
  timeline.after(dice.upTo(30) * MINUTE, HOUSE_CLOCK, () => changeWeather(opening, device));
}

/** Half of the clocks are right, and none is off by more than half an hour. */
export const someClockOffMs = (dice: Dice) => (dice.falls(0.5) ? dice.between(-30, 30) * dice.upTo(MINUTE) : 0);

export function changeClock(opening: Opening, device: Device): void {
  const { timeline, dice, closing } = opening;
  timeline.after(dice.between(20, 90) * MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing) return;
    device.setClock(someClockOffMs(dice));
    changeClock(opening, device);
  });
}

/** Now and then an answer of a fiscal printer gets lost, or its paper runs out. */
export function giveTrouble(opening: Opening, machine: Machine): void {
  const { timeline, dice, closing } = opening;
  timeline.after(dice.between(5, 40) * MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing) return;
    if (dice.falls(0.6)) machine.loseNextAnswer();
    else {
      machine.setPaper(false);
      timeline.after(dice.upTo(40) * MINUTE, HOUSE_CLOCK, () => machine.setPaper(true));
    }
    giveTrouble(opening, machine);
  });
}

/** Once an evening nothing in the house reaches the cloud for a while. Answers whether that is now. */
export function cutInternet({ timeline, dice, closing }: Opening): () => boolean {
  const lastsMs = dice.between(5, 40) * MINUTE;
  const from = dice.between(timeline.now(), closing - lastsMs);
  return () => timeline.now() >= from && timeline.now() < from + lastsMs;
}
