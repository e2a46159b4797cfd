import { useMemo, useState } from 'react';
import type { OrderInfo } from '../../checkout/order-info/order-info';
import { footerRemainingCentsOf } from '../../checkout/services/order-money';
import { isLive, newDishCount, newKitchenLineCount } from '../../domain/order-lines/order-item';
import { readCover } from '../../store/catalogue/readers/menus';
import { orderTotals } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS } from '../../store/orders/work-order';
import { isShownInRegister } from '../../sync/gestures/lines/register-lines';
import { checkoutOffReason } from '../actions/checkout-off-reason';
import { courseMarkersToSend } from '../courses/course-markers-to-send';
import type { LayoutTraits } from '../layouts/configured/layout-traits';
import { canPay, waitsToBeClosed } from './gestures/checkout';
import { canSplitLine, reorderLines, splitLine, stepLine, toggleLines } from './gestures/order-lines';
import { pickProduct } from './gestures/pick-product';
import { callCourse, submitOrder } from './gestures/send-to-kitchen';
import { registerActionsFeed } from './actions-feed';
import type { RegisterPage } from './register-page';
import type { RegisterState } from './register-state';
import type { RegisterViewProps } from './register-view-props';
import type { ShownOrder } from './shown-order';
import { useSame } from './use-same';

export interface RegisterViewSources {
  page: RegisterPage;
  state: RegisterState;
  order: ShownOrder;
  info: OrderInfo;
  online: boolean;
  traits: LayoutTraits;
  /** Asks whether to take lines off: these, or all. */
  clearOrder: RegisterViewProps['onClearOrder'];
}

/** What the layouts draw. What says the same as at the last drawing stays the same object, down to the functions. */
export function useRegisterView({
  page,
  state,
  order,
  info,
  online,
  traits,
  clearOrder,
}: RegisterViewSources): RegisterViewProps {
  const { db, selection, keyed } = page;
  const { snapshot, hasOrder, heldPaidCents, keypadMode } = state;
  const { orderId, items, signature } = snapshot;
  const { locationId, channel, status, tableId, note } = order;

  const canWrite = page.can('order.write');
  const totalCents = hasOrder ? orderTotals(db, orderId).totalCents : 0;
  const facts = useSame({
    keypadMode,
    prebillMode: traits.buttonOf('prebill')?.prebillMode,
    canPay: canPay(page),
    railOffReason: page.writeReason,
    checkoutOffReason: checkoutOffReason(db, orderId, totalCents) ?? undefined,
    waitsToBeClosed: waitsToBeClosed(db, orderId),
    hasOrderNote: Boolean(note),
    atTable: tableId !== null,
    onDraft: !hasOrder,
    coverOnSale: readCover(db, locationId) !== null,
    takesCoupons: hasOrder && canWrite && page.can('loyalty.till'),
  });
  const actions = useMemo(() => registerActionsFeed(page, facts, clearOrder), [page, facts, clearOrder]);
  const [{ always, writing }] = useState(() => gesturesOf(page));
  const lines = items.filter((line) => line.parentId === null && isLive(line) && isShownInRegister(line));
  return {
    orderId: hasOrder ? orderId : '',
    channel,
    menu: state.menu,
    menuEdit: page.menuEdit,
    info: useSame(info),
    totalCents,
    remainingCents: footerRemainingCentsOf(db, orderId, totalCents),
    heldPaidCents: hasOrder ? null : heldPaidCents,
    canPay: facts.canPay,
    online,
    actions,
    keypadMode,
    confirmState: useSame({ store: keyed, mode: keypadMode }),
    orderRevision: signature,
    newLineCount: newKitchenLineCount(lines),
    newDishCount: newDishCount(lines),
    firedLineCount: lines.filter(({ status: sent }) => sent !== 'new').length,
    canWrite,
    isOpen: status === OPEN_ORDER_STATUS,
    selection,
    activeCourseId: traits.hasCourses ? state.activeCourseId : null,
    courseMarkers: useMemo(() => courseMarkersToSend(items), [items]),
    onShowInfo: snapshot.order ? page.showInfo : undefined,
    onClearOrder: clearOrder,
    ...always,
    ...(canWrite && writing),
  };
}

type Gestures = Pick<
  RegisterViewProps,
  | 'onToggleLine'
  | 'onPick'
  | 'onSendCourse'
  | 'onAskSubmit'
  | 'onSubmit'
  | 'onModeChange'
  | 'onConfirmStateChange'
  | 'onSelectionConsumed'
  | 'onShowPayments'
  | 'approve'
  | 'onBlocked'
  | 'onExplain'
  | 'onChanged'
>;
type LineGestures = Required<Pick<RegisterViewProps, 'onReorderLines' | 'onStepLine' | 'onSplitLine' | 'canSplitLine'>>;

const gesturesOf = (page: RegisterPage): { always: Gestures; writing: LineGestures } => ({
  always: {
    onToggleLine: (ids) => toggleLines(page, ids),
    onPick: (productId) => void pickProduct(page, productId),
    onSendCourse: (courseItemId) => callCourse(page, courseItemId),
    onAskSubmit: () => page.ask({ kind: 'submit' }),
    onSubmit: (choice) => submitOrder(page, choice),
    onModeChange: page.changeKeypadMode,
    onConfirmStateChange: page.keyed.set,
    onSelectionConsumed: () => {
      page.selection.clear();
      page.refresh();
    },
    onShowPayments: () => page.ask({ kind: 'payments' }),
    approve: page.approve,
    onBlocked: page.blocked,
    onExplain: page.explain,
    onChanged: page.changed,
  },
  writing: {
    onReorderLines: (ids) => reorderLines(page, ids),
    onStepLine: (itemId, by) => stepLine(page, itemId, by),
    onSplitLine: (itemId, onSplit) => void splitLine(page, itemId, onSplit),
    canSplitLine: (line, lines) => canSplitLine(page, line, lines),
  },
});
