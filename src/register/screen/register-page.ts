import type { PermissionKey } from '../../domain/permission-keys';
import { newId } from '../../platform/random/new-id';
import type { DisplayNews } from '../../domain/guest-display/display-events';
import type { KeypadMode } from '../../domain/register/keypad';
import { authorize } from '../../accounts/authorize/authorize';
import { isMoneyInFlight } from '../../checkout/money-in-hand';
import { createCheckoutServices, type CheckoutServices } from '../../checkout/services/checkout-services';
import { MenuEditSession, resyncCatalog } from '../../menu/edit/mode/menu-edit-session';
import { rememberFloorOfTable } from '../../orders/floor/remembered-floor';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { Observed } from '../../platform/observed';
import { OPEN_ORDER_STATUS } from '../../store/orders/work-order';
import { hasPermission } from '../../store/permissions/active-permissions';
import { readMenuInForce } from '../../store/session/menu-in-force';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { PriceChangeRefusedError } from '../../sync/gestures/prices/update-price';
import { RefusedGestureError } from '../../sync/gestures/refused-gesture';
import type { LayoutOutcome } from '../../sync/pull/layout-listeners';
import { keypadBlockText, ruleText } from '../../sync/refusals/rule-text';
import type { Approve } from '../actions/clear-order/remove-order-rows';
import { createPrebillPressLock } from '../actions/press-lock';
import type { CallerToServe } from '../../ui/routes/route-params';
import { createKeypadConfirmStore } from '../keypad/keypad-confirm-store';
import { PRICE_REFUSAL_TEXT } from '../keypad/price-refusal-text';
import { registerExitAfterSend, type ExitTarget } from '../kitchen-send/exit-target';
import { WIDE_TRAITS, type LayoutTraits } from '../layouts/configured/layout-traits';
import { railOffReason } from '../layouts/rail-off-reason';
import { createSelectionStore } from '../selection/selection-store';
import { OrderInFront } from './order-in-front';
import type { RegisterDialog } from './register-dialog';
import { firstState, layoutFor, locationOf, type RegisterState } from './register-state';
import type { CheckoutOpened } from '../../checkout/dialog/checkout-opened';

/** What the page needs of the app around it. */
export interface RegisterHost {
  /** Goes back to where orders like this one are listed. */
  leave(target: Exclude<ExitTarget, 'counter'>): void;
  /** Has the route name another order, or none. */
  show(orderId: string | null): void;
  /** What the guests' side of the till should know. */
  tellDisplay(registerId: string, event: DisplayNews): void;
}

