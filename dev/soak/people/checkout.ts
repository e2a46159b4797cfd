import { cardTxInFlight } from '../../../src/card/card-tx-in-flight';
import { Checkout } from '../../../src/checkout/dialog/checkout';
import type { CheckoutOpened } from '../../../src/checkout/dialog/checkout-opened';
import type { CheckoutView } from '../../../src/checkout/dialog/checkout-view';
import type { AmountValues } from '../../../src/checkout/rules/checkout-opening';
import { isPaidInHand } from '../../../src/checkout/money-in-hand';
import { closeOrderIfSettled } from '../../../src/sync/gestures/order/settled-order';
import { orderTotals } from '../../../src/store/orders/order-totals';
import { remainingCentsOf } from '../../../src/store/payments/collected-money';
import { giveBack } from '../books/given-back';
import type { Dice } from '../clockwork/dice';
import type { WithOrder } from './at-the-till';
import { waitForCard } from './card';
import { HOUSE } from './menu';

const stillDue = ({ db, order }: WithOrder) => remainingCentsOf(db, order.id, orderTotals(db, order.id).totalCents);

function openCheckout(at: WithOrder, print?: CheckoutOpened['print']): Checkout {
  const onChanged = () => at.onLateChange?.(at.order.id);
  const register = { onClose() {}, onChanged, onPrebillDiscard() {} };
  const place = { db: at.db, locationId: HOUSE, services: at.checkout(), ...register };
  return new Checkout({ orderId: at.order.id, quick: null, print }, place);
}

/** Some of the bill or all of it, as the guests want to share it. */
export function takeMoney(at: WithOrder): boolean {
  const { db, dice, order } = at;
  // Some of it may be at the card terminal already.
  if (stillDue(at) === 0 || cardTxInFlight(db)) return false;
  const checkout = openCheckout(at, { copy: dice.falls(0.5), sendUnsent: dice.falls(0.3) });
  checkout.pickMethod(dice.oneOf(['cash', 'card']));
  const whole = checkout.view();
  if (dice.falls(0.5)) checkout.editAmount(() => someShare(dice, whole));
  // Nobody can pay such a share, or go on with one while the till doesn't know what others have paid for.
  if (checkout.view().reason !== null) checkout.editAmount(() => ({ mode: 'full' }));
  const seen = checkout.view();
  // The till says so, and whoever reads it doesn't take the money again.
  if (seen.reason !== null && isPaidInHand(db, order.id, checkout.opened)) return false;
  if (seen.reason !== null) throw new Error(`The checkout takes no money: ${seen.reason}`);
  // Whoever reads that a card may have paid asks first, and mostly the guests wait for the answer.
  if (seen.cardNotice !== null && dice.falls(0.9)) return false;
  checkout.confirm(seen);
  const { stage, errorText } = checkout.getState();
  if (stage.kind === 'card') {
    waitForCard(checkout, dice);
    return true;
  }
  if (stage.kind === 'stopped' || errorText !== null) {
    // A till that died meanwhile says so here.
    db.all('SELECT 1');
    throw new Error(`The checkout took no money: ${JSON.stringify(stage)}`);
  }
  return true;
}

/** Who shares in equal parts goes on with that, mostly. */
export function someShare(dice: Dice, { bill }: CheckoutView): Partial<AmountValues> {
  const { equalSplit, dishes, remainingCents } = bill;
  if (equalSplit || dice.falls(0.3)) {
    return { mode: 'equal_split', splitParts: String(equalSplit?.parts ?? dice.between(2, 4)), partsCovered: '1' };
  }
  if (dice.falls(0.6)) {
    const chosen = dishes.filter(() => dice.falls(0.5));
    const items = chosen.map(({ dish, available }) => ({ orderItemId: dish.id, quantity: dice.between(1, available) }));
    return { mode: 'items', items };
  }
  return { mode: 'custom', amountInput: (dice.between(1, remainingCents) / 100).toFixed(2).replace('.', ',') };
}

/** An order with nothing left to pay leaves the table, once its guests have back what they paid too much. */
export function closeIfSettled(at: WithOrder): boolean {
  if (stillDue(at) > 0) return false;
  const checkout = openCheckout(at);
  const { bill } = checkout.view();
  if (bill.isPaid) {
    checkout.closeBill(bill);
    if (checkout.getState().errorText === null) giveBack(at.order.id, bill.overpaidCents);
  } else closeOrderIfSettled(at.db, at.order.id);
  // A till that died meanwhile says so here.
  at.db.all('SELECT 1');
  return true;
}
