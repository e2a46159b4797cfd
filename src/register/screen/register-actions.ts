import { prebillActionFor } from '../../checkout/services/pre-bill-actions';
import type { KeypadMode } from '../../domain/register/keypad';
import type { RegisterPrebillMode } from '../../domain/register/layout/buttons';
import { selectionHasCover } from '../../sync/gestures/lines/register-lines';
import { buildNewButtonActions } from '../actions/new-button-actions';
import { buildRegisterActions } from '../actions/register-actions';
import type { RegisterActionsFeed } from '../actions/register-action';
import { closePaidOrder, openCheckout } from './gestures/checkout';
import { pressCourse } from './gestures/courses';
import { openModifiers } from './gestures/modifiers';
import { runPrebill } from './gestures/prebill';
import type { RegisterPage } from './register-page';

/** What decides which buttons are on. */
export interface ActionFacts {
  canPay: boolean;
  /** Why the order can't be written on. */
  railOffReason: string | undefined;
  /** Why nothing can be collected on it. */
  checkoutBlockedReason: string | undefined;
  /** Nothing is left to collect, and the order is still open. */
  waitsToBeClosed: boolean;
  hasOrderNote: boolean;
  atTable: boolean;
  onDraft: boolean;
  coverOnSale: boolean;
  keypadMode: KeypadMode | null;
  prebillMode: RegisterPrebillMode | undefined;
}

export function registerActionsFeed(
  page: RegisterPage,
  { waitsToBeClosed, prebillMode, ...facts }: ActionFacts,
  clearOrder: () => void,
): RegisterActionsFeed {
  const offReasons = {
    canPay: facts.canPay,
    railOffReason: facts.railOffReason,
    checkoutBlockedReason: facts.checkoutBlockedReason,
  };
  const handlers = {
    course: () => pressCourse(page),
    modifiers: (itemId: string) => openModifiers(page, itemId),
    orderNote: () => page.set({ dialog: { kind: 'orderNote' } }),
    search: () => page.set({ dialog: { kind: 'search' } }),
    covers: () => page.set({ dialog: { kind: 'covers' } }),
    pickMode: page.typeIn,
    openCheckout: (quick: 'card' | 'cash' | null) => openCheckout(page, { quick }),
    prebill: () => runPrebill(page, prebillActionFor(prebillMode, 'tap') === 'discard' ? 'discard' : 'print'),
    prebillLongPress: prebillActionFor(prebillMode, 'longPress')
      ? () => page.set({ dialog: { kind: 'prebillDiscard' } })
      : undefined,
    subtotal: () => page.set({ dialog: { kind: 'subtotal' } }),
    explain: page.explain,
  };
  const extraActions = buildNewButtonActions({
    ...offReasons,
    handlers: {
      openInvoice: (customerId) => openCheckout(page, { quick: null, invoice: { customerId } }),
      clearOrder,
      explain: page.explain,
    },
  });
  const close = { onPress: () => closePaidOrder(page), offBehaviour: 'hold' } as const;
  const hasCover = (ids: readonly string[]) => ids.length === 1 && selectionHasCover(page.state.snapshot.items, ids);
  const build = (selectedItemIds: readonly string[]) => {
    const selected = { selectedItemIds, selectionHasCover: hasCover(selectedItemIds) };
    const actions = buildRegisterActions({ ...facts, ...selected, handlers, extraActions });
    return waitsToBeClosed ? { ...actions, card: close, cash: close, checkout: close } : actions;
  };
  return { base: build([]), selection: page.selection, build };
}
