import { dayText, wallTimeAt, type Instant } from './time-zone';

let zone = 'Europe/Rome';

/** A device works in one house at a time, and shows what the clocks there show, wherever it was set up. */
export const setHouseZone = (timeZone: string): void => {
  zone = timeZone;
};

export const houseZone = (): string => zone;

/** A time that nobody can read spoils its own line, and not the page or the sheet that it stands on. */
const isReadable = (instant: Instant): boolean => !Number.isNaN(Number(instant));

/** What the house's clock and calendar show, to be read with the UTC fields of the date. */
export const houseWall = (instant: Instant): Date => new Date(isReadable(instant) ? wallTimeAt(instant, zone) : NaN);

/** "2026-03-07" on the house's calendar; empty when the instant is none. */
export const houseDay = (instant: Instant): string => (isReadable(instant) ? dayText(wallTimeAt(instant, zone)) : '');
