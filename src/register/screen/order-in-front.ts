import { raiseCardAlert } from '../../card/alerts/card-alert';
import { chargedGuest } from '../../card/alerts/charged-guest';
import { isMoneyInFlight } from '../../checkout/money-in-hand';
import { PAID_HOLD_MS, type DisplayNews } from '../../domain/guest-display/display-events';
import { isLive } from '../../domain/order-lines/order-item';
import { createOrderForCaller } from '../../calls/incoming/order-for-caller';
import { COUNTER_COVERS, createOrderFor } from '../../orders/create-order-for';
import { PAID_UNSENT, unsentDishes } from '../../issues/sync/unsent-dishes';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { StoredRead } from '../../store/db/stored-read';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, resolveOrderId } from '../../store/orders/work-order';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { isOwnDoing, UNSEEN_MS } from '../../ui/kit/own-tap';
import type { CallerToServe } from '../../ui/routes/route-params';
import type { KeypadConfirmStore } from '../keypad/keypad-confirm-store';
import { registerExitTarget, type ExitTarget } from '../kitchen-send/exit-target';
import type { SelectionStore } from '../selection/selection-store';
import { learnPayments } from './learn-payments';
import type { RegisterDialog } from './register-dialog';
import { readSnapshot, type RegisterSnapshot } from './register-snapshot';
import { layoutFor, NOTHING_BEGUN, type RegisterState } from './register-state';

/** What following the order needs of the page around it. */
interface Page {
  readonly db: LocalDb;
  readonly selection: SelectionStore;
  readonly keyed: KeypadConfirmStore;
  getState(): RegisterState;
  patch(changes: Partial<RegisterState>): void;
  leave(target: Exclude<ExitTarget, 'counter'>): void;
  showNext(): void;
  tellDisplay(event: DisplayNews): void;
  /** Writes on the order what somebody was typing about it. False when that failed. */
  keepTyped(): boolean;
}

function endedElsewhere(db: LocalDb, orderId: string) {
  const dishes = unsentDishes(db).get(orderId);
  return {
    title: `Ordine già chiuso · ${chargedGuest(db, orderId)}`,
    body: dishes
      ? `Intanto è stato chiuso altrove. ${dishes}: ${PAID_UNSENT}.`
      : 'Intanto è stato chiuso altrove: quello che stavi facendo qui non è stato salvato.',
  };
}

const NOT_KEPT = 'Quello che stavi scrivendo per l’altro ordine non si è salvato: riaprilo e controlla.';

const TAKEN_OFF_ELSEWHERE = 'Un’altra cassa ha appena tolto dall’ordine quello che stavi cambiando.';

function linesAskedAbout(dialog: RegisterDialog): readonly string[] | null {
  if (dialog.kind === 'courseActions') return dialog.markers;
  return dialog.kind === 'modifiers' && dialog.target.mode === 'existing' ? [dialog.target.itemId] : null;
}

/** Which order a register works on, and what becomes of the page when that one ends or another comes. */
export class OrderInFront {
  private readonly page: Page;
  private routeOrderId: string | null;
  /** Whom the next order is for; nobody for whoever stands at the counter. */
  private caller: CallerToServe | undefined;
  /** The order that was begun here while the route named none. */
  private counterOrderId: string | null = null;
  private isLookedAt = false;
  private wasSeenOpen = false;
  private isPaidTold = false;
  /** When something else than the operator has last changed what is due. */
  private dueChangedMs = -Infinity;
  private paidHold: ReturnType<typeof setTimeout> | undefined;

  constructor(page: Page, orderId: string | null, caller?: CallerToServe) {
    this.page = page;
    this.routeOrderId = orderId;
    this.caller = caller;
  }

  private get askedId(): string {
    return this.routeOrderId ?? this.counterOrderId ?? '';
  }

  /** Under the name that it has at this instant: the cloud may rename it between two taps. */
  get id(): string {
    return resolveOrderId(this.page.db, this.askedId) ?? this.askedId;
  }

  private read(): RegisterSnapshot {
    return readSnapshot(this.page.db, this.askedId, this.caller);
  }

  /** The route names another order, or somebody who calls for one. Whoever comes from another page for a new one gets it. */
  open(orderId: string | null, caller?: CallerToServe): void {
    const isNamed = orderId === this.routeOrderId && caller === this.caller;
    if (isNamed && this.isLookedAt) return;
    this.dropPaid();
    if (isNamed && this.counterOrderId === null) return;
    const isKept = this.page.keepTyped();
    this.routeOrderId = orderId;
    this.caller = caller;
    // The checkout charges the order it was opened for. A card in flight has to be seen to its end, and a counter order
    // that was just paid may still owe its change.
    if ((orderId !== null || caller) && !isMoneyInFlight(this.page.db)) this.page.patch({ checkout: null });
    this.bringToFront();
    if (!isKept) this.page.patch({ failure: NOT_KEPT });
  }

