import { dayText, wallTimeAt } from './time-zone';
import type { Instant } from './time-zone';

let zone = 'Europe/Rome';

/** A device works in one house at a time, and shows what the clocks there show, wherever it was set up. */
export const setHouseZone = (timeZone: string): void => {
  zone = timeZone;
};

export const houseZone = (): string => zone;

/** What the house's clock and calendar show, to be read with the UTC fields of the date. */
export const houseWall = (instant: Instant): Date => new Date(wallTimeAt(instant, zone));

/** "2026-03-07" on the house's calendar. */
export const houseDay = (instant: Instant): string => dayText(wallTimeAt(instant, zone));
