import { houseNow, isHouseTimeSure } from './server-clock';

/**
 * By what to tell how old something is that this device keeps: of its own time and the house's the one that makes it younger.
 * Null until the cloud has told the time in this run: a clock that is days off makes everything old at once.
 */
export const nowForAges = (deviceNowMs: number): number | null =>
  isHouseTimeSure() ? Math.min(deviceNowMs, houseNow().getTime()) : null;
