import type { Clock } from './clock';
import type { UserRecord } from './identity/records';
import type { CloudState } from './state';

export type CloudEvent = 'orderUpdated' | 'reservationUpdated' | 'tableUpdated' | 'workReportSent';

/** One call to the cloud: who asks, from where, and what the answer is made of. */
export interface CloudContext {
  state: CloudState;
  clock: Clock;
  /** The instant of a change: later than every one given before. */
  nextInstant(): string;
  /** Tells the subscribers of a location, once the call has succeeded as a whole. */
  publish(event: CloudEvent, locationId: string, payload: object): void;
  /** Whose rights count: who signed the call, or the one on whose behalf a till forwards it. */
  user: UserRecord;
  /** Who says that it was `user`, where nothing else does: they need the same rights. */
  forwardedBy: UserRecord | null;
  /** When `user` last gave their password, as far as the call proves it ("x-reauth-token"). */
  passwordGivenAt: number | null;
  /** The location named beside the question ("x-location-id"). */
  locationId: string | null;
  /** The till that asks; for a handheld, the till it belongs to. */
  terminalId: string | null;
  /** The handheld that asks. */
  deviceId: string | null;
  commandId: string | null;
  /** Where the caller reaches the cloud. */
  origin: string;
}
