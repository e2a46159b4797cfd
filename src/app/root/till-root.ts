import { handOverPermissions, refreshActivePermissions } from '../../accounts/access/active-permissions';
import { loadAccess, type BusinessAccess } from '../../accounts/access/business-access';
import { sameAccess } from '../../accounts/access/till-access';
import { restartAfterForget } from '../../accounts/exit/forget-device';
import { authClient } from '../../accounts/session/auth';
import {
  activeAccount,
  setActiveAccount,
  setHandOver,
  setWorkplaceProbe,
} from '../../accounts/session/linked-accounts/till-accounts';
import { clearSessionExpired } from '../../accounts/session/session-expired';
import { signInToTill } from '../../accounts/shell/admit-new-account';
import { onCloudReturn } from '../../api/cloud-line';
import { getOrCreateDeviceToken } from '../../api/device-token';
import { graphqlExecutor } from '../../api/execute-graphql';
import { setRequestDeviceId, setRequestTerminalId } from '../../api/request-identity';
import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { log } from '../../platform/log';
import { pause } from '../../platform/pause';
import { Observed } from '../../platform/observed';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { hasLocationAccess } from '../../store/permissions/account-permissions';
import { asLocationId, type LocationId, type UserId } from '../../store/permissions/ids';
import { deviceWasTill, type TillSession } from '../../store/session/till-session';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { readBusinessId } from '../../store/settings/session-identity';
import { lookForCloud } from '../../sync/line/look-for-cloud';
import { resumeParked } from '../../sync/outbox/queue/command-moves';
import { changeOperator } from '../session/operator';
import { CardInFlight } from './card-in-flight';
import type { LocalStack } from './local-stack';
import { findsWork, isSignedIn, phaseAfterSignIn, startPhase, type Phase } from './phase';
import { rememberedAccess, rememberedNoTillAccess } from './remembered-access';

/** One window has to be gone before the app restarts under it. */
const RESTART_AFTER_FORGET_DELAY_MS = 350;

/**
 * Knows which part of the app is in front, and every way that leads from one to another. What follows from the part, for
 * the queue and for the requests to the cloud, follows here.
 */
export class TillRoot {
  readonly stack: LocalStack;
  readonly cardInFlight: CardInFlight;
  private readonly restart: () => Promise<void>;
  private readonly inFront = new Observed<Phase>({ name: 'boot' });
  private stopLooking = (): void => {};

  /** `restart` loads the app's scripts anew, or fails where the build can't. */
  constructor(stack: LocalStack, restart: () => Promise<void>) {
    this.stack = stack;
    this.cardInFlight = new CardInFlight(stack.db);
    this.restart = restart;
    this.nameDevice();
    setWorkplaceProbe((userId) => {
      const workplace = this.workplace();
      return workplace === null || hasLocationAccess(stack.db, workplace, userId);
    });
    setHandOver(({ userId }, previousUserId) => handOverPermissions(stack.db, userId, previousUserId));
    subscribeToForeground(() => void this.renewAccess());
    onCloudReturn(() => void this.renewAccess());
    const { db } = stack;
    if (startPhase() === 'login') this.nobodyLeft();
    else if (deviceWasTill(db)) this.go(phaseAfterSignIn(rememberedAccess(db), true));
    else void this.askAccess();
  }

  readonly getPhase = this.inFront.get;
  readonly subscribe = this.inFront.subscribe;

  private get phase(): Phase {
    return this.getPhase();
  }

  /** Asks the cloud what the user may do, which decides where they go on. */
  async askAccess(): Promise<void> {
    const { db } = this.stack;
    const opensByItself = this.opensByItself();
    const asking: Phase = { name: 'boot' };
    this.go(asking);
    const next = await onceDiskIsWell(async (): Promise<Phase> => {
      const access = await loadAccess(graphqlExecutor, readBusinessId(db));
      const wanted = phaseAfterSignIn(access, deviceWasTill(db), opensByItself);
      const remembered = wanted.name === 'offline' ? rememberedNoTillAccess(db) : null;
      // A phone that starts anew in a cellar still holds the works, and what is to be said about them.
      return remembered ? { name: 'noTill', access: remembered, locationId: null, fromMemory: true } : wanted;
    });
    if (this.phase === asking) this.go(next);
  }

  /** Where the till is open, or was before everybody had to sign in anew. */
  private workplace(): LocationId | null {
    const { phase } = this;
    if (phase.name === 'till') return asLocationId(phase.session.locationId);
    return phase.name === 'login' && deviceWasTill(this.stack.db) ? readSelectedLocationId(this.stack.db) : null;
  }

