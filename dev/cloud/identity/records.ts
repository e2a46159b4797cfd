import type { PushPlatform, SalesChannel } from '../../../src/api/schema-enums';
import type { PermissionKey } from '../../../src/domain/permission-keys';
import { Records } from '../records';

export interface BusinessRecord {
  readonly id: string;
  readonly name: string;
  /** What stands at the head of every fiscal document. */
  readonly emitter: {
    readonly businessName: string;
    readonly vatNumber: string;
    readonly legalStreet: string;
    readonly legalHouseNumber: string | null;
    readonly legalPostalCode: string;
    readonly legalCity: string;
    readonly legalProvince: string;
  } | null;
  /** Basis points, lowest first. */
  readonly vatRates: readonly { readonly basisPoints: number; readonly label: string }[];
}

export interface LocationRecord {
  readonly id: string;
  readonly businessId: string;
  readonly name: string;
  readonly timeZone: string | null;
  readonly profile: {
    readonly logoKey: string | null;
    readonly email: string | null;
    /** Monday is 1, Sunday 7. */
    readonly openingHours: readonly { readonly day: number; readonly ranges: readonly TimeRange[] }[];
  } | null;
  readonly receiptProvider: 'acube_smart_receipt' | 'physical_printer' | null;
  readonly onlineOrders: readonly OnlineOrderChannel[];
  readonly assetFaultReasons: readonly string[];
}

export interface TimeRange {
  readonly start: string;
  readonly end: string;
}

export interface OnlineOrderChannel {
  readonly channel: SalesChannel;
  readonly enabled: boolean;
  readonly paused: boolean;
}

/** Somebody who signs in; the id is the one in the token. */
export interface UserRecord {
  readonly id: string;
  readonly email: string;
  readonly firstName: string | null;
  readonly lastName: string | null;
}

/** What a user may do at one location. Without a grant the location doesn't exist for them. */
export interface GrantRecord {
  readonly id: string;
  readonly userId: string;
  readonly businessId: string;
  readonly locationId: string;
  readonly roleName: string;
  readonly permissions: readonly PermissionKey[];
}

/** Where a user is told things; the id is the device's. */
export interface PushDeviceRecord {
  readonly id: string;
  readonly userId: string;
  readonly token: string;
  readonly platform: PushPlatform;
}

export const identityRecords = () => ({
  businesses: new Records<BusinessRecord>(),
  locations: new Records<LocationRecord>(),
  users: new Records<UserRecord>(),
  grants: new Records<GrantRecord>(),
  pushDevices: new Records<PushDeviceRecord>(),
});