const keepNothing = () => true;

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
  /** Keeps what somebody is typing about the order in front, while a window for it is open. */
  private keepTyped = keepNothing;
  private host: RegisterHost;
  private readonly front: OrderInFront;
  private readonly shown: Observed<RegisterState>;

  constructor(
    db: LocalDb,
    engine: Pick<SyncEngine, 'kick' | 'status'>,
    orderId: string | null,
    host: RegisterHost,
    caller?: CallerToServe,
  ) {
    this.db = db;
    this.engine = engine;
    this.host = host;
    this.menuEdit = new MenuEditSession((locationId) => resyncCatalog(db, locationId));
    this.shown = new Observed(firstState(db, orderId, caller));
    const { selection, keyed, getState, tellDisplay } = this;
    const page = {
      db,
      selection,
      keyed,
      getState,
      tellDisplay,
      patch: (changes: Partial<RegisterState>) => this.set(changes),
      leave: (target: Exclude<ExitTarget, 'counter'>) => this.leave(target),
      showNext: () => this.host.show(null),
      keepTyped: () => this.keepTyped(),
    };
    this.front = new OrderInFront(page, orderId, caller);
  }

  /** The app around the page was drawn again, and may lead elsewhere now. */
  serve(host: RegisterHost): void {
    this.host = host;
  }

  /** The layout was drawn, or another one in its place. */
  drawnWith(layout: LayoutTraits): void {
    this.layout = layout;
    // A device that is turned goes on with the number that was being typed.
    if (this.state.keypadMode !== null) this.typeIn(this.state.keypadMode);
  }

  /** Whether the keypad is in sight, on an order that takes changes. */
  canType(): boolean {
    const { tab, snapshot } = this.state;
    const isOpen = snapshot.order === null || snapshot.order.status === OPEN_ORDER_STATUS;
    return isOpen && this.layout.tabToType(tab) === tab;
  }

  leave(target: Exclude<ExitTarget, 'counter'>): void {
    rememberFloorOfTable(this.db, this.state.snapshot.order);
    this.host.leave(target);
  }

  readonly getState = (): RegisterState => this.shown.get();

  readonly subscribe = (listener: () => void) => this.shown.subscribe(listener);

  get state(): RegisterState {
    return this.getState();
  }

  private set(changes: Partial<RegisterState>): void {
    const fields = Object.keys(changes) as (keyof RegisterState)[];
    if (fields.some((field) => changes[field] !== this.state[field])) this.shown.patch(changes);
  }

  /** The order in front under the name it has at this instant: the cloud may rename it between two taps. */
  get orderId(): string {
    return this.front.id;
  }

  get locationId(): string | null {
    return locationOf(this.db, this.state.snapshot);
  }

  can(permission: PermissionKey): boolean {
    return this.locationId !== null && hasPermission(this.db, this.locationId, permission);
  }

  /** Why nothing can be written on the order in front; undefined when it can. */
  get writeReason(): string | undefined {
    const { order } = this.state.snapshot;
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
    return (this.layout.hasCourses && this.state.activeCourseId) || undefined;
  }

  /** The route names another order, or somebody who calls for one. */
  readonly open = (orderId: string | null, caller?: CallerToServe): void => this.front.open(orderId, caller);

  /** The order that a new line goes into. The counter's next one is opened by it; null when that fails. */
  readonly orderToFill = (): string | null => this.front.toFill();

  /** A window is open that is only saved by its own button, unless another order takes the place of this one. */
  readonly noteTyped = (keep: () => boolean): (() => void) => {
    this.keepTyped = keep;
    return () => void (this.keepTyped = keepNothing);
  };

  /** Reads the order again, and has nothing drawn unless something about it changed. */
  readonly refresh = (): void => this.front.refresh();

  /** The operator looks at the register, until the function that it answers is called. */
  readonly comeToFront = (): (() => void) => this.front.lookAt();

  /** What is due stood there long enough to be read. */
  readonly isDueSeen = (): boolean => this.front.isDueSeen();

  /** What the last order was paid isn't shown any longer. */
  readonly dropPaid = (): void => this.front.dropPaid();

  readonly readMenuInForce = (): void => this.set({ menu: readMenuInForce(this.db) });

  /** The catalogue was brought up to date. A new layout waits for the next order: nothing moves under the operator's hands. */
  readonly takeNewLayout = (): LayoutOutcome => {
    const { snapshot, ownLayout: held, hasOrder } = this.state;
    const ownLayout = layoutFor(this.db, snapshot, held);
    if (ownLayout === held) return 'unchanged';
    if (hasOrder) return 'deferred';
    this.set({ ownLayout });
    return 'applied';
  };

  /** Has the keypad type something, and shows it; null leaves off. */
  readonly typeIn = (keypadMode: KeypadMode | null): void => {
    const tab = this.layout.tabToType(this.state.tab);
    if (tab !== null) this.set({ keypadMode, tab });
  };

  /** The keypad itself begins or ends something. */
  readonly changeKeypadMode = (keypadMode: KeypadMode | null): void => this.set({ keypadMode });

  readonly stopTyping = (): void => {
    this.keyed.set(null);
    this.set({ keypadMode: null });
  };

  /** For whoever has changed the order. */
  readonly changed = (): void => {
    this.engine.kick();
    this.refresh();
  };

  readonly tellDisplay = (event: DisplayNews): void => this.host.tellDisplay(this.id, event);

  readonly approve: Approve = async (request) => {
    if (request === null) return { signer: null };
    const { visit } = this.state;
    const signer = await authorize({ locationId: this.locationId ?? undefined, ...request });
    return signer !== null && this.state.visit === visit ? { signer } : null;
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

  readonly explain = (title: string, body: string, isFailure?: boolean): void =>
    this.set({ explained: { title, body, isFailure } });

  readonly showTab = (tab: string): void => this.set({ tab });

  /** New lines join this course from now on. */
  readonly joinCourse = (activeCourseId: string): void => this.set({ activeCourseId });

  /** The same, unless they do already: then they go to the end of the order again. */
  readonly toggleCourse = (courseItemId: string): void =>
    this.set({ activeCourseId: courseItemId === this.state.activeCourseId ? null : courseItemId });

  readonly ask = (dialog: RegisterDialog): void => this.set({ dialog });

  /** What there is to know about the order in front. */
  readonly showInfo = (): void => {
    if (!this.showFulfillment()) this.ask({ kind: 'info' });
  };

  /** Who gets the order, how and when. False for one that stays in the house, and for whoever may not write orders. */
  readonly showFulfillment = (customerId: string | null = null, notice: string | null = null): boolean => {
    const channel = this.state.snapshot.order?.channel;
    const leavesHouse = channel === 'takeaway' || channel === 'delivery';
    if (!leavesHouse || this.writeReason !== undefined) return false;
    this.ask({ kind: 'fulfillment', customerId, notice });
    return true;
  };

  readonly scan = (): void => this.ask({ kind: 'scan' });

  readonly closeDialog = (): void => this.set({ dialog: null });

  /** Closes the question in front. False when it was answered before: a busy till may hear two taps at once. */
  takeAnswer(): boolean {
    const isAsked = this.state.dialog !== null;
    this.closeDialog();
    return isAsked;
  }

  readonly closeExplanation = (): void => this.set({ explained: null });

  /** It takes the place of whatever was asked. */
  readonly showCheckout = (checkout: CheckoutOpened): void => {
    this.dropPaid();
    this.set({ checkout, dialog: null });
    this.front.follow();
  };

  readonly closeCheckout = (isPaidAhead = false): void => {
    this.set({ checkout: null });
    const { order } = this.state.snapshot;
    const target = isPaidAhead && order && registerExitAfterSend(order);
    if (target) this.leave(target);
    else this.front.follow();
  };

  /** The order in front can't be worked on any more. */
  readonly closeAllDialogs = (): void => {
    this.set({ dialog: null, explained: null });
    if (!isMoneyInFlight(this.db)) this.set({ checkout: null });
  };
}
