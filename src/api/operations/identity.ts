import { graphql } from '../graphql-executor';

export interface ServerUser {
  id: string;
  email: string | null;
  firstName: string | null;
  lastName: string | null;
}

export const MeDocument = graphql<{ me: ServerUser }>(`
  query Me {
    me {
      id
      email
      firstName
      lastName
    }
  }
`);

export interface ServerBusiness {
  id: string;
  name: string;
}

export const MyBusinessesDocument = graphql<{ myBusinesses: ServerBusiness[] }>(`
  query MyBusinesses {
    myBusinesses {
      id
      name
    }
  }
`);

export interface ServerLocation {
  id: string;
  name: string;
  /** An IANA zone name. */
  timeZone: string | null;
}

export const LocationsDocument = graphql<{ locations: ServerLocation[] }, { businessId: string }>(`
  query Locations($businessId: ID!) {
    locations(businessId: $businessId) {
      id
      name
      timeZone
    }
  }
`);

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

export const PosLocationLogoDocument = graphql<
  { storefrontLocation: { id: string; profile: LocationProfile | null } | null },
  { id: string }
>(`
  query PosLocationLogo($id: ID!) {
    storefrontLocation(id: $id) {
      id
      profile {
        logoKey
        email
        openingHours {
          day
          ranges {
            start
            end
          }
        }
      }
    }
  }
`);

export const PosAccessDocument = graphql<{ myPermissions: string[] }, { businessId: string }>(`
  query PosAccess($businessId: ID!) {
    myPermissions(businessId: $businessId)
  }
`);

export const PosKnownPermissionKeysDocument = graphql<{ knownPermissionKeys: string[] }>(`
  query PosKnownPermissionKeys {
    knownPermissionKeys
  }
`);

export interface TillAccountAnswer {
  me: Pick<ServerUser, 'id' | 'firstName' | 'lastName'>;
  myBusinesses: { id: string; myRoleName: string | null }[];
  myPermissions: string[];
}

export const PosTillAccountDocument = graphql<TillAccountAnswer, { businessId: string }>(`
  query PosTillAccount($businessId: ID!) {
    me {
      id
      firstName
      lastName
    }
    myBusinesses {
      id
      myRoleName
    }
    myPermissions(businessId: $businessId)
  }
`);
