import { prebillActionFor } from '../../checkout/services/pre-bill-actions';
import type { RegisterPrebillMode } from '../../domain/register/layout/buttons';
import { selectionHasCover } from '../../sync/gestures/lines/register-lines';
import { buildNewButtonActions } from '../actions/new-button-actions';
import { buildRegisterActions, type RegisterActionFacts } from '../actions/register-actions';
import type { RegisterActionsFeed } from '../actions/register-action';
import { closePaidOrder, openCheckout } from './gestures/checkout';
import { pressCourse } from './gestures/courses';
import { askCovers } from './gestures/covers';
import { openModifiers } from './gestures/modifiers';
import { askPrebillDiscard, runPrebill } from './gestures/prebill';
import type { RegisterPage } from './register-page';

/** What decides which buttons are on, whatever lines are selected. */
export interface FeedFacts extends Omit<RegisterActionFacts, 'selectedItemIds' | 'selectionHasCover'> {
  /** Nothing is left to collect, and the order is still open. */
  waitsToBeClosed: boolean;
  prebillMode: RegisterPrebillMode | undefined;
  takesCoupons: boolean;
}

export function registerActionsFeed(
  page: RegisterPage,
  { waitsToBeClosed, prebillMode, takesCoupons, ...facts }: FeedFacts,
  clearOrder: () => void,
): RegisterActionsFeed {
  const handlers = {
    course: () => pressCourse(page),
    modifiers: (itemId: string) => openModifiers(page, itemId),
    orderNote: () => page.ask({ kind: 'orderNote' }),
    search: () => page.ask({ kind: 'search' }),
    covers: () => askCovers(page),
    pickMode: page.typeIn,
    openCheckout: (quick: 'card' | 'cash' | null) => openCheckout(page, { quick }),
    prebill: () => runPrebill(page, prebillActionFor(prebillMode, 'tap') === 'discard' ? 'discard' : 'print'),
    prebillLongPress: prebillActionFor(prebillMode, 'longPress') ? () => askPrebillDiscard(page) : undefined,
    subtotal: () => page.ask({ kind: 'subtotal' }),
    explain: page.explain,
  };
  const extraActions = buildNewButtonActions({
    ...facts,
    handlers: {
      openInvoice: (customerId) => openCheckout(page, { quick: null, invoice: { customerId } }),
      clearOrder: () => clearOrder(),
      scan: page.scan,
      coupon: takesCoupons ? () => page.ask({ kind: 'coupon' }) : undefined,
      explain: page.explain,
    },
  });
  const close = (button: 'card' | 'cash' | null) =>
    ({ onPress: () => closePaidOrder(page, button), offBehaviour: 'hold' }) as const;
  const hasCover = (ids: readonly string[]) => ids.length === 1 && selectionHasCover(page.state.snapshot.items, ids);
  const build = (selectedItemIds: readonly string[]) => {
    const selected = { selectedItemIds, selectionHasCover: hasCover(selectedItemIds) };
    const actions = buildRegisterActions({ ...facts, ...selected, handlers, extraActions });
    return waitsToBeClosed && facts.canPay
      ? { ...actions, card: close('card'), cash: close('cash'), checkout: close(null) }
      : actions;
  };
  return { base: build([]), selection: page.selection, build };
}
