/** Where the device was, and when. */
export interface GeoFix {
  latitude: number;
  longitude: number;
  accuracyM: number | null;
  /** Whether an app on the device had made the position up; null where nobody can tell. */
  mocked: boolean | null;
  at: string;
}

/** Asks for the permission if need be. Null after the time limit, and wherever there is no position to be had. */
export type CurrentFix = (limitMs: number) => Promise<GeoFix | null>;
