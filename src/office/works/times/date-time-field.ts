import { instantToWallClock, wallClockToInstant } from '../../../domain/time/wall-clock';

/** A date-time field shows and takes the time of the device's own clock, wherever the location is. */
const deviceTimeZone = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;

export const toDateTimeLocalValue = (instant: Date | number | string | null | undefined) =>
  instantToWallClock(instant, deviceTimeZone());

export const fromDateTimeLocalValue = (text: string) => wallClockToInstant(text, deviceTimeZone());
