import type { PermissionKey } from '../../../domain/permission-keys';
import { type AnswerOf, listOf, number, orNull, text, textOrNull, value } from '../../fields-of';
import { operation } from '../../operation';

const USER = { id: text, email: textOrNull, firstName: textOrNull, lastName: textOrNull };

export const MeDocument = operation('query Me')({ me: USER });

export const MyBusinessesDocument = operation('query MyBusinesses')({ myBusinesses: listOf({ id: text, name: text }) });

export const LocationsDocument = operation<{ businessId: string }>('query Locations($businessId: ID!)')({
  locations: listOf({
    $: 'businessId: $businessId',
    id: text,
    name: text,
    /** An IANA zone name. */
    timeZone: textOrNull,
  }),
});

const LOCATION_PROFILE = {
  logoKey: textOrNull,
  email: textOrNull,
  /** Monday is 1, Sunday 7; a day without ranges is closed. */
  openingHours: listOf({ day: number, ranges: listOf({ start: text, end: text }) }),
};

export const PosLocationLogoDocument = operation<{ id: string }>('query PosLocationLogo($id: ID!)')({
  storefrontLocation: orNull({ $: 'id: $id', id: text, profile: orNull(LOCATION_PROFILE) }),
});

export const PosAccessDocument = operation<{ businessId: string }>('query PosAccess($businessId: ID!)')({
  myPermissions: value<PermissionKey[]>({ $: 'businessId: $businessId' }),
});

export const PosKnownPermissionKeysDocument = operation('query PosKnownPermissionKeys')({
  knownPermissionKeys: listOf(text),
});

const TILL_ACCOUNT = {
  me: { id: text, firstName: textOrNull, lastName: textOrNull },
  myBusinesses: listOf({ id: text, myRoleName: textOrNull }),
  myPermissions: value<PermissionKey[]>({ $: 'businessId: $businessId' }),
};
export interface TillAccountAnswer extends AnswerOf<typeof TILL_ACCOUNT> {}

export const PosTillAccountDocument = operation<{ businessId: string }>('query PosTillAccount($businessId: ID!)')(
  TILL_ACCOUNT,
);
