import type { SalesChannel } from '../../api/schema-enums';
import type { OrderInfo } from '../../checkout/order-info/order-info';
import type { CourseMarkerSummary } from '../../domain/order-lines/courses';
import type { KeypadMode } from '../../domain/register/keypad';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import type { MenuEditSession } from '../../menu/edit/mode/menu-edit-session';
import type { SessionMenuOption } from '../../store/session/session-menus';
import type { SubmitOptions } from '../../sync/gestures/kitchen/submit-order';
import type { Approve } from '../actions/clear-order/remove-order-rows';
import type { RegisterActionsFeed } from '../actions/register-action';
import type { KeypadConfirmState, KeypadConfirmStore } from '../keypad/keypad-confirm-store';
import type { SelectionStore } from '../selection/selection-store';

/**
 * What the register hands to every layout. All functions stay the same for the page's life and act on what is stored
 * when they are called, so a memoised part of a layout is drawn again only for the values it shows.
 */
export interface RegisterViewProps {
  /** Empty while the register shows a counter order that nobody has begun. */
  orderId: string;
  channel: SalesChannel;
  menu: SessionMenuOption | null;
  /** What is being changed on the menu. */
  menuEdit: MenuEditSession;
  info: OrderInfo;

  totalCents: number;
  /** Null while nothing has been collected. */
  remainingCents: number | null;
  /** The counter order just paid, shown in place of the next one's total until that begins. */
  heldPaidCents: number | null;
  canPay: boolean;
  online: boolean;

  actions: RegisterActionsFeed;
  keypadMode: KeypadMode | null;
  confirmState: { store: KeypadConfirmStore; mode: KeypadMode | null };
  /** Another text whenever the order was read with a change. */
  orderRevision: string;

  newLineCount: number;
  newDishCount: number;
  firedLineCount: number;
  canWrite: boolean;
  isOpen: boolean;

  selection: SelectionStore;
  /** The marker of the course that new lines join, on a layout that shows the courses. */
  activeCourseId: string | null;
  onToggleLine(ids: readonly string[]): void;
  /** The four are there only for an operator who may write. */
  onReorderLines?: (ids: readonly string[]) => boolean;
  /** One more or one less than is stored: two fast taps are two steps. At the last piece the line goes. */
  onStepLine?: (itemId: string, by: 1 | -1) => void;
  onSplitLine?: (itemId: string, onSplit?: (pieceId: string) => void) => void;
  canSplitLine?: (line: WorkOrderItem, lines: readonly WorkOrderItem[]) => boolean;

  onPick(productId: string): void;
  /** Each with the number of new dishes that stand outside of it. */
  courseMarkers: readonly (CourseMarkerSummary & { newOutsideCount: number })[];
  onSendCourse(courseItemId: string): void;
  /** Asks how to send the order. */
  onAskSubmit(): void;
  onSubmit(choice: SubmitOptions): boolean;

  onModeChange(mode: KeypadMode | null): void;
  onConfirmStateChange(state: KeypadConfirmState): void;
  onSelectionConsumed(): void;
  /** Finds who answers for a protected gesture. */
  approve: Approve;
  /** Undefined while there is no order to know anything about. */
  onShowInfo?(): void;
  onShowPayments(): void;
  /** Shows why something was refused. */
  onBlocked(text: string): void;
  /** Tells something that has to be read, in a window. */
  onExplain(title: string, body: string, isFailure?: boolean): void;
  /** Asks whether to take lines off: these, or all. */
  onClearOrder(itemIds?: readonly string[]): void;
  /** For whoever has changed the order: sends it and reads it again. */
  onChanged(): void;
}
