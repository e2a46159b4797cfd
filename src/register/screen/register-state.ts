import type { CheckoutOpened } from '../../checkout/dialog/checkout-opened';
import type { KeypadMode } from '../../domain/register/keypad';
import type { RegisterLayout } from '../../domain/register/layout/register-layout';
import type { LocalDb } from '../../store/local-db';
import type { SessionMenuOption } from '../../store/session/session-menus';
import { readMenuInForce } from '../../store/session/menu-in-force';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { CallerToServe } from '../../ui/routes/route-params';
import { readRegisterLayout } from '../layouts/configured/read-register-layout';
import type { Explanation, RegisterDialog } from './register-dialog';
import { readSnapshot, type RegisterSnapshot } from './register-snapshot';

export interface RegisterState {
  /** Grows whenever another order comes to the front. */
  visit: number;
  snapshot: RegisterSnapshot;
  /** The one in force, which the till sells from. Read anew with the catalogue, so that it also tells drawings of before and after apart. */
  menu: SessionMenuOption | null;
  /** False while the counter waits for its next order, which nobody has begun. */
  hasOrder: boolean;
  heldPaidCents: number | null;
  /** The last thing that didn't work. */
  failure: string | null;
  keypadMode: KeypadMode | null;
  /** The register as the business arranged it; null for the till's own. */
  ownLayout: RegisterLayout | null;
  /** On a narrow screen, what the lower half shows: "menu", "keypad" or a tab that the business made. */
  tab: string;
  /** The marker of the course that new lines join. */
  activeCourseId: string | null;
  dialog: RegisterDialog | null;
  explained: Explanation | null;
  checkout: CheckoutOpened | null;
}

/** What belongs to one order alone. */
export const NOTHING_BEGUN = {
  failure: null,
  keypadMode: null,
  activeCourseId: null,
  dialog: null,
  explained: null,
} satisfies Partial<RegisterState>;

export function firstState(db: LocalDb, orderId: string | null, caller?: CallerToServe): RegisterState {
  const snapshot = readSnapshot(db, orderId ?? '', caller);
  return {
    ...NOTHING_BEGUN,
    visit: 0,
    snapshot,
    ownLayout: layoutFor(db, snapshot, null),
    menu: readMenuInForce(db),
    hasOrder: orderId !== null,
    heldPaidCents: null,
    tab: 'menu',
    checkout: null,
  };
}

export const locationOf = (db: LocalDb, { order }: RegisterSnapshot) => order?.locationId ?? readSelectedLocationId(db);

/** The layout as it is stored now; the same record as before for as long as it says the same, so that nothing is redrawn. */
export function layoutFor(db: LocalDb, snapshot: RegisterSnapshot, held: RegisterLayout | null): RegisterLayout | null {
  const locationId = locationOf(db, snapshot);
  const stored = locationId === null ? null : readRegisterLayout(db, locationId);
  return JSON.stringify(stored) === JSON.stringify(held) ? held : stored;
}
