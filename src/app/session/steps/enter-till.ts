import { canUseTill } from '../../../accounts/access/till-access';
import type { AuthClient } from '../../../accounts/session/auth-client';
import { readTerminals } from '../../../store/catalogue/readers/tills';
import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import type { LocalDb } from '../../../store/local-db';
import { houseInstant } from '../../../store/server-clock';
import type { TillSession } from '../../../store/session/till-session';
import type { TerminalHolder } from '../../../store/session/terminal-holder';
import { noteTakeOver, readTerminalClaimLost, writeTerminalClaimLost } from '../../../store/settings/session-choice';
import type { CloudNews } from '../choice/session-choice';
import { claimTill, TAKE_OVER_FAILED, type ClaimOutcome } from '../claim/claim-till';
import { hubTransferAuth } from '../claim/hub-transfer-auth';
import { promptForTill } from '../claim/prompt-for-till';
import { endForgottenSession, isStillOpen, raiseObjection } from '../opened/objections';
import { openSession } from '../opened/open-session';
import type { SessionChooser } from './session-chooser';
import { withinBudget } from './within-budget';

/** The end of the choice: the device is this till, and the app goes on with it. */
export function enterTill(chooser: SessionChooser, session: TillSession, outcome?: ClaimOutcome): void {
  if (chooser.hasLeft) return;
  const { db, devices, host, roster } = chooser;
  openSession(db, session, devices, outcome?.kind === 'claimed' && outcome.wasFree);
  chooser.leave();
  host.onReady(session);
  // The user may turn out to have lost the business, and the device its saved till with it.
  void roster.then(() => endForgottenSession(db));
}

const LATE: ClaimOutcome = { kind: 'failed', error: 'nessuna risposta' };

export const claimInTime = (chooser: SessionChooser, session: TillSession, takeOver = false, auth?: AuthClient) => {
  const { locationId, terminalId } = session;
  return withinBudget(claimTill(chooser.db, { locationId, terminalId, takeOver, auth }), LATE);
};

/** The choice stays open while somebody signs and while the cloud answers: what was confirmed may not be wanted any more. */
export const isStillChosen = ({ view }: SessionChooser, session: TillSession): boolean =>
  JSON.stringify(view.session) === JSON.stringify(session);

/** A claim that fails doesn't keep the till closed, unless it would take the till from somebody. */
export async function claimAndEnter(
  chooser: SessionChooser,
  session: TillSession,
  { takeOver = false, auth }: { takeOver?: boolean; auth?: AuthClient } = {},
): Promise<void> {
  chooser.set({ busy: true, takeOverError: null });
  const outcome = await claimInTime(chooser, session, takeOver, auth);
  chooser.set({ busy: false });
  if (!takeOver && !isStillChosen(chooser, session)) return;
  if (outcome.kind === 'in_use') return askForTill(chooser, session, outcome.holder, auth);
  if (outcome.kind === 'failed' && takeOver) return chooser.set({ takeOverError: TAKE_OVER_FAILED });
  chooser.set({ question: null });
  enterTill(chooser, session, outcome);
}

export function askForTill(
  chooser: SessionChooser,
  session: TillSession,
  holder: TerminalHolder,
  auth?: AuthClient,
): void {
  const prompt = promptForTill(chooser.db, session, holder, { unnamed: 'La cassa', mayMoveHub: auth !== undefined });
  chooser.set({ question: { session, prompt, auth } });
}

export async function answerInUse(chooser: SessionChooser, choice: 'take_over' | 'cancel'): Promise<void> {
  const { question, open } = chooser.state;
  if (!question) return;
  if (choice === 'cancel') {
    chooser.set({
      question: null,
      takeOverError: null,
      tillId: null,
      switchedAway: true,
      open: { ...open, till: true },
    });
    return;
  }
  await chooser.run('Presa della cassa hub', async () => {
    const { session, prompt, auth } = question;
    if (prompt.kind === 'till') return claimAndEnter(chooser, session, { takeOver: true });
    if (auth) return claimAndEnter(chooser, session, { takeOver: true, auth });
    chooser.set({ busy: true });
    const signed = await hubTransferAuth(session.locationId);
    if (signed) await claimAndEnter(chooser, session, { takeOver: true, ...signed });
    else chooser.set({ busy: false });
  });
}

/**
 * Nobody can ask who has the till now. Whoever opens one that another device had taken wants receipts: that device may be
 * broken. Once the cloud is back it says whose the till is.
 */
export function takeBackWithoutCloud(db: LocalDb): void {
  if (readTerminalClaimLost(db)) noteTakeOver(db, houseInstant());
}

/** Opens a till before the cloud has answered. What it then says against it reaches the operator at the open till. */
export async function enterAheadOf(
  news: Promise<CloudNews>,
  chooser: SessionChooser,
  session: TillSession,
): Promise<void> {
  enterTill(chooser, session);
  const told = await news;
  const { db } = chooser;
  if (!isStillOpen(session)) return;
  if (isRevoked(db, session, told)) return raiseObjection(session, { kind: 'over' });
  if (session.handheld) return;
  if (!told.online) return onceDiskIsWell(() => (isStillOpen(session) ? takeBackWithoutCloud(db) : undefined));

  const { locationId, terminalId } = session;
  const outcome = await claimTill(db, { locationId, terminalId, takeOver: false });
  if (outcome.kind !== 'in_use' || !isStillOpen(session)) return;
  // Two tills that print the same receipts are worse than one that waits for an answer.
  raiseObjection(session, { kind: 'inUse', holder: outcome.holder });
  await onceDiskIsWell(() => isStillOpen(session) && writeTerminalClaimLost(db, true));
}

const isRevoked = (db: LocalDb, session: TillSession, { locationId, access, catalogue }: CloudNews): boolean =>
  locationId !== session.locationId ||
  (access !== null && !canUseTill(access.access)) ||
  (catalogue === 'applied' && !readTerminals(db, locationId).some(({ id }) => id === session.terminalId));
