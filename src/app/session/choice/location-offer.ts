import { PAYMENT_WRITE_PERMISSION } from '../../../accounts/bar/device-mode';
import { readCardTerminals, readLocationHub, readTerminals } from '../../../store/catalogue/readers/tills';
import type { CatalogCardTerminal, CatalogTerminal, LocationHub } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';
import { hasPermission } from '../../../store/permissions/active-permissions';
import { readSessionMenus, type SessionMenuOption } from '../../../store/session/session-menus';

/** What the chosen location offers to this device, as its catalogue has it. */
export interface LocationOffer {
  tills: readonly CatalogTerminal[];
  menus: readonly SessionMenuOption[];
  cardTerminals: readonly CatalogCardTerminal[];
  hub: LocationHub | null;
  canTakePayments: boolean;
}

const NO_OFFER: LocationOffer = { tills: [], menus: [], cardTerminals: [], hub: null, canTakePayments: false };

export const readLocationOffer = (db: LocalDb, locationId: string | null): LocationOffer =>
  locationId === null
    ? NO_OFFER
    : {
        tills: readTerminals(db, locationId),
        menus: readSessionMenus(db, locationId),
        cardTerminals: readCardTerminals(db, locationId),
        hub: readLocationHub(db, locationId),
        canTakePayments: hasPermission(db, locationId, PAYMENT_WRITE_PERMISSION),
      };
