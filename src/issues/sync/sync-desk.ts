import { messageOf } from '../../domain/message-of';
import type { Trouble } from '../../domain/troubles/trouble';
import { log } from '../../platform/log';
import type { ReceiptOperations } from '../../print/receipts/receipt-operations';
import { DiskError } from '../../store/db/disk-error';
import { StoredRead } from '../../store/db/stored-read';
import type { LocalDb } from '../../store/local-db';
import { readTillIdentity } from '../../store/session/till-identity';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import type { SyncStatus } from '../../sync/engine/sync-status';
import { currentLinkState, subscribeLinkState } from '../../sync/link-state';
import { doSetOrderCustomer } from '../../sync/gestures/fulfilment/order-customer';
import { isFieldLane } from '../../sync/outbox/lanes';
import { retryFlagged } from '../../sync/outbox/queue/command-moves';
import {
  flaggedCommands,
  flaggedCount,
  pendingCount,
  readCommand,
  type FlaggedCommand,
} from '../../sync/outbox/queue/outbox-queries';
import { LAYOUT_DEFERRED_NOTE } from '../../sync/pull/layout-listeners';
import type { SyncEverything } from '../../sync/pull/manual-sync';
import { discardFlaggedGesture } from '../../sync/send/discards/discard-flagged';
import { keepPayment } from '../../sync/send/questions/keep-payment';
import { takeCustomerOfOrder } from '../../sync/send/questions/retry-for-customer';
import { discardScopeOf, type DiscardScope } from '../../sync/send/discards/discard-scope';
import { askedAgain } from '../../ui/asked-again';
import { Observed } from '../../platform/observed';
import { settledTroubles } from './outcome-troubles';
import type { HandheldLink } from './sync-state';
import { voidAndReturn } from './void-and-return';

export interface SyncDeskState {
  status: SyncStatus;
  /** Null on a till. */
  link: HandheldLink | null;
  /** The gestures that wait for a person here. Those of field work wait in its own screens. */
  stuck: readonly FlaggedCommand[];
  /** What didn't go as whoever did it wanted. */
  notes: readonly Trouble[];
  /** The same, where nobody has to do anything about it. */
  trifles: readonly Trouble[];
  /** The gesture that the operator is about to give up. */
  discarding: { command: FlaggedCommand; scope: DiscardScope } | null;
  /** The payment whose money is about to go back to the guest. */
  returning: FlaggedCommand | null;
  isSyncing: boolean;
  /** What the last manual sync had to say. */
  message: string | null;
  /** What has become of what somebody decided, until they close the window. */
  settled: { text: string; tone: 'success' | 'danger' } | null;
}

const EXPIRY_GRACE_MS = 250;

/** Where a person sees how far the outbox is, and settles what it can't settle by itself. */
export class SyncDesk {
  readonly state: Observed<SyncDeskState>;
  private readonly db: LocalDb;
  private readonly engine: SyncEngine;
  private readonly locationId: string;
  private readonly syncEverything: SyncEverything;
  private readonly isHandheld: boolean;
  private readonly receipts: () => Pick<ReceiptOperations, 'voidReturned'> | null;

  /** `receipts` are those of this device's printers; null while none print. */
  constructor(
    db: LocalDb,
    engine: SyncEngine,
    locationId: string,
    syncEverything: SyncEverything,
    receipts: SyncDesk['receipts'] = () => null,
  ) {
    this.receipts = receipts;
    this.db = db;
    this.engine = engine;
    this.locationId = locationId;
    this.syncEverything = syncEverything;
    const { handheld, terminalName } = readTillIdentity(db);
    this.isHandheld = handheld;
    this.state = new Observed<SyncDeskState>({
      ...this.read(engine.status()),
      notes: [],
      trifles: [],
      link: handheld ? { state: currentLinkState(), tillName: terminalName } : null,
      discarding: null,
      returning: null,
      isSyncing: false,
      message: null,
      settled: null,
    });
  }

  private read = (status: SyncStatus) => ({
    status,
    stuck: flaggedCommands(this.db).filter(({ orderId }) => !isFieldLane(orderId)),
  });

