import { newId } from '../../platform/random/new-id';
import { PAID_HOLD_MS, type DisplayNews } from '../../domain/guest-display/display-events';
import type { RegisterLayout } from '../../domain/register/layout/register-layout';
import type { KeypadMode } from '../../domain/register/keypad';
import { isLive } from '../../domain/order-lines/order-item';
import { authorize } from '../../accounts/authorize/authorize';
import { cardTxInFlight } from '../../card/card-tx-in-flight';
import { createCheckoutServices, type CheckoutServices } from '../../checkout/services/checkout-services';
import { MenuEditSession, resyncCatalog } from '../../menu/edit/mode/menu-edit-session';
import { COUNTER_COVERS, createOrderFor } from '../../orders/create-order-for';
import { rememberFloorOfTable } from '../../orders/floor/remembered-floor';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { orderTotals } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, resolveOrderId } from '../../store/orders/work-order';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { hasPermission } from '../../store/permissions/active-permissions';
import type { SessionMenuOption } from '../../store/session/session-menus';
import { readTillIdentity } from '../../store/session/till-identity';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { PriceChangeRefusedError } from '../../sync/gestures/prices/update-price';
import { RefusedGestureError } from '../../sync/gestures/refused-gesture';
import type { LayoutOutcome } from '../../sync/pull/layout-listeners';
import { keypadBlockText, ruleText } from '../../sync/refusals/rule-text';
import type { Approve } from '../actions/clear-order/remove-order-rows';
import { createPrebillPressLock } from '../actions/press-lock';
import { createKeypadConfirmStore } from '../keypad/keypad-confirm-store';
import { PRICE_REFUSAL_TEXT } from '../keypad/price-refusal-text';
import { registerExitTarget, type ExitTarget } from '../kitchen-send/exit-target';
import { WIDE_TRAITS, type LayoutTraits } from '../layouts/configured/layout-traits';
import { readRegisterLayout } from '../layouts/configured/read-register-layout';
import { railOffReason } from '../layouts/rail-off-reason';
import { createSelectionStore } from '../selection/selection-store';
import type { Explanation, RegisterDialog } from './register-dialog';
import type { CheckoutOpened } from '../../checkout/dialog/checkout-opened';
import { readSnapshot, type RegisterSnapshot } from './register-snapshot';

export const REGISTER_POLL_MS = 1000;

/** What the page needs of the app around it. */
export interface RegisterHost {
  /** Goes back to where orders like this one are listed. */
  leave(target: Exclude<ExitTarget, 'counter'>): void;
  /** Has the route name another order, or none. */
  show(orderId: string | null): void;
  /** What the guests' side of the till should know. */
  tellDisplay(registerId: string, event: DisplayNews): void;
}

export interface RegisterState {
  /** Grows whenever another order comes to the front. */
  visit: number;
  snapshot: RegisterSnapshot;
  /** What the till sells from. Read anew with the catalogue, so that it also tells drawings of before and after apart. */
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

const locationOf = (db: LocalDb, { order }: RegisterSnapshot) => order?.locationId ?? readSelectedLocationId(db);

/** The layout as it is stored now; the same record as before for as long as it says the same, so that nothing is redrawn. */
function layoutFor(db: LocalDb, snapshot: RegisterSnapshot, held: RegisterLayout | null): RegisterLayout | null {
  const locationId = locationOf(db, snapshot);
  const stored = locationId === null ? null : readRegisterLayout(db, locationId);
  return JSON.stringify(stored) === JSON.stringify(held) ? held : stored;
}

function linesAskedAbout(dialog: RegisterDialog): readonly string[] | null {
  if (dialog.kind === 'courseActions') return dialog.markers;
  return dialog.kind === 'modifiers' && dialog.target.mode === 'existing' ? [dialog.target.itemId] : null;
}

/**
 * One register: the order in front and what the operator is doing with it. It holds everything that outlives a drawing, so
 * that a gesture acts on what is stored now and not on what was last drawn.
 */
export class RegisterPage {
  readonly db: LocalDb;
  readonly engine: Pick<SyncEngine, 'kick' | 'status'>;
  readonly id = newId();
  readonly selection = createSelectionStore();
  readonly keyed = createKeypadConfirmStore();
  readonly menuEdit: MenuEditSession;
  readonly prebillLock = createPrebillPressLock();
  /** What the layout in use changes about the gestures. */
  layout: LayoutTraits = WIDE_TRAITS;
  private host: RegisterHost;
  private routeOrderId: string | null;
  /** The order that was begun here while the route named none. */
  private counterOrderId: string | null = null;
  private isInFront = false;
  private wasSeenOpen = false;
  private poll: ReturnType<typeof setInterval> | undefined;
  private paidHold: ReturnType<typeof setTimeout> | undefined;
  private current: RegisterState;
  private readonly listeners = new Set<() => void>();

