import type { BusinessAccess } from '../../../accounts/access/business-access';
import { canUseTill } from '../../../accounts/access/till-access';
import { canUseWork } from '../../../accounts/access/work-menu';
import { resolveDeviceMode } from '../../../accounts/bar/device-mode';
import type { CatalogTerminal } from '../../../store/catalogue/records';
import type { SessionMenuOption } from '../../../store/session/session-menus';
import type { TillSession } from '../../../store/session/till-session';
import { sessionShortcut, type SessionShortcut } from './automatic-choice';
import { confirmBlockedReason, PERMISSIONS_WAIT_REASON } from './blocked-reasons';
import { cardTerminalRow, type CardTerminalRow } from './card-terminal';
import { isHubOnlyTill } from './hub-choice';
import type { SessionChoice } from './session-choice';

/** What is under way while somebody chooses. */
export interface ChoiceProgress {
  /** The tills of the chosen location are on their way, or no location of a new business is chosen yet. */
  tillsAwaited: boolean;
  /** The device is being moved to another business, which deletes its saved till. */
  moving: boolean;
  awaitingPermissions: boolean;
  /** The operator wants another till than the saved one. */
  switchedAway: boolean;
}

/** What follows from the choices made so far. */
export interface ChoiceView {
  /** What there is to choose from is about to change. */
  tillsLoading: boolean;
  handheld: boolean;
  /** The till that this device would be, or serve. */
  terminal: CatalogTerminal | null;
  menu: SessionMenuOption | null;
  /** It only prints for the others. */
  hubOnly: boolean;
  cardRow: CardTerminalRow;
  /** Why there is nothing to confirm yet. */
  confirmReason: string | null;
  /** Nothing can be chosen before the cloud has said what there is. */
  needsCloud: boolean;
  /** Where the user can work, though not with a till. */
  noTillAt: { locationId: string; access: BusinessAccess } | null;
  workAccess: BusinessAccess | null;
  /** The saved session can be taken up again as it was. */
  resumes: boolean;
  /** What confirming would open. */
  session: TillSession | null;
}

export function viewOf(choice: SessionChoice & ChoiceProgress): ChoiceView {
  const { offer, locationId, access } = choice;
  const handheld = isHandheld(choice);
  const till = offer.tills.find(({ id }) => id === choice.tillId) ?? null;
  const terminal = handheld ? (offer.tills.find(({ id }) => id === choice.motherId) ?? null) : till;
  const hubOnly = isHubOnlyTill({ handheld, terminalId: choice.tillId, hub: offer.hub });
  const menu = offer.menus.find(({ id }) => id === choice.menuId) ?? (hubOnly ? offer.menus[0] : null) ?? null;
  const missing = missingFor(choice, terminal, menu);
  const noTillAt = noTillPlace(choice);
  return {
    tillsLoading: areTillsLoading(choice),
    handheld,
    terminal,
    menu,
    hubOnly,
    cardRow: cardTerminalRow({ till, cardTerminals: offer.cardTerminals, savedPosId: choice.savedPosId }),
    confirmReason: choice.awaitingPermissions && !areTillsLoading(choice) ? PERMISSIONS_WAIT_REASON : missing,
    needsCloud: needsCloud(choice),
    noTillAt,
    workAccess: access && canUseWork(access.access) ? access : null,
    resumes: isSavedChoice(choice, terminal, handheld) && !choice.switchedAway && missing === null && noTillAt === null,
    session:
      locationId && terminal && menu
        ? { locationId, terminalId: terminal.id, menuId: menu.id, ...(handheld && { handheld }) }
        : null,
  };
}

export const isSavedChoice = (
  { savedLocationId, savedTerminalId, savedMode, locationId }: SessionChoice,
  terminal: CatalogTerminal | null,
  handheld: boolean,
): boolean =>
  savedLocationId !== null &&
  savedLocationId === locationId &&
  savedTerminalId === terminal?.id &&
  handheld === (savedMode === 'handheld');

const isHandheld = ({ offer, handheldChosen }: Pick<SessionChoice, 'offer' | 'handheldChosen'>): boolean =>
  resolveDeviceMode({ canTakePayments: offer.canTakePayments, handheldChosen }) === 'handheld';

const areTillsLoading = ({ tillsAwaited, moving }: ChoiceProgress) => tillsAwaited || moving;

function missingFor(
  choice: SessionChoice & ChoiceProgress,
  terminal: CatalogTerminal | null,
  menu: SessionMenuOption | null,
): string | null {
  if (areTillsLoading(choice)) return 'Caricamento casse…';
  const { locationGone, locationId, locations, offer } = choice;
  return confirmBlockedReason({
    online: hasAnswered(choice),
    locationGone,
    locationId,
    locationCount: locations.length,
    terminalId: terminal?.id ?? null,
    terminalCount: offer.tills.length,
    menuId: menu?.id ?? null,
    menuCount: offer.menus.length,
  });
}

/** Of a place whose catalogue hasn't come, nobody can say that it has no tills. */
const hasAnswered = ({ online, catalogue }: SessionChoice): boolean => online && catalogue !== 'failed';

function needsCloud(choice: SessionChoice & ChoiceProgress): boolean {
  const { locationId, locations, offer } = choice;
  if (hasAnswered(choice) || areTillsLoading(choice)) return false;
  return locations.length === 0 || (locationId !== null && (offer.tills.length === 0 || offer.menus.length === 0));
}

const tillForbidden = ({ access }: Pick<SessionChoice, 'access'>) => access !== null && !canUseTill(access.access);

function noTillPlace(choice: SessionChoice & ChoiceProgress): ChoiceView['noTillAt'] {
  const { access, locationId, offer } = choice;
  if (access === null || locationId === null || areTillsLoading(choice) || choice.locationGone) return null;
  // Tills that only haven't arrived yet are no reason to work without one.
  const hasNoTill = choice.catalogue === 'applied' && offer.tills.length === 0;
  return tillForbidden(choice) || hasNoTill ? { locationId, access } : null;
}

/** What opens without anybody being asked. */
export function shortcutOf(choice: SessionChoice & ChoiceProgress, { cardRow }: ChoiceView): SessionShortcut {
  const ids = (list: readonly { id: string }[]) => list.map(({ id }) => id);
  return sessionShortcut({
    catalogue: choice.catalogue,
    businessCount: choice.businesses.length,
    locationIds: ids(choice.locations),
    terminalIds: ids(choice.offer.tills),
    menuIds: ids(choice.offer.menus),
    handheld: isHandheld(choice),
    cardChoiceOpen:
      cardRow.kind === 'device' && cardRow.choice.terminal === null && choice.offer.cardTerminals.length > 1,
    tillUsable: !tillForbidden(choice),
  });
}