  /** Nothing that was begun on the last order may go on with this one. */
  private bringToFront(): void {
    const { db, selection, keyed, getState, patch } = this.page;
    this.counterOrderId = null;
    this.wasSeenOpen = false;
    this.isPaidTold = false;
    selection.clear();
    keyed.set(null);
    const { visit, ownLayout } = getState();
    const snapshot = this.read();
    patch({
      ...NOTHING_BEGUN,
      visit: visit + 1,
      snapshot,
      ownLayout: layoutFor(db, snapshot, ownLayout),
      hasOrder: this.routeOrderId !== null,
    });
    if (this.isLookedAt) learnPayments(db, snapshot.order);
    this.follow();
  }

  /** The order that a new line goes into. The counter's next one is opened by it; null when that fails. */
  toFill(): string | null {
    const { db, patch } = this.page;
    if (this.askedId !== '') return this.id;
    const locationId = readSelectedLocationId(db);
    if (locationId === null) return null;
    try {
      this.counterOrderId = this.caller
        ? createOrderForCaller(db, { locationId, ...this.caller })
        : createOrderFor(db, { locationId, tableId: null, people: COUNTER_COVERS });
    } catch (error) {
      log.error('cassa: l’ordine nuovo non si è aperto', error);
      patch({
        failure: `Non è stato possibile aprire un ordine ${this.caller ? 'per chi chiama' : 'al banco'}: riprova.`,
      });
      return null;
    }
    this.wasSeenOpen = true;
    this.refresh();
    patch({ hasOrder: true });
    return this.counterOrderId;
  }

  /** Reads the order again, and has nothing drawn unless something about it changed. */
  refresh(): void {
    void onceDiskIsWell(() => this.readAgain());
  }

  private readAgain(): void {
    const { getState, patch } = this.page;
    const { snapshot: held } = getState();
    const snapshot = this.read();
    if (snapshot.signature !== held.signature || snapshot.orderId !== held.orderId) {
      if (snapshot.remainingCents !== held.remainingCents && !isOwnDoing()) this.dueChangedMs = steadyNow();
      this.forgetLinesBut(new Set(snapshot.items.filter(isLive).map((line) => line.id)));
      patch({ snapshot });
    }
    this.follow();
  }

  /** Nobody takes money for a bill that another till has changed under their finger. */
  isDueSeen(): boolean {
    return steadyNow() - this.dueChangedMs >= UNSEEN_MS;
  }

  /** A line that was taken off, here or anywhere else, can't be worked on any longer. */
  private forgetLinesBut(live: ReadonlySet<string>): void {
    const { selection, getState, patch } = this.page;
    const { activeCourseId, dialog } = getState();
    selection.retain(live);
    if (activeCourseId !== null && !live.has(activeCourseId)) patch({ activeCourseId: null });
    const asked = dialog && linesAskedAbout(dialog);
    if (!asked || asked.some((id) => live.has(id))) return;
    patch({ dialog: null, ...(!isOwnDoing() && { failure: TAKEN_OFF_ELSEWHERE }) });
  }

  /** A register never stays on an order that isn't open, but a checkout first says what became of it. */
  follow(): void {
    const { db, getState, patch, leave, showNext, tellDisplay } = this.page;
    const { snapshot, checkout, dialog } = getState();
    const { order, orderId } = snapshot;
    if (!this.isLookedAt || order === null) return;
    const isOpen = order.status === OPEN_ORDER_STATUS;
    this.wasSeenOpen ||= isOpen;
    if (isOpen && checkout === null) {
      this.isPaidTold &&= snapshot.remainingCents === 0;
      return;
    }
    const { totalCents } = orderTotals(db, orderId);
    const isPaid =
      this.wasSeenOpen && (isOpen || order.status === 'closed') && totalCents > 0 && snapshot.remainingCents === 0;
    if (isPaid && !this.isPaidTold) tellDisplay({ type: 'paid', orderId, totalCents });
    this.isPaidTold = isPaid;
    if (checkout !== null) return;
    this.wasSeenOpen = false;
    // Here nobody ends an order with a question open: it goes from under whoever is answering.
    if (dialog !== null) {
      patch({ dialog: null });
      raiseCardAlert(endedElsewhere(db, orderId));
    }

    const target = registerExitTarget(order);
    if (target !== 'counter') return leave(target);
    if (isPaid) this.holdPaid(totalCents);
    this.routeOrderId = null;
    this.caller = undefined;
    this.bringToFront();
    showNext();
  }

  private holdPaid(heldPaidCents: number): void {
    clearTimeout(this.paidHold);
    this.paidHold = setTimeout(() => this.dropPaid(), PAID_HOLD_MS);
    this.page.patch({ heldPaidCents });
  }

  dropPaid(): void {
    clearTimeout(this.paidHold);
    this.page.patch({ heldPaidCents: null });
  }

  /** The operator looks at the register, until the function that it answers is called. */
  lookAt(): () => void {
    const { db, tellDisplay } = this.page;
    this.isLookedAt = true;
    const stored = new StoredRead(db);
    const refresh = () => void onceDiskIsWell(() => stored.read(() => this.readAgain()));
    refresh();
    learnPayments(db, this.page.getState().snapshot.order);
    const stop = stored.follow(refresh);
    return () => {
      this.isLookedAt = false;
      stop();
      this.page.keepTyped();
      tellDisplay({ type: 'registerLeft' });
    };
  }
}