  constructor(db: LocalDb, engine: Pick<SyncEngine, 'kick' | 'status'>, orderId: string | null, host: RegisterHost) {
    this.db = db;
    this.engine = engine;
    this.host = host;
    this.menuEdit = new MenuEditSession((locationId) => resyncCatalog(db, locationId));
    this.routeOrderId = orderId;
    const snapshot = readSnapshot(db, orderId ?? '');
    this.current = {
      visit: 0,
      snapshot,
      ownLayout: layoutFor(db, snapshot, null),
      menu: readTillIdentity(db).menu,
      hasOrder: orderId !== null,
      heldPaidCents: null,
      failure: null,
      keypadMode: null,
      tab: 'menu',
      activeCourseId: null,
      dialog: null,
      explained: null,
      checkout: null,
    };
  }

  /** The app around the page was drawn again, and may lead elsewhere now. */
  serve(host: RegisterHost): void {
    this.host = host;
  }

  /** The layout was drawn, or another one in its place. */
  drawnWith(layout: LayoutTraits): void {
    this.layout = layout;
  }

  leave(target: Exclude<ExitTarget, 'counter'>): void {
    rememberFloorOfTable(this.db, this.current.snapshot.order);
    this.host.leave(target);
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  readonly getState = (): RegisterState => this.current;

  get state(): RegisterState {
    return this.current;
  }

  set(changes: Partial<RegisterState>): void {
    const fields = Object.keys(changes) as (keyof RegisterState)[];
    if (fields.every((field) => changes[field] === this.current[field])) return;
    this.current = { ...this.current, ...changes };
    for (const listener of this.listeners) listener();
  }

  private get askedId(): string {
    return this.routeOrderId ?? this.counterOrderId ?? '';
  }

  /** The order in front under the name it has at this instant: the cloud may rename it between two taps. */
  get orderId(): string {
    return resolveOrderId(this.db, this.askedId) ?? this.askedId;
  }

  get locationId(): string | null {
    return locationOf(this.db, this.current.snapshot);
  }

  can(permission: string): boolean {
    return this.locationId !== null && hasPermission(this.db, this.locationId, permission);
  }

  /** Why nothing can be written on the order in front; undefined when it can. */
  get writeReason(): string | undefined {
    const { order } = this.current.snapshot;
    return railOffReason(this.can('order.write'), order === null || order.status === OPEN_ORDER_STATUS);
  }

  /** Tells an operator who may not write orders. */
  mayWrite(): boolean {
    const allowed = this.can('order.write');
    if (!allowed) this.blocked(keypadBlockText('no_write_permission')!);
    return allowed;
  }

  checkoutServices(): CheckoutServices | null {
    const { db, locationId } = this;
    return locationId === null ? null : createCheckoutServices({ db, locationId, online: this.engine.status().online });
  }

  /** The course that new lines join; without one they go to the end of the order. */
  get courseItemId(): string | undefined {
    return (this.layout.hasCourses && this.current.activeCourseId) || undefined;
  }

  /** The route names another order. */
  readonly open = (orderId: string | null): void => {
    if (orderId === this.routeOrderId) return;
    this.routeOrderId = orderId;
    // The checkout charges the order it was opened for. A card in flight has to be seen to its end, and a counter order
    // that was just paid may still owe its change.
    if (orderId !== null && !cardTxInFlight(this.db)) this.set({ checkout: null });
    this.bringToFront();
  };

  /** Nothing that was begun on the last order may go on with this one. */
  private bringToFront(): void {
    this.counterOrderId = null;
    this.wasSeenOpen = false;
    this.selection.clear();
    this.keyed.set(null);
    const snapshot = readSnapshot(this.db, this.askedId);
    this.set({
      visit: this.current.visit + 1,
      snapshot,
      ownLayout: layoutFor(this.db, snapshot, this.current.ownLayout),
      hasOrder: this.routeOrderId !== null,
      failure: null,
      keypadMode: null,
      activeCourseId: null,
      dialog: null,
      explained: null,
    });
    this.followOrder();
  }

  /** The order that a new line goes into. The counter's next one is opened by it; null when that fails. */
  readonly orderToFill = (): string | null => {
    if (this.askedId !== '') return this.orderId;
    const locationId = readSelectedLocationId(this.db);
    if (locationId === null) return null;
    try {
      this.counterOrderId = createOrderFor(this.db, { locationId, tableId: null, people: COUNTER_COVERS });
    } catch (error) {
      log.error('cassa: l’ordine al banco non si è aperto', error);
      this.set({ failure: 'Non è stato possibile aprire un ordine al banco: riprova.' });
      return null;
    }
    this.wasSeenOpen = true;
    this.set({ snapshot: readSnapshot(this.db, this.counterOrderId), hasOrder: true });
    return this.counterOrderId;
  };

  /** Reads the order again, and has nothing drawn unless something about it changed. */
  readonly refresh = (): void => {
    const { snapshot: held } = this.current;
    const snapshot = readSnapshot(this.db, this.askedId);
    if (snapshot.signature !== held.signature || snapshot.orderId !== held.orderId) {
      this.forgetLinesBut(new Set(snapshot.items.filter(isLive).map((line) => line.id)));
      this.set({ snapshot });
    }
    this.followOrder();
  };

  /** A line that was taken off, here or anywhere else, can't be worked on any longer. */
  private forgetLinesBut(live: ReadonlySet<string>): void {
    const { activeCourseId, dialog } = this.current;
    this.selection.retain(live);
    if (activeCourseId !== null && !live.has(activeCourseId)) this.set({ activeCourseId: null });
    const asked = dialog && linesAskedAbout(dialog);
    if (asked && !asked.some((id) => live.has(id))) this.closeDialog();
  }

  readonly readMenu = (): void => this.set({ menu: readTillIdentity(this.db).menu });

  /** The catalogue was brought up to date. A new layout waits for the next order: nothing moves under the operator's hands. */
  readonly takeNewLayout = (): LayoutOutcome => {
    const { snapshot, ownLayout: held, hasOrder } = this.current;
    const ownLayout = layoutFor(this.db, snapshot, held);
    if (ownLayout === held) return 'unchanged';
    if (hasOrder) return 'deferred';
    this.set({ ownLayout });
    return 'applied';
  };

  /** Has the keypad type something, and shows it; null leaves off. */
  readonly typeIn = (keypadMode: KeypadMode | null): void => {
    const tab = this.layout.tabToType(this.current.tab);
    if (tab !== null) this.set({ keypadMode, tab });
  };

  readonly stopTyping = (): void => {
    this.keyed.set(null);
    this.set({ keypadMode: null });
  };

  /** For whoever has changed the order. */
  readonly changed = (): void => {
    this.engine.kick();
    this.refresh();
  };

  /** A register never stays on an order that isn't open, but a checkout first says what became of it. */
  private followOrder(): void {
    const { order, orderId } = this.current.snapshot;
    if (!this.isInFront || order === null || this.current.checkout !== null) return;
    if (order.status === OPEN_ORDER_STATUS) {
      this.wasSeenOpen = true;
      return;
    }
    const { totalCents } = orderTotals(this.db, orderId);
    const isPaid =
      this.wasSeenOpen &&
      order.status === 'closed' &&
      totalCents > 0 &&
      remainingCentsOf(this.db, orderId, totalCents) === 0;
    this.wasSeenOpen = false;
    if (isPaid) this.tellDisplay({ type: 'paid', orderId, totalCents, at: Date.now() });

    const target = registerExitTarget(order);
    if (target !== 'counter') return this.leave(target);
    if (isPaid) this.holdPaid(totalCents);
    this.routeOrderId = null;
    this.bringToFront();
    this.host.show(null);
  }

  private holdPaid(totalCents: number): void {
    clearTimeout(this.paidHold);
    this.paidHold = setTimeout(this.dropPaid, PAID_HOLD_MS);
    this.set({ heldPaidCents: totalCents });
  }

  readonly dropPaid = (): void => {
    clearTimeout(this.paidHold);
    this.set({ heldPaidCents: null });
  };

  readonly tellDisplay = (event: DisplayNews): void => this.host.tellDisplay(this.id, event);

  /** The operator looks at the register, until the function that it answers is called. */
  readonly comeToFront = (): (() => void) => {
    this.isInFront = true;
    this.refresh();
    let version = this.db.changes();
    this.poll = setInterval(() => {
      if (this.db.changes() === version) return;
      version = this.db.changes();
      this.refresh();
    }, REGISTER_POLL_MS);
    return () => {
      this.isInFront = false;
      clearInterval(this.poll);
      this.tellDisplay({ type: 'registerLeft' });
    };
  };

  readonly approve: Approve = async (request) => {
    if (request === null) return { signer: null };
    const { visit } = this.current;
    const signer = await authorize({ locationId: this.locationId ?? undefined, ...request });
    return signer !== null && this.current.visit === visit ? { signer } : null;
  };

  /**
   * Writes something about the order and shows it; null when that didn't work, and the operator was told so. `failure` is
   * told with its reason.
   */
  attempt<Result>(failure: string, write: () => Result): { result: Result } | null {
    let result: Result;
    try {
      result = write();
    } catch (error) {
      if (error instanceof PriceChangeRefusedError) this.blocked(PRICE_REFUSAL_TEXT[error.reason]);
      else if (!(error instanceof RefusedGestureError)) this.failed(`${failure}: riprova.`, error);
      else if (error.rule !== 'order_not_open') this.blocked(ruleText(error.rule));
      else this.failed(`${failure}: l'ordine non accetta più modifiche.`, error);
      return null;
    }
    this.changed();
    return { result };
  }

  /** Says why something can't be done. */
  readonly blocked = (failure: string): void => this.set({ failure });

  /** Says that something went wrong. */
  failed(failure: string, error: unknown): void {
    log.error('cassa: gesto non riuscito', error);
    this.set({ failure });
  }

  readonly forgetFailure = (): void => this.set({ failure: null });

  readonly explain = (title: string, body: string): void => this.set({ explained: { title, body } });

  readonly showTab = (tab: string): void => this.set({ tab });

  /** What there is to know about the order in front. */
  readonly showInfo = (): void => {
    if (!this.showFulfillment()) this.set({ dialog: { kind: 'info' } });
  };

  /** Who gets the order, how and when. False for one that stays in the house, and for whoever may not write orders. */
  readonly showFulfillment = (customerId: string | null = null, notice: string | null = null): boolean => {
    const { hasOrder, snapshot } = this.current;
    const leavesHouse = hasOrder && (snapshot.order?.channel === 'takeaway' || snapshot.order?.channel === 'delivery');
    if (!leavesHouse || this.writeReason !== undefined) return false;
    this.set({ dialog: { kind: 'fulfillment', customerId, notice } });
    return true;
  };

  readonly scan = (): void => this.set({ dialog: { kind: 'scan' } });

  readonly closeDialog = (): void => this.set({ dialog: null });

  /** Closes the question in front. False when it was answered before: a busy till may hear two taps at once. */
  takeAnswer(): boolean {
    const isAsked = this.current.dialog !== null;
    this.closeDialog();
    return isAsked;
  }

  readonly closeExplanation = (): void => this.set({ explained: null });

  readonly closeCheckout = (): void => {
    this.set({ checkout: null });
    this.followOrder();
  };

  /** The order in front can't be worked on any more. */
  readonly closeAllDialogs = (): void => {
    this.set({ dialog: null, explained: null });
    if (!cardTxInFlight(this.db)) this.set({ checkout: null });
  };
}
