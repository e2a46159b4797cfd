import type { BusinessAccess } from '../../../accounts/access/business-access';
import { defaultMotherTerminalId, initialTillTerminalId, savedMotherId } from '../../../accounts/bar/device-mode';
import type { LocalDb } from '../../../store/local-db';
import { sessionBusinesses, sessionLocations } from '../../../store/session/known-places';
import { readSessionMemory, type SessionMemory } from '../../../store/session/session-memory';
import { readSelectedCardTerminalPosId, type DeviceMode } from '../../../store/settings/session-choice';
import type { KnownBusiness, KnownLocation } from '../../../store/settings/session-identity';
import type { CatalogueOutcome } from './automatic-choice';
import { LOCATION_GONE_REASON } from './blocked-reasons';
import { readLocationOffer, type LocationOffer } from './location-offer';

export type ChoiceSection = 'business' | 'location' | 'till' | 'mother' | 'menu' | 'card';

/** What the session screen offers, and what is chosen of it. */
export interface SessionChoice {
  online: boolean;
  message: string | null;
  businesses: readonly KnownBusiness[];
  businessId: string | null;
  locations: readonly KnownLocation[];
  locationId: string | null;
  /** The saved location no longer exists. */
  locationGone: boolean;
  savedLocationId: string | null;
  savedTerminalId: string | null;
  savedMode: DeviceMode;
  catalogue: CatalogueOutcome;
  offer: LocationOffer;
  tillId: string | null;
  /** The till that this device serves when it is a handheld. */
  motherId: string | null;
  menuId: string | null;
  savedPosId: string | null;
  handheldChosen: boolean;
  access: BusinessAccess | null;
  open: Record<ChoiceSection, boolean>;
}

/** What the cloud had to say about where this device works. */
export interface CloudNews {
  /** The user's businesses and locations were just read. */
  rosterIsFresh: boolean;
  online: boolean;
  catalogue: CatalogueOutcome;
  message: string | null;
  locationId: string | null;
  locationGone: boolean;
  access: BusinessAccess | null;
}

/** The choices as they stand before anybody touches them: what was saved, else what there is only one of. */
export function choiceFrom(db: LocalDb, news: CloudNews): SessionChoice {
  const memory = readSessionMemory(db);
  const { locationId, locationGone } = news;
  const businesses = sessionBusinesses(memory.businesses, memory.businessId);
  const locations = sessionLocations(memory.locations, locationId, news.rosterIsFresh);
  const offer = readLocationOffer(db, locationId);
  const menuId = listed(offer.menus, memory.savedMenuId) ?? onlyOne(offer.menus);
  return {
    online: news.online,
    message: locationGone ? LOCATION_GONE_REASON : news.message,
    businesses,
    businessId: memory.businessId,
    locations,
    locationId,
    locationGone,
    savedLocationId: locationGone ? null : memory.savedLocationId,
    savedTerminalId: memory.savedTerminalId,
    savedMode: memory.savedMode,
    catalogue: news.catalogue,
    offer,
    tillId: initialTillTerminalId(offer.tills, memory.savedTerminalId, memory.savedMode),
    motherId: proposedMother(offer, memory),
    menuId,
    savedPosId: readSelectedCardTerminalPosId(db),
    handheldChosen: memory.handheldChosen,
    access: news.access,
    open: {
      business: memory.businessId === null && businesses.length > 1,
      location: locationGone || (memory.savedLocationId === null && locations.length > 1),
      till: offer.tills.length > 1,
      mother: false,
      menu: memory.savedMenuId === null && offer.menus.length > 1,
      card: offer.cardTerminals.length > 1,
    },
  };
}

export const proposedMother = (
  { tills, hub }: LocationOffer,
  { savedTerminalId, savedMode }: Pick<SessionMemory, 'savedTerminalId' | 'savedMode'>,
): string | null =>
  defaultMotherTerminalId(tills, {
    savedMotherId: savedMotherId(savedTerminalId, savedMode),
    orderTicketHubTerminalId: hub?.orderTicketHubTerminalId ?? null,
  });

type Listed = readonly { id: string }[];
export const onlyOne = (list: Listed): string | null => (list.length === 1 ? list[0]!.id : null);
const listed = (list: Listed, id: string | null) => list.find((one) => one.id === id)?.id ?? null;
