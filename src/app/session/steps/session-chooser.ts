import type { BusinessAccess } from '../../../accounts/access/business-access';
import { takeChangeTillGrant } from '../../../accounts/authorize/change-till-grant';
import type { AuthClient } from '../../../accounts/session/auth-client';
import { messageOf } from '../../../domain/message-of';
import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { readSessionMemory } from '../../../store/session/session-memory';
import type { TillSession } from '../../../store/session/till-session';
import { Observed } from '../../../platform/observed';
import { viewOf, type ChoiceProgress, type ChoiceView } from '../choice/choice-view';
import { choiceFrom, type CloudNews, type SessionChoice } from '../choice/session-choice';
import type { TerminalInUsePrompt } from '../claim/in-use-prompt';

/** What the chooser asks of the app around it. */
export interface ChooserHost {
  access: BusinessAccess | null;
  onReady: (session: TillSession) => void;
  onNoTill: (locationId: string, access: BusinessAccess) => void;
}

/** The till is held by another device: shall this one take it? */
interface InUseQuestion {
  session: TillSession;
  prompt: TerminalInUsePrompt;
  /** Who has signed for moving the hub already. */
  auth?: AuthClient;
}

export interface ChooserState extends SessionChoice, ChoiceProgress {
  /** Nothing is drawn before: a till that opens by itself shows no choice first. */
  hasBegun: boolean;
  /** The cloud is being asked, and nothing but the saved session can be offered yet. */
  loading: boolean;
  /** A claim is under way. */
  busy: boolean;
  question: InUseQuestion | null;
  takeOverError: string | null;
}

/**
 * Holds what the operator is choosing. It begins with what the device remembers, so that a till opens without the cloud;
 * the steps of the choice stand in the files around.
 */
export class SessionChooser {
  readonly db: LocalDb;
  readonly devices: TillDevices;
  /** Whether a session may open without the operator. */
  readonly autoConfirm: boolean;
  /** Asked once: the side menu may have had it signed, and it holds as long as this screen. */
  changeTillGranted = takeChangeTillGrant();
  /** Settles when the user's businesses and locations are known, or can't be. */
  roster: Promise<string | null> = Promise.resolve(null);
  /** What the cloud says, until it has said it. */
  news: Promise<CloudNews> | null = null;
  host: ChooserHost;
  /** The screen is gone or has handed over: it must open nothing any more. */
  hasLeft = false;
  readonly shown: Observed<ChooserState>;
  private acting = false;

  constructor(db: LocalDb, devices: TillDevices, autoConfirm: boolean, host: ChooserHost) {
    this.db = db;
    this.devices = devices;
    this.autoConfirm = autoConfirm;
    this.host = host;
    const { businessId, savedLocationId } = readSessionMemory(db);
    const remembered = choiceFrom(db, {
      rosterIsFresh: false,
      online: false,
      catalogue: null,
      message: null,
      locationId: savedLocationId,
      locationGone: false,
      access: host.access?.businessId === businessId ? host.access : null,
    });
    this.shown = new Observed<ChooserState>({
      ...remembered,
      hasBegun: false,
      loading: true,
      tillsAwaited: false,
      moving: false,
      awaitingPermissions: false,
      switchedAway: false,
      busy: false,
      question: null,
      takeOverError: null,
    });
  }

  /** The app draws the screen again with other answers than before. */
  serve(host: ChooserHost): void {
    this.host = host;
  }

  leave(): void {
    this.hasLeft = true;
  }

  get state(): ChooserState {
    return this.shown.get();
  }

  get view(): ChoiceView {
    return viewOf(this.state);
  }

  set(changes: Partial<ChooserState>): void {
    this.shown.set({ ...this.state, ...changes });
  }

  /** Somebody has taken the choice into their own hands: nothing may open by itself any more. */
  get isTouched(): boolean {
    return this.hasLeft || this.acting || this.state.switchedAway;
  }

  /** Runs what a button does, one at a time; what goes wrong is told under the title. */
  async run(name: string, action: () => Promise<void>): Promise<void> {
    if (this.acting) return;
    this.acting = true;
    try {
      await action();
    } catch (error) {
      log.error(`sessione: ${name} non riuscito`, error);
      this.set({ busy: false, message: `${name} non riuscito: ${messageOf(error)}` });
    } finally {
      this.acting = false;
    }
  }
}
