import { authorize } from '../../accounts/authorize/authorize';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { raiseCardAlert } from '../../card/alerts/card-alert';
import { chargedGuest } from '../../card/alerts/charged-guest';
import type { CheckoutSelection } from '../../domain/payments/checkout/checkout-plan';
import type { CheckoutDocument, PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { RegisterPrebillMode } from '../../domain/register/layout/buttons';
import { sendUnsentLines } from '../../orders/send-unsent-lines';
import { log } from '../../platform/log';
import { Observed } from '../../platform/observed';
import { newId } from '../../platform/random/new-id';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { compactCode } from '../../printers/copies/voucher-code';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import { customerInvoiceReady } from '../../store/customers/invoice-block';
import type { UserId } from '../../store/permissions/ids';
import { currentPicks } from '../../sync/cloud-ids/line-renames';
import { doCloseOrder, doCloseOverpaidOrder } from '../../sync/gestures/order/order-life';
import { CardFlow, type CheckoutDesk } from '../card/card-flow';
import { noticeOf } from '../card/card-texts';
import { spendGiftCard } from '../gift-cards/spend-gift-card';
import { noteMoneyInHand } from '../money-in-hand';
import { isTerminalMethod } from '../payment-methods/card-route';
import { continuesEqualSplit } from '../rules/amount-modes';
import { checkoutOpening, type AmountValues } from '../rules/checkout-opening';
import { resolveQuickPrint } from '../rules/quick-print';
import { tillAfterCustomerChange } from '../rules/till-plan';
import { preBillFailure } from '../services/pre-bill-failure';
import { approveDiscard, checkoutPrebillAction, checkoutPrebillArms, orderedLines } from '../services/pre-bill-actions';
import { readBill, type Bill } from './bill';
import type { CheckoutOpened } from './checkout-opened';
import type { CheckoutStage, CheckoutState } from './checkout-state';
import { checkoutView, type CheckoutPlace, type CheckoutView } from './checkout-view';
import {
  GIFT_CARD_IN_DOUBT,
  giftCardRefused,
  ORDER_CLOSED,
  recordConfirmed,
  type ConfirmedPayment,
} from './confirmed-payment';

/** What the checkout needs of the register that opened it. */
export interface CheckoutHost extends CheckoutPlace {
  /** The mode of the register's pre-bill button. */
  prebillMode?: RegisterPrebillMode;
  /** Prints the pre-bill and gives up the order. Called once the checkout has closed, with who has approved it already. */
  onPrebillDiscard(signer: UserId | null): void;
  /** `isPaidAhead` when its order was just paid, and stays open until the kitchen begins it. */
  onClose(isPaidAhead?: boolean): void;
  /** Something about the order was written. */
  onChanged(): void;
}

const BILL_CHANGED = 'Il conto è cambiato: controlla la cifra e conferma di nuovo.';

/** What somebody says yes to: so much of the bill, on a document in this name. */
const paidFor = ({ amountCents, bill, customer, form, cardNotice }: CheckoutView): string =>
  JSON.stringify([
    amountCents,
    bill.remainingCents,
    cardNotice,
    form?.emissionType === 'invoice' && customerLabel(customer ?? {}, ''),
  ]);

/**
 * One opening of the checkout. It stands beside the drawing, so that every tap works on what is stored at that instant,
 * however fast they come.
 */
export class Checkout {
  readonly opened: CheckoutOpened;
  private host: CheckoutHost;
  private readonly state: Observed<CheckoutState>;
  /** Money is being taken, or was: until the next part of a split every other press does nothing. */
  private busy = false;
  private isInFront = true;
  /** It has confirmed something, or shown what was in the way: also a button that names the method waits then. */
  private waitsForPress = false;
  /** What was on the order when somebody approved that it is given up. */
  private approvedLines = '';
  readonly card = new CardFlow({
    place: () => this.host,
    stage: () => this.held.stage,
    show: (stage) => this.show(stage),
    release: () => void (this.busy = false),
    claim: () => this.isInFront && !this.busy && (this.busy = true),
    record: (...payment) => this.record(...payment),
  });

  constructor(opened: CheckoutOpened, host: CheckoutHost) {
    this.opened = opened;
    this.host = host;
    this.state = new Observed(this.begin(opened.invoice ? 'cash' : (opened.quick ?? undefined)));
  }

  private begin(quickMethod?: PaymentMethod): CheckoutState {
    const { orderId, invoice } = this.opened;
    const { customerId: ownId, equalSplit } = readBill(this.host.db, orderId);
    const customerId = invoice?.customerId ?? ownId;
    const { step, amount, selection } = checkoutOpening({ quickMethod, equalSplit, customerId });
    return {
      stage: { kind: step },
      amount,
      selection: invoice ? { ...selection, document: 'invoice' } : selection,
      splitUnlocked: false,
      deliveryNote: false,
      lotteryCode: '',
      giftCard: { isChosen: false, code: '', failures: 0 },
      discardSigner: null,
      errorText: null,
    };
  }

  readonly getState = (): CheckoutState => this.state.get();

  /** Others may have closed the bill while somebody chooses how it is paid. */
  stageOn({ isOpen }: Bill): CheckoutStage {
    const { stage } = this.held;
    return !isOpen && (stage.kind === 'amount' || stage.kind === 'document') ? ORDER_CLOSED : stage;
  }

  readonly subscribe = (listener: () => void) => this.state.subscribe(listener);

  private get held(): CheckoutState {
    return this.state.get();
  }

  private set(changes: Partial<CheckoutState>): void {
    this.state.patch(changes);
  }

  /** The register was drawn again, with other services perhaps. */
  serve(host: CheckoutHost, isInFront: boolean): void {
    this.host = host;
    if (!isInFront) this.leave();
    this.isInFront = isInFront;
  }

  view(): CheckoutView {
    return checkoutView(this.host, this.opened, this.held);
  }

  readonly editAmount = (edit: (values: AmountValues) => Partial<AmountValues>): void => {
    const amount = { ...this.held.amount, items: currentPicks(this.held.amount.items) };
    this.set({ amount: { ...amount, ...edit(amount) } });
  };

  readonly unlockSplit = (): void => this.set({ splitUnlocked: true });

  readonly showAmount = (): void => this.set({ stage: { kind: 'amount' }, errorText: null });

  readonly showDocument = (): void => this.set({ stage: { kind: 'document' } });

  private select(changes: Partial<CheckoutSelection>): void {
    this.set({ selection: { ...this.held.selection, ...changes } });
  }

  readonly pickDocument = (document: CheckoutDocument): void => {
    if (document !== 'pre_bill') this.set({ discardSigner: null });
    this.select({ document });
  };

  readonly pickMethod = (method: PaymentMethod): void => {
    this.editGiftCard({ isChosen: false });
    this.select({ method });
  };

  readonly editGiftCard = (changes: Partial<CheckoutState['giftCard']>): void =>
    this.set({ giftCard: { ...this.held.giftCard, ...changes } });

  readonly pickCustomer = (customerId: string | null): void => {
    const { db, locationId } = this.host;
    const isReady = customerId !== null && customerInvoiceReady(readCustomer(db, locationId, customerId));
    const selection = tillAfterCustomerChange(this.held.selection, customerId, isReady);
    this.select(this.opened.invoice ? { ...selection, document: 'invoice' } : selection);
  };

  /** The chosen customer was corrected, or turned out to be another. */
  readonly customerSaved = (customerId: string): void => {
    if (customerId === this.view().plan.selection.customerId) this.set({});
    else this.pickCustomer(customerId);
  };

  readonly toggleDeliveryNote = (): void => this.set({ deliveryNote: !this.held.deliveryNote });

  readonly writeLotteryCode = (lotteryCode: string): void => this.set({ lotteryCode });

  get canArmDiscard(): boolean {
    return checkoutPrebillArms(this.host.prebillMode);
  }

  /** From now on the pre-bill also gives up the order, if somebody approves. */
  readonly armDiscard = async (): Promise<void> => {
    const { db, locationId } = this.host;
    const { orderId } = this.opened;
    const discardSigner = await approveDiscard(db, orderId, () => authorize({ gesture: 'discardOrder', locationId }));
    if (discardSigner === null) return;
    this.approvedLines = orderedLines(db, orderId);
    this.set({ discardSigner, selection: { ...this.held.selection, document: 'pre_bill' } });
  };

  /**
   * A button that names the method takes a receipt's money without asking, when nothing is in the way. Where the
   * receipt doesn't come out now, or a card may have paid already, the operator reads so first, and nothing is taken under their
   * eyes because a line has come back. An invoice can't be taken back, and always waits for a press; one to
   * follow may also want its delivery note.
   */
  confirmsItself({ form, reason, outlook, giftCard, cardNotice }: CheckoutView): boolean {
    const { quick, invoice } = this.opened;
    const isOpening = !this.waitsForPress && this.held.stage.kind === 'document';
    const isAsked = quick !== null && !invoice && isOpening;
    const isReceipt = form?.emissionType === 'receipt' && form.method !== 'fatturaASeguire';
    // The button's own method stays chosen below a gift card.
    const isToldFirst = outlook.comesLater || cardNotice !== null;
    return isAsked && isReceipt && !giftCard?.isChosen && reason === null && !isToldFirst;
  }

  confirmByItself(seen: CheckoutView): void {
    if (this.confirmsItself(seen)) this.confirm(seen);
    else this.waitsForPress = true;
  }

  /** When the order has changed under the operator's eyes, they look again first. */
  private stillAs(seen: CheckoutView): CheckoutView | null {
    if (this.busy) return null;
    let now: CheckoutView;
    try {
      now = this.view();
    } catch (error) {
      log.error('cassa: conto non riletto, non è stato incassato niente', error);
      this.set({ errorText: 'Non è stato possibile rileggere il conto: riprova.' });
      return null;
    }
    const isSame = paidFor(now) === paidFor(seen);
    const isChanged = now.form !== null && !isSame;
    this.set({ errorText: now.bill.isOpen && isChanged ? BILL_CHANGED : null });
    if (!now.bill.isOpen) this.show(ORDER_CLOSED);
    return now.bill.isOpen && !isChanged ? now : null;
  }

  /** Ends an order on which there is nothing to take. */
  closeBill(seen: Bill): void {
    const { db, onChanged } = this.host;
    const { orderId, isOpen, isPaid, overpaidCents, overInvoicedCents } = readBill(db, this.opened.orderId);
    // Somebody may have ordered more, or sent another dish back.
    const isAsSeen = isPaid && overpaidCents === seen.overpaidCents && overInvoicedCents === seen.overInvoicedCents;
    if (isOpen && !isAsSeen) return this.set({ errorText: BILL_CHANGED });
    try {
      // A coffee on the house has to be made, too.
      if (isOpen && resolveQuickPrint(this.opened.print).sendUnsent) sendUnsentLines(db, orderId);
      if (isOpen && overpaidCents > 0) doCloseOverpaidOrder(db, orderId, overpaidCents);
      else if (isOpen) doCloseOrder(db, orderId);
    } catch (error) {
      log.error('cassa: conto pagato non chiuso', orderId, error);
      return this.set({ errorText: 'Il conto non si è chiuso: riprova.' });
    }
    onChanged();
    this.close();
  }

  /** Does what the operator has `seen`. */
  confirm(seen: CheckoutView): void {
    this.waitsForPress = true;
    const now = this.stillAs(seen);
    if (!now || now.reason !== null) return;
    this.busy = true;
    if (now.form) this.take(now);
    else this.printPreBill(now);
  }

  async payByGiftCard(executor: GraphqlExecutor, seen: CheckoutView, amountCents: number): Promise<void> {
    const now = this.stillAs(seen);
    if (!now) return;
    this.busy = true;
    const { db, locationId } = this.host;
    const code = compactCode(this.held.giftCard.code);
    this.show({ kind: 'gift_card', amountCents });
    const input = { locationId, orderId: now.bill.orderId, code, amountCents };
    const outcome = await spendGiftCard(db, executor, input, this.waitForDisk).catch((error: unknown) => {
      log.error('cassa: pagamento con gift card non scritto', error);
      return { kind: 'unknown' } as const;
    });
    if (outcome.kind === 'refused') {
      this.busy = false;
      this.editGiftCard({ failures: this.held.giftCard.failures + 1 });
      if (!this.isInFront) return this.show(giftCardRefused(outcome.text));
      return this.set({ stage: { kind: 'document' }, errorText: outcome.text });
    }
    if (outcome.kind === 'unknown') return this.show(GIFT_CARD_IN_DOUBT);
    await onceDiskIsWell(() => {
      this.host.onChanged();
      this.goOn(false);
    });
  }

  private printPreBill({ bill }: CheckoutView): void {
    const { db, services, prebillMode, onClose, onPrebillDiscard } = this.host;
    const { discardSigner } = this.held;
    try {
      if (checkoutPrebillAction(prebillMode, discardSigner !== null) === 'discard') {
        const isAsApproved = orderedLines(db, bill.orderId) === this.approvedLines;
        onClose();
        return onPrebillDiscard(isAsApproved ? discardSigner : null);
      }
      services.printPreBill(bill.orderId);
      onClose();
    } catch (error) {
      log.error('cassa: preconto non stampato', error);
      this.busy = false;
      this.set({ errorText: preBillFailure(error) });
    }
  }

  private take({ form, bill, amountCents, splitBase, deliveryNote }: CheckoutView): void {
    const payment: ConfirmedPayment = {
      orderId: bill.orderId,
      form: form!,
      amountCents,
      splitBase,
      deliveryNote: deliveryNote === true,
      lotteryCode: this.held.lotteryCode,
      print: this.opened.print,
    };
    if (isTerminalMethod(form!.method)) this.card.take(payment);
    else void this.record(payment);
  }

  private readonly record: CheckoutDesk['record'] = (payment, { key = newId(), card = null, staysOpen } = {}) =>
    onceDiskIsWell(() => {
      const failure = recordConfirmed(this.host, payment, key, card, this.held.stage.kind === 'storing');
      if (failure) this.show(failure);
      this.host.onChanged();
      if (failure || staysOpen) return failure === null;
      const { remainingCents } = readBill(this.host.db, payment.orderId);
      this.goOn(continuesEqualSplit(payment.form.mode, remainingCents));
      return true;
    }, this.keepInHand).finally(() => noteMoneyInHand(this.opened, false));

  private readonly keepInHand = (): void => {
    noteMoneyInHand(this.opened, true, this.opened.orderId);
    this.waitForDisk();
  };

  private readonly waitForDisk = (): void => this.show({ kind: 'storing' });

  private startNextPart(): void {
    this.busy = false;
    this.set({ ...this.begin(), giftCard: this.held.giftCard });
  }

  /** After a verdict that the operator has read. */
  readonly goOn = (nextPart: boolean): void => {
    const { isOpen, isPaid, waitsForKitchen, overpaidCents } = readBill(this.host.db, this.opened.orderId);
    const isPaidAhead = isOpen && isPaid && waitsForKitchen && overpaidCents === 0;
    // Any other paid bill that is still open has something to say first.
    if (nextPart || (isOpen && isPaid && !isPaidAhead)) this.startNextPart();
    else this.end(isPaidAhead);
  };

  /** What comes when something else is in front is told there. */
  private readonly show = (stage: CheckoutStage): void => {
    this.set({ stage });
    if (!this.isInFront) this.tellElsewhere();
  };

  private tellElsewhere(): void {
    const notice = noticeOf(this.held.stage);
    const guest = chargedGuest(this.host.db, this.opened.orderId);
    if (notice) raiseCardAlert({ title: `${notice.title} · ${guest}`, body: notice.body });
  }

  /** After something went wrong that another try can put right. */
  readonly backToMethod = (): void => {
    this.busy = false;
    if (this.opened.quick === null) this.showDocument();
    else this.close();
  };

  /** A payment that ends late must not close what was opened since. */
  readonly close = (): void => this.end(false);

  private end(isPaidAhead: boolean): void {
    if (!this.isInFront) return;
    this.isInFront = false;
    this.host.onClose(isPaidAhead);
  }

  /** Somebody rings, another order is opened, or the register is gone: what nobody has read yet goes along. */
  readonly leave = (): void => {
    if (!this.isInFront) return;
    this.isInFront = false;
    this.tellElsewhere();
  };
}