  /** On the login screen. What a till has in its queue is for nobody who isn't admitted to it. */
  readonly signIn = async (email: string, password: string): Promise<void> => {
    const workplace = this.workplace();
    if (workplace === null) return authClient.signIn(email, password);
    setActiveAccount((await signInToTill(this.stack.db, workplace, email, password)).userId);
  };

  /** Through the login screen, which an empty device shows. Nobody is at work after somebody without access signed in. */
  readonly signedIn = (): void => {
    const userId = activeAccount()?.userId;
    clearSessionExpired();
    if (userId) this.welcome(userId);
    void this.askAccess();
  };

  /** Somebody else has taken over; the permissions on the device are theirs already. */
  async operatorChanged(userId: UserId): Promise<void> {
    this.welcome(userId);
    const { phase } = this;
    if (phase.name === 'till') this.go({ ...phase, round: phase.round + 1 });
    await onceDiskIsWell(async () => {
      if (activeAccount()?.userId !== userId) return;
      if (phase.name !== 'till') return this.goOnWithoutTill();
      // They are at work by the time that the cloud answers, and stay where they are.
      await refreshActivePermissions(this.stack.db, asLocationId(phase.session.locationId));
    });
  }

  /** Whoever takes over a till that isn't open goes on by the rights that the device remembers: they are in a hurry. */
  private goOnWithoutTill(): Promise<void> {
    const { db } = this.stack;
    const access = deviceWasTill(db) ? rememberedAccess(db) : null;
    if (!access) return this.askAccess();
    this.go(phaseAfterSignIn(access, true, this.opensByItself()));
    return this.renewAccess();
  }

  private opensByItself(): boolean {
    return this.phase.name !== 'session' || this.phase.opensByItself;
  }

  /** What waited for somebody with the right to send it may have found them. */
  private welcome(userId: UserId): void {
    const { db, engine } = this.stack;
    void changeOperator(db, userId);
    void onceDiskIsWell(() => {
      const resumed = resumeParked(db);
      if (resumed === 0) return;
      log.info(`accesso: ${resumed} gesti messi da parte rimessi in coda (resoconti fiscali e interventi)`);
      engine.kick();
    });
  }

  readonly openTill = (session: TillSession): void => this.go({ name: 'till', session, round: 0 });

  readonly workWithoutTill = (locationId: string, access: BusinessAccess): void =>
    this.go({ name: 'noTill', access, locationId });

  /** Back to the choice, where nothing opens by itself: whoever left wants something else. */
  readonly exitSession = (): void => {
    const access = this.phase.name === 'noTill' ? this.phase.access : rememberedAccess(this.stack.db);
    this.go({ name: 'session', access, opensByItself: false });
  };

  /** Somebody who worked without a till may use one now. */
  readonly tillBecameUsable = (): void => this.go({ name: 'session', access: null, opensByItself: true });

  /** Without a till, what the user may do is asked again each time they come back to the app. */
  private async renewAccess(): Promise<void> {
    const { phase } = this;
    if (phase.name !== 'noTill') return;
    // By the same location as before: a till that waits for them at another one is no reason to leave.
    const access = await loadAccess(graphqlExecutor, phase.access.businessId, phase.locationId);
    if (!access || this.phase !== phase || sameAccess(access.access, phase.access.access)) return;
    // Nobody is led away from work that they may still do; a till that they may use from now on is in the menu.
    const next = phaseAfterSignIn(access, false);
    const goesOn = findsWork(phase.access) && findsWork(access);
    this.go(next.name === 'noTill' || goesOn ? { ...phase, access } : next);
  }

  readonly nobodyLeft = (email = ''): void => this.go({ name: 'login', email });

  /** Nothing of the business is on the device any more: the app starts anew, or goes on as if it had. */
  async forgotten(): Promise<void> {
    this.go({ name: 'boot' });
    await pause(RESTART_AFTER_FORGET_DELAY_MS);
    await restartAfterForget(this.stack.db, this.restart, (reason) => {
      log.info('uscita: riavvio non disponibile', reason);
      this.nameDevice();
      this.nobodyLeft();
    });
  }

  /** Requests go without the device's name when the key store doesn't give it. */
  private nameDevice(): void {
    getOrCreateDeviceToken().then(setRequestDeviceId, () => {});
  }

  private go(next: Phase): void {
    const was = this.phase;
    const session = next.name === 'till' ? next.session : null;
    setRequestTerminalId(session?.terminalId ?? null, session?.handheld);
    this.inFront.set(next);
    if (isSignedIn(next) !== isSignedIn(was)) {
      this.stopLooking();
      if (isSignedIn(next)) {
        this.stack.engine.start();
        this.stopLooking = lookForCloud(graphqlExecutor);
      } else this.stack.engine.stop();
    }
  }
}
