import type { GeoFix } from './position';

/** What the browser and Android both tell of a position. */
interface Located {
  coords: { latitude: number; longitude: number; accuracy: number | null };
  mocked?: boolean;
  timestamp: number;
}

/** A position that comes too late, or not at all, is none. */
export function fixWithin(limitMs: number, locate: () => Promise<Located>): Promise<GeoFix | null> {
  return new Promise((settle) => {
    const timer = setTimeout(() => settle(null), limitMs);
    locate()
      .then(fixOf)
      .catch(() => null)
      .then((fix) => {
        clearTimeout(timer);
        settle(fix);
      });
  });
}

const fixOf = ({ coords: { latitude, longitude, accuracy }, mocked, timestamp }: Located): GeoFix => ({
  latitude,
  longitude,
  accuracyM: accuracy,
  mocked: mocked ?? null,
  at: new Date(timestamp).toISOString(),
});