  /** Follows the outbox until the function that it answers is called. */
  readonly follow = (): (() => void) => {
    const stored = new StoredRead(this.db);
    let expiry: ReturnType<typeof setTimeout> | undefined;
    const showNotes = () => {
      clearTimeout(expiry);
      const { leftMs, ...told } = stored.read(settledTroubles);
      this.state.patch(told);
      if (told.trifles.length > 0)
        expiry = setTimeout(() => this.state.patch({ trifles: [] }), leftMs + EXPIRY_GRACE_MS);
    };
    showNotes();
    // Somebody may see to one from the alerts.
    const stops = [this.engine.subscribe(this.show), stored.follow(showNotes)];
    if (this.isHandheld) stops.push(subscribeLinkState(this.showLink));
    // What has changed since the desk was made, too.
    this.show(this.engine.status());
    if (this.isHandheld) this.showLink();
    return () => {
      for (const stop of stops) stop();
      clearTimeout(expiry);
    };
  };

  private show = (status: SyncStatus): void => this.state.patch(this.read(status));

  private showLink = (): void => {
    const { link } = this.state.get();
    this.state.patch({ link: link && { ...link, state: currentLinkState() } });
  };

  /** The engine counts anew only after its next pass, and on a slow line that takes a while. */
  private showNow = (): void =>
    this.show({ ...this.engine.status(), pending: pendingCount(this.db), flagged: flaggedCount(this.db) });

  private settle(answer: () => void): void {
    let isSettled = false;
    // What became of other money is no answer to this.
    this.forget();
    try {
      isSettled = settledByTap(() => this.db.transaction(answer));
    } catch (error) {
      log.error('sync: decisione non scritta', messageOf(error));
      this.tell('danger', 'Non ancora: la cassa non riesce a scrivere nella sua memoria. Riprova.');
    }
    if (isSettled) this.engine.clearLastError();
    this.showNow();
    if (isSettled) this.engine.kick();
  }

  private tell = (tone: 'success' | 'danger', text: string): void => this.state.patch({ settled: { tone, text } });

  /** The window is closed: at the next question it would be read as its answer. */
  readonly forget = (): void => this.state.patch({ settled: null });

  readonly kick = (): void => this.engine.kick();

  readonly retry = (command: FlaggedCommand): void =>
    this.settle(() => {
      retryFlagged(this.db, command.id);
      takeCustomerOfOrder(this.db, command);
    });

  /** The bill is closed here by now, so its customer is chosen with the question. */
  readonly payFor = (command: FlaggedCommand, customerId: string): void =>
    this.settle(() => {
      doSetOrderCustomer(this.db, { orderId: command.orderId, locationId: this.locationId, customerId });
      retryFlagged(this.db, command.id);
      takeCustomerOfOrder(this.db, command);
    });

  readonly keepMoney = (command: FlaggedCommand): void =>
    this.settle(() => keepPayment(this.db, readCommand(this.db, command.id)!, command.rule));

  readonly askToReturn = (command: FlaggedCommand): void => this.state.patch({ returning: command });

  readonly returnMoney = (): void => {
    const { returning } = this.state.get();
    this.keep();
    if (returning === null) return;
    this.settle(() => {
      const result = voidAndReturn(this.db, this.receipts(), returning);
      if (result.ok) this.tell('success', `I soldi tornano al cliente: ${result.text}.`);
      else this.tell('danger', `Non ancora: ${result.error}.`);
    });
  };

  readonly askToDiscard = (command: FlaggedCommand): void =>
    this.state.patch({ discarding: { command, scope: discardScopeOf(this.db, command) } });

  readonly keep = (): void => this.state.patch({ discarding: null, returning: null });

  readonly discard = (): void => {
    const { discarding } = this.state.get();
    if (discarding === null) return;
    const { command } = discarding;
    // More may have been ordered since, and would go with it.
    const again = askedAgain(discarding.scope, discardScopeOf(this.db, command));
    if (again) return this.state.patch({ discarding: { command, scope: again } });
    this.keep();
    this.settle(() => discardFlaggedGesture(this.db, command));
  };

  readonly sync = async (): Promise<void> => {
    this.state.patch({ isSyncing: true, message: null, settled: null });
    try {
      const { message, layout } = await this.syncEverything(this.db, this.engine, this.locationId);
      const lines = [message, layout === 'deferred' && LAYOUT_DEFERRED_NOTE].filter(Boolean);
      this.state.patch({ message: lines.join('\n') || null });
    } catch (error) {
      log.warn('sync: sincronizzazione a mano non riuscita', messageOf(error));
    }
    this.state.patch({ isSyncing: false });
    this.showNow();
  };
}

/** Between the drawing of a stuck gesture and the tap on it, the engine or the office may have settled it. */
function settledByTap(action: () => void): boolean {
  try {
    action();
    return true;
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.warn('sync: gesto su un comando non più fermo, ignorato', messageOf(error));
    return false;
  }
}
