import { permissionsArrived } from '../../../accounts/authorize/account-can';
import { authorize } from '../../../accounts/authorize/authorize';
import { activeAccount } from '../../../accounts/session/linked-accounts/till-accounts';
import { log } from '../../../platform/log';
import { PERMISSIONS_MISSING_REASON } from '../choice/blocked-reasons';
import { isSavedChoice } from '../choice/choice-view';
import { sessionChangeGesture } from '../choice/hub-choice';
import { hubTransferAuth } from '../claim/hub-transfer-auth';
import { joinCatalogSync } from './catalogue-download';
import { claimAndEnter, enterAheadOf, enterTill, isStillChosen, takeBackWithoutCloud } from './enter-till';
import type { SessionChooser } from './session-chooser';

/** Opens what is chosen, once whoever must has agreed. */
export async function confirmChoice(chooser: SessionChooser): Promise<void> {
  const { state, view } = chooser;
  const { session, handheld } = view;
  if (!session || view.confirmReason !== null) return;
  const gesture = sessionChangeGesture({
    sameAsSaved: isSavedChoice(state, view.terminal, handheld),
    handheld,
    terminalId: session.terminalId,
    fiscalHubTerminalId: state.offer.hub?.fiscalHubTerminalId ?? null,
  });
  const signed = gesture === null ? {} : await SIGNATURES[gesture](chooser, session.locationId);
  if (!signed || !isStillChosen(chooser, session)) return;

  if (chooser.news) await enterAheadOf(chooser.news, chooser, session);
  else if (handheld) enterTill(chooser, session);
  else if (chooser.state.online) await claimAndEnter(chooser, session, signed);
  else {
    takeBackWithoutCloud(chooser.db);
    enterTill(chooser, session);
  }
}

const SIGNATURES = {
  transferHub: async (chooser: SessionChooser, locationId: string) =>
    (await awaitPermissions(chooser, locationId)) ? hubTransferAuth(locationId) : null,
  changeTill: async (chooser: SessionChooser, locationId: string) =>
    (await mayChangeTill(chooser, locationId)) ? {} : null,
};

/** Leaves the saved session for another choice. */
export async function leaveSavedTill(chooser: SessionChooser): Promise<void> {
  const { savedLocationId, locationId } = chooser.state;
  const where = savedLocationId ?? locationId;
  if (where !== null && (await mayChangeTill(chooser, where))) chooser.set({ switchedAway: true });
}

async function mayChangeTill(chooser: SessionChooser, locationId: string): Promise<boolean> {
  if (!chooser.changeTillGranted && (await awaitPermissions(chooser, locationId))) {
    chooser.changeTillGranted = (await authorize({ gesture: 'changeTill', locationId })) !== null;
  }
  return chooser.changeTillGranted;
}

/** Before they have arrived nobody would be allowed anything, and a manager called for nothing. */
async function awaitPermissions(chooser: SessionChooser, locationId: string): Promise<boolean> {
  const { db, devices } = chooser;
  const haveArrived = () => permissionsArrived(db, activeAccount()?.userId ?? null, locationId);
  if (haveArrived()) return true;
  chooser.set({ awaitingPermissions: true });
  await joinCatalogSync(db, locationId, devices);
  chooser.set({ awaitingPermissions: false });
  if (haveArrived()) return true;
  log.warn('sessione: permessi della sede non arrivati', locationId);
  chooser.set({ message: PERMISSIONS_MISSING_REASON });
  return false;
}
