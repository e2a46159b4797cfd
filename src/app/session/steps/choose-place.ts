import { loadAccess } from '../../../accounts/access/business-access';
import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import { graphqlExecutor } from '../../../api/execute-graphql';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { selectSessionBusiness } from '../../../store/identity/session-identity-refresh';
import { readLocationOffer, type LocationOffer } from '../choice/location-offer';
import { choiceFrom, onlyOne, proposedMother } from '../choice/session-choice';
import { endForgottenSession } from '../opened/objections';
import { visitLocation } from './ask-cloud';
import type { SessionChooser } from './session-chooser';

const NEVER_CHOSEN = { savedTerminalId: null, savedMode: 'till' } as const;

/** Its tills and menus show once the cloud has answered, or can't: those of the location before would be the wrong ones. */
export async function chooseLocation(chooser: SessionChooser, locationId: string): Promise<void> {
  const { db, devices } = chooser;
  const { businessId } = chooser.state;
  chooser.set({ locationId, locationGone: false, message: null, tillId: null, tillsAwaited: true });
  const visit = await visitLocation(db, locationId, businessId, devices);
  if (visit.catalogue === 'failed') log.warn('sessione: catalogo della sede non aggiornato', visit.message);
  // Another location may have been chosen meanwhile.
  if (chooser.state.locationId !== locationId) return;

  const offer = readLocationOffer(db, locationId);
  chooser.set({
    offer,
    access: visit.access ?? chooser.state.access,
    catalogue: visit.catalogue,
    message: visit.message,
    tillsAwaited: false,
    tillId: onlyOne(offer.tills),
    motherId: proposedMother(offer, NEVER_CHOSEN),
    menuId: onlyOne(offer.menus),
    open: {
      ...chooser.state.open,
      location: false,
      till: offer.tills.length > 1,
      menu: offer.menus.length > 1,
      card: offer.cardTerminals.length > 1,
    },
  });
}

/**
 * Moves the device to another business. However long the cloud takes, nothing can be opened until it has answered: the
 * move deletes the saved till, which may not happen under a till at work.
 */
export async function chooseBusiness(chooser: SessionChooser, businessId: string): Promise<void> {
  const { db, state } = chooser;
  if (businessId === state.businessId) {
    chooser.set({ open: { ...state.open, business: false, location: true } });
    return;
  }
  if (state.moving) return;
  chooser.set({ moving: true });
  const [problem, access] = await Promise.all([
    selectSessionBusiness(TILL_CATALOG_DEPS, db, businessId).then(
      (hasMoved) => (hasMoved ? null : 'non riesco a cambiare attività senza rete'),
      messageOf,
    ),
    loadAccess(graphqlExecutor, businessId),
  ]);
  // Somebody else may have taken over before the answer, and opened the till that is gone now.
  endForgottenSession(db);
  if (problem !== null) return chooser.set({ moving: false, message: problem });
  const choice = choiceFrom(db, {
    rosterIsFresh: true,
    online: true,
    catalogue: null,
    message: null,
    locationId: null,
    locationGone: false,
    access: access?.businessId === businessId ? access : null,
  });
  chooser.set({ ...choice, moving: false, tillsAwaited: true });
  const locationId = onlyOne(choice.locations);
  if (locationId !== null) await chooseLocation(chooser, locationId);
}

/** A catalogue that took longer than anybody waits for brings the tills to an open choice. */
export function renewOffer(chooser: SessionChooser, offer: LocationOffer): void {
  const { locationId, loading, ...state } = chooser.state;
  if (loading || chooser.view.tillsLoading || locationId === null) return;
  chooser.set({
    offer,
    tillId: state.tillId ?? onlyOne(offer.tills),
    motherId: state.motherId ?? proposedMother(offer, state),
    menuId: state.menuId ?? onlyOne(offer.menus),
  });
}
