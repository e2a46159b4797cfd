import { operation } from '../../operation';

export interface ServerUser {
  id: string;
  email: string | null;
  firstName: string | null;
  lastName: string | null;
}

export const MeDocument = operation<{ me: ServerUser }>('query Me', {
  me: { id: true, email: true, firstName: true, lastName: true },
});

export interface ServerBusiness {
  id: string;
  name: string;
}

export const MyBusinessesDocument = operation<{ myBusinesses: ServerBusiness[] }>('query MyBusinesses', {
  myBusinesses: { id: true, name: true },
});

export interface ServerLocation {
  id: string;
  name: string;
  /** An IANA zone name. */
  timeZone: string | null;
}

export const LocationsDocument = operation<{ locations: ServerLocation[] }, { businessId: string }>(
  'query Locations($businessId: ID!)',
  { locations: { $: 'businessId: $businessId', id: true, name: true, timeZone: true } },
);

/** Monday is 1, Sunday 7; a day without ranges is closed. */
export interface ServerOpeningDay {
  day: number;
  ranges: { start: string; end: string }[];
}

export interface LocationProfile {
  logoKey: string | null;
  email: string | null;
  openingHours: ServerOpeningDay[];
}

export const PosLocationLogoDocument = operation<
  { storefrontLocation: { id: string; profile: LocationProfile | null } | null },
  { id: string }
>('query PosLocationLogo($id: ID!)', {
  storefrontLocation: {
    $: 'id: $id',
    id: true,
    profile: { logoKey: true, email: true, openingHours: { day: true, ranges: { start: true, end: true } } },
  },
});

export const PosAccessDocument = operation<{ myPermissions: string[] }, { businessId: string }>(
  'query PosAccess($businessId: ID!)',
  { myPermissions: { $: 'businessId: $businessId' } },
);

export const PosKnownPermissionKeysDocument = operation<{ knownPermissionKeys: string[] }>(
  'query PosKnownPermissionKeys',
  { knownPermissionKeys: true },
);

export interface TillAccountAnswer {
  me: Pick<ServerUser, 'id' | 'firstName' | 'lastName'>;
  myBusinesses: { id: string; myRoleName: string | null }[];
  myPermissions: string[];
}

export const PosTillAccountDocument = operation<TillAccountAnswer, { businessId: string }>(
  'query PosTillAccount($businessId: ID!)',
  {
    me: { id: true, firstName: true, lastName: true },
    myBusinesses: { id: true, myRoleName: true },
    myPermissions: { $: 'businessId: $businessId' },
  },
);
