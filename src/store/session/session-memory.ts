import type { LocalDb } from '../local-db';
import {
  readDeviceMode,
  readHandheldChosen,
  readSelectedLocationId,
  readSelectedMenuId,
  readSelectedTerminalId,
  type DeviceMode,
} from '../settings/session-choice';
import {
  readBusinessId,
  readKnownBusinesses,
  readKnownLocations,
  type KnownBusiness,
  type KnownLocation,
} from '../settings/session-identity';

/** What the device remembers of its last choice, and what it can choose from without the network. */
export interface SessionMemory {
  savedMode: DeviceMode;
  /** Somebody wants a handheld here, though the device could be a till. */
  handheldChosen: boolean;
  businessId: string | null;
  businesses: readonly KnownBusiness[];
  locations: readonly KnownLocation[];
  savedLocationId: string | null;
  savedTerminalId: string | null;
  savedMenuId: string | null;
}

export const readSessionMemory = (db: LocalDb): SessionMemory => ({
  savedMode: readDeviceMode(db),
  handheldChosen: readHandheldChosen(db),
  businessId: readBusinessId(db),
  businesses: readKnownBusinesses(db),
  locations: readKnownLocations(db),
  savedLocationId: readSelectedLocationId(db),
  savedTerminalId: readSelectedTerminalId(db),
  savedMenuId: readSelectedMenuId(db),
});
