import { fixWithin } from './fix-within';
import type { CurrentFix } from './position';

/** Not through Expo, which takes whatever position the browser remembers, however old. */
const locate = () =>
  new Promise<GeolocationPosition>((found, failed) => navigator.geolocation.getCurrentPosition(found, failed));

export const currentFix: CurrentFix = (limitMs) => fixWithin(limitMs, locate);
