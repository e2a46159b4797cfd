import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import { activeAccount, listAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { messageOf } from '../../../domain/message-of';
import { pause } from '../../../platform/pause';
import { refreshSessionIdentity } from '../../../store/identity/session-identity-refresh';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { hasLocationAccess } from '../../../store/permissions/account-permissions';
import { readSessionMemory } from '../../../store/session/session-memory';
import { isSavedTill, type TillSession } from '../../../store/session/till-session';
import { readSelectedLocationId, readTerminalClaimLost } from '../../../store/settings/session-choice';
import { hubResumeSession } from '../choice/automatic-choice';
import { shortcutOf } from '../choice/choice-view';
import { choiceFrom } from '../choice/session-choice';
import { TILL_TAKEN_TITLE } from '../claim/in-use-prompt';
import { refreshOperatorName } from '../operator';
import { expectObjections } from '../opened/objections';
import { askCloud } from './ask-cloud';
import { chooseLocation } from './choose-place';
import { askForTill, claimInTime, enterAheadOf, enterTill } from './enter-till';
import type { SessionChooser } from './session-chooser';

/** What opens by itself may fail as well, on a full disk: then the operator is told, and has the choice. */
export async function beginChoice(chooser: SessionChooser): Promise<void> {
  try {
    await openOrAsk(chooser);
  } catch (error) {
    log.error('sessione: la cassa non si apre da sola', error);
    if (!chooser.hasLeft) chooser.set({ loading: false, message: `La cassa non si è aperta: ${messageOf(error)}` });
  }
}

/** What the cloud couldn't say before. Whoever has gone to another location meanwhile stays there. */
export async function askAgain(chooser: SessionChooser): Promise<void> {
  const { loading, online, locationId } = chooser.state;
  if (chooser.hasLeft || loading || !chooser.view.needsCloud) return;
  if (online && locationId !== null) return chooseLocation(chooser, locationId);
  chooser.set({ loading: true });
  await beginChoice(chooser);
}

/** Opens what needs no question at once; else asks the cloud, and the operator what is left to ask. */
async function openOrAsk(chooser: SessionChooser): Promise<void> {
  const { db, devices, autoConfirm } = chooser;
  expectObjections(null);
  const remembered = autoConfirm ? rememberedSession(chooser) : null;
  const begun = remembered ? untilDrawn() : Promise.resolve();
  chooser.roster = begun.then(() => {
    void refreshOperatorName(db);
    return refreshSessionIdentity(TILL_CATALOG_DEPS, db, undefined, { staysHere: othersWorkHere(db) });
  });
  const news = (chooser.news = begun.then(() => askCloud(db, devices, chooser.roster, () => chooser.host.access)));
  if (remembered) return enterAheadOf(news, chooser, remembered);

  const told = await news;
  chooser.news = null;
  if (chooser.hasLeft) return;
  chooser.set(choiceFrom(db, told));
  if (autoConfirm && !chooser.isTouched) await openByItself(chooser);
  chooser.set({ loading: false });
}

/** Whoever was at work last may have left the business, and the till is their colleagues' too. */
function othersWorkHere(db: LocalDb): boolean {
  const place = readSelectedLocationId(db);
  const others = listAccounts().filter(({ userId }) => userId !== activeAccount()?.userId);
  return place !== null && others.some(({ userId }) => hasLocationAccess(db, place, userId));
}

/** The till that opens now is drawn before the first timer comes; the second leaves the browser time to show it. */
async function untilDrawn(): Promise<void> {
  for (const ms of [0, 50]) await pause(ms);
}

/**
 * The saved session, where nobody would have to be asked: there is nothing else to choose, or the location prints through
 * this till. It opens each morning without waiting for the network.
 */
function rememberedSession({ db, state, view }: SessionChooser): TillSession | null {
  if (!view.resumes || readTerminalClaimLost(db)) return null;
  const isHub = !view.handheld && state.offer.hub?.fiscalHubTerminalId === state.savedTerminalId;
  return isHub || shortcutOf(state, view).kind === 'till' ? view.session : null;
}

async function openByItself(chooser: SessionChooser): Promise<void> {
  const { state, view } = chooser;
  const shortcut = shortcutOf(state, view);
  if (shortcut.kind === 'noTill') {
    if (state.access) leaveWithoutTill(chooser, shortcut.locationId);
  } else if (shortcut.kind === 'till') {
    const { session } = shortcut;
    if (session.handheld || !state.online) return enterTill(chooser, session);
    const outcome = await claimInTime(chooser, session);
    if (chooser.isTouched) return;
    if (outcome.kind !== 'in_use') return enterTill(chooser, session, outcome);
    // Nobody has asked for the hub: it comes back only to somebody who chooses it.
    const isHubLost = outcome.holder.fiscalHub && isSavedTill(chooser.db, session);
    if (isHubLost) chooser.set({ message: `${TILL_TAKEN_TITLE}.` });
    else askForTill(chooser, session, outcome.holder);
  } else {
    await resumeHub(chooser);
  }
}

async function resumeHub(chooser: SessionChooser): Promise<void> {
  const { catalogue, locationId, offer } = chooser.state;
  const session = hubResumeSession({
    catalogue,
    memory: readSessionMemory(chooser.db),
    locationId,
    fiscalHubTerminalId: offer.hub?.fiscalHubTerminalId ?? null,
    terminalIds: offer.tills.map(({ id }) => id),
    menuIds: offer.menus.map(({ id }) => id),
  });
  if (!session) return;
  const outcome = await claimInTime(chooser, session);
  if (chooser.isTouched) return;
  if (outcome.kind !== 'claimed') {
    const reason = outcome.kind === 'failed' ? outcome.error : outcome.kind;
    return log.info('sessione: la cassa hub non si riapre da sola', reason);
  }
  log.info('sessione: la cassa hub si riapre da sola', session.terminalId);
  enterTill(chooser, session, outcome);
}

/** To the work that needs no till. */
export function leaveWithoutTill(chooser: SessionChooser, locationId: string): void {
  const { access } = chooser.state;
  if (chooser.hasLeft || !access) return;
  chooser.leave();
  chooser.host.onNoTill(locationId, access);
}
