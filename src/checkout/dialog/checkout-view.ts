import { joined } from '../../domain/joined';
import { formatCents } from '../../domain/money/cents';
import { lotteryRowVisible } from '../../domain/payments/checkout/lottery-code';
import type { EqualSplitBase, PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import { nextEqualSplitBase } from '../../domain/payments/equal-split';
import { readCustomer } from '../../store/customers/customers';
import { hasPermission } from '../../store/permissions/active-permissions';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { unsettledCharges } from '../../store/payments/unsettled-charge';
import { currentPicks } from '../../sync/cloud-ids/line-renames';
import { cardInDoubtNotice, cardUnderWayReason } from '../card/unsettled-cards';
import { invoiceTileReason } from '../document/invoice-reasons';
import { onlineBlock } from '../loyalty/online-block';
import { isPaidInHand } from '../money-in-hand';
import { paidElsewhereNotice } from '../troubles-of-order';
import { readCardSetup } from '../payment-methods/card-setup';
import { methodAvailability, type MethodOffer } from '../payment-methods/method-availability';
import { amountToCharge, effectiveAmountValues, modeUnavailableReason } from '../rules/amount-modes';
import {
  checkoutCustomerKind,
  invoiceForPartReason,
  invoiceToFollowReason,
  lotteryCodeReason,
  lotteryCustomerNotice,
} from '../rules/checkout-customer';
import type { AmountValues } from '../rules/checkout-opening';
import { formRuleReason, primaryButton } from '../rules/primary-button';
import { paymentFormRule } from '../rules/record-request';
import { offersDeliveryNote, tillCheckoutPlan, type TillCheckoutPlan } from '../rules/till-plan';
import type { CheckoutServices } from '../services/checkout-services';
import type { DocumentOutlook } from '../services/document-outlook';
import { readBill, type Bill } from './bill';
import type { CheckoutOpened } from './checkout-opened';
import type { CheckoutState } from './checkout-state';

export interface CheckoutPlace {
  db: LocalDb;
  locationId: string;
  services: CheckoutServices;
}

/** What the choices of the operator come to with the order as it stands. */
export interface CheckoutView {
  bill: Bill;
  values: AmountValues;
  splitLocked: boolean;
  splitBase: EqualSplitBase;
  /** What a confirmation takes now. */
  amountCents: number;
  plan: TillCheckoutPlan;
  offers: readonly MethodOffer[];
  customer: CustomerRecord | null;
  outlook: DocumentOutlook;
  /** Why there is no pre-bill to choose. */
  preBillReason: string | null;
  /** Null where none can go with the goods. */
  deliveryNote: boolean | null;
  /** Null for a payment that takes no part in the lottery. */
  lottery: { reason: string | null; notice: string | null } | null;
  /** Null where no gift card can pay. */
  giftCard: { isChosen: boolean; offReason: string | null } | null;
  /** Null for a pre-bill, which takes no money. */
  form: PaymentFormValues | null;
  /** A guest may have paid by card already. */
  cardNotice: string | null;
  label: string;
  /** Why it can't be confirmed. */
  reason: string | null;
  /** Why nobody can pay this amount, whatever the method. */
  amountReason: string | null;
}

const INVOICE_CUSTOMER_REASON = 'Per la fattura serve un cliente: sceglilo qui sopra.';
const NOTHING_DUE_REASON = 'Questo ordine è già stato incassato.';
const IN_HAND_REASON =
  'Per questo conto c’è un incasso ancora da scrivere, perché la memoria è piena: non incassare di nuovo, fai spazio.';

export function checkoutView(
  { db, locationId, services }: CheckoutPlace,
  opened: CheckoutOpened,
  state: CheckoutState,
): CheckoutView {
  const { orderId, invoice } = opened;
  const bill = readBill(db, orderId);
  const { remainingCents, equalSplit } = bill;
  const { splitUnlocked, lotteryCode } = state;
  const splitLocked = equalSplit !== null && !splitUnlocked;
  const splitBase = nextEqualSplitBase(equalSplit, { unlocked: splitUnlocked, remainingCents });
  const values = effectiveAmountValues(payableValues(state.amount, bill), equalSplit, splitLocked);
  const dishes = bill.dishes.map(({ dish }) => dish);
  const amountCents = amountToCharge(values, dishes, remainingCents, splitBase);

  // One who was typed here a moment ago may have got the cloud's own id since.
  const askedId = state.selection.customerId && currentCustomerId(state.selection.customerId);
  const customer = askedId === null ? null : readCustomer(db, locationId, askedId);
  // Nobody gets an invoice whom the operator can't see: the cloud may know a customer before this till does.
  const plan = tillCheckoutPlan({ ...state.selection, customerId: customer && askedId });
  const { submission, selection } = plan;
  const { method, customerId } = selection;
  // Until it has a customer, an invoice is planned as a receipt. No gift card pays it all the same.
  const document = invoice ? 'invoice' : selection.document;
  const customerKind = checkoutCustomerKind(customer);
  const offers = methodAvailability(plan.methods, readCardSetup(db, locationId));
  const deliveryNote = offersDeliveryNote(plan, values.mode) ? state.deliveryNote : null;
  const outlook = services.documentOutlook(document, bill.orderId, deliveryNote === true);
  const takesGiftCard = document === 'receipt' && offers.length > 0 && hasPermission(db, locationId, 'loyalty.till');
  const giftCard = takesGiftCard
    ? { isChosen: state.giftCard.isChosen, offReason: onlineBlock(db, bill.orderId, services.online) }
    : null;
  const showsLottery = !giftCard?.isChosen && lotteryRowVisible({ document, method });
  const lottery = showsLottery
    ? { reason: lotteryCodeReason(lotteryCode), notice: lotteryCustomerNotice(lotteryCode, customerKind) }
    : null;

  const form =
    submission.kind === 'record'
      ? { ...values, method, customerId, customerKind, emissionType: submission.emissionType }
      : null;
  const formRule = form && paymentFormRule(form, amountCents, { remainingCents, equalSplit: splitBase });
  const button = primaryButton({
    submission: submission.kind,
    amountCents,
    alreadyPaid: remainingCents < bill.totalCents,
    services,
    outlookBlocked: outlook.blocked,
    invoiceBlockReason: invoiceTileReason(document, customer),
    invoiceToFollowReason:
      invoiceToFollowReason(method, customer) ?? invoiceForPartReason(method, amountCents, remainingCents),
    methodReason: offers.find((offer) => offer.method === method)?.reason ?? null,
    lotteryReason: lottery?.reason ?? null,
    formRule,
  });
  const missing = (invoice && customerId === null && INVOICE_CUSTOMER_REASON) || null;
  const inHand = form && isPaidInHand(db, bill.orderId, opened) ? IN_HAND_REASON : null;
  const charges = form ? unsettledCharges(db, bill.orderId) : [];
  const settled =
    inHand ??
    ((form && remainingCents === 0 && NOTHING_DUE_REASON) || null) ??
    cardUnderWayReason(charges, { amountCents, remainingCents });
  // Others may have paid since the way to pay was chosen.
  const unavailable = form && modeUnavailableReason(values.mode, bill);
  return {
    bill,
    values,
    splitLocked,
    splitBase,
    amountCents,
    plan,
    offers,
    customer,
    outlook,
    preBillReason: services.preBillReason(),
    deliveryNote,
    lottery,
    giftCard,
    form,
    cardNotice: joined(' ', cardInDoubtNotice(charges), form && paidElsewhereNotice(db, bill.orderId)) || null,
    label: invoice && form ? `Paga ${formatCents(amountCents)}` : button.label,
    reason: missing ?? settled ?? unavailable ?? button.reason,
    amountReason: settled ?? unavailable ?? formRuleReason(formRule),
  };
}

/** A dish that was picked may have been paid at another till meanwhile, taken off, or renamed by the cloud. */
function payableValues(values: AmountValues, { dishes }: Bill): AmountValues {
  const items = currentPicks(values.items).flatMap(({ orderItemId, quantity }) => {
    const available = dishes.find(({ dish }) => dish.id === orderItemId)?.available ?? 0;
    return available > 0 ? [{ orderItemId, quantity: Math.min(quantity, available) }] : [];
  });
  return { ...values, items };
}
