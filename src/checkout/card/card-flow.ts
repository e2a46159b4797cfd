import { raiseCardAlert } from '../../card/alerts/card-alert';
import { cardTxInFlight } from '../../card/card-tx-in-flight';
import { log } from '../../platform/log';
import { newId } from '../../platform/random/new-id';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import type { CardWaitStage, CheckoutStage } from '../dialog/checkout-state';
import type { CheckoutPlace } from '../dialog/checkout-view';
import { noLongerDue, type ChargedCard, type ConfirmedPayment } from '../dialog/confirmed-payment';
import { cardRoute } from '../payment-methods/card-route';
import { readCardSetup } from '../payment-methods/card-setup';
import { continuesAfterCardVerdict } from '../rules/amount-modes';
import { askCardOutcome } from './ask-card-outcome';
import { nothingCharged, type CardCharge, type CardStop } from './card-charge';
import { readCardRoad, type CardPort } from './card-road';
import { stoppedStageOf } from './card-texts';
import { chargeCard } from './charge-card';
import { chargeDetached } from './detached-charge';

/** What the card flow has the checkout do. */
export interface CheckoutDesk {
  place(): CheckoutPlace;
  stage(): CheckoutStage;
  show(stage: CheckoutStage): void;
  /** Lets go of the buttons. */
  release(): void;
  /** Takes them again; not while something else has them. */
  claim(): boolean;
  /** Answers whether the payment is written; what went wrong otherwise is shown. */
  record(payment: ConfirmedPayment, how?: { key?: string; card?: ChargedCard; staysOpen?: boolean }): Promise<boolean>;
}

const SLOW_AFTER_MS = 15_000;

/** Takes a payment by card, the way this till takes cards. */
export class CardFlow {
  private readonly desk: CheckoutDesk;
  private waiting: AbortController | null = null;
  /** What waits for a decision while the terminal can't be reached. */
  private unreached: { payment: ConfirmedPayment; port: CardPort } | null = null;

  constructor(desk: CheckoutDesk) {
    this.desk = desk;
  }

  take(payment: ConfirmedPayment): void {
    void onceDiskIsWell(() => this.begin(payment));
  }

  private begin(payment: ConfirmedPayment): void {
    const { desk } = this;
    const { db, locationId, services } = desk.place();
    if (cardRoute(readCardSetup(db, locationId)).kind !== 'terminal') return void desk.record(payment);
    const { offlineNotice, port, waitsForOutcome } = readCardRoad(db, locationId);
    if (offlineNotice !== null && !services.online) {
      // Whoever cancels goes on in the checkout.
      desk.release();
      return raiseCardAlert({
        title: 'Scambio importo non possibile',
        body: offlineNotice,
        onConfirm: () => void (desk.claim() && desk.record(payment)),
      });
    }
    if (waitsForOutcome) void this.charge(payment, port);
    else if (cardTxInFlight(db)) desk.show(stoppedStageOf(nothingCharged('terminal_busy')));
    else void this.recordFirst(payment, port);
  }

  private async recordFirst(payment: ConfirmedPayment, port: CardPort): Promise<void> {
    const { db } = this.desk.place();
    const paymentId = newId();
    if (!(await this.desk.record(payment, { key: paymentId }))) return;
    const { orderId, amountCents } = payment;
    const orderRef = await onceDiskIsWell(() => this.orderRef(orderId));
    chargeDetached(db, { orderId, amountCents, orderRef, port, paymentId }).catch((error: unknown) =>
      log.error('cassa: transazione non legata al suo incasso', error),
    );
  }

  private async charge(payment: ConfirmedPayment, port: CardPort): Promise<void> {
    const { desk } = this;
    const { orderId, amountCents } = payment;
    desk.show({ kind: 'card', amountCents, progress: 'preparing', phase: 'waiting', isSlow: false });
    // Another try may come minutes later.
    const { obstacle, orderRef } = await onceDiskIsWell(() => ({
      obstacle: noLongerDue(desk.place().db, payment),
      orderRef: this.orderRef(orderId),
    }));
    if (obstacle) return desk.show(obstacle);
    const { signal } = (this.waiting = new AbortController());
    const slow = setTimeout(() => this.patch({ isSlow: true }), SLOW_AFTER_MS);
    const charge = await chargeCard(desk.place().db, {
      orderId,
      amountCents,
      orderRef,
      port,
      signal,
      onState: (progress) => this.patch({ progress }),
    });
    clearTimeout(slow);
    this.waiting = null;
    if (signal.aborted) await this.settleAsked(payment, charge, port);
    else if (charge.kind === 'approved') await this.record(payment, charge);
    else this.stop(payment, charge, port);
  }

  /** The charge names its payment, so that it is recorded once whoever does it. */
  private record(payment: ConfirmedPayment, card: ChargedCard, staysOpen = false): Promise<boolean> {
    return this.desk.record(payment, { key: card.stamp.cardTxId, card, staysOpen });
  }

  private stop(payment: ConfirmedPayment, stop: CardStop, port: CardPort): void {
    const { code, title, body } = stop;
    if (code !== 'unreachable') return this.desk.show(stoppedStageOf(stop));
    this.unreached = { payment, port };
    this.desk.show({ kind: 'unreachable', title, body });
  }

  /** The payment on the terminal goes on all the same. */
  readonly stopWaiting = (): void => {
    this.patch({ phase: 'asking' });
    this.waiting?.abort();
  };

  readonly askToStop = (): void => this.patch({ phase: 'confirm' });
  readonly keepWaiting = (): void => this.patch({ phase: 'waiting' });

  private async settleAsked(payment: ConfirmedPayment, charge: CardCharge, port: CardPort): Promise<void> {
    const { db, services } = this.desk.place();
    const asked = await askCardOutcome(db, charge, port);
    if (asked.kind !== 'approved') {
      const { amountCents } = payment;
      return this.desk.show({ kind: 'card_verdict', verdict: asked.kind, amountCents, nextPart: false });
    }
    if (!(await this.record(payment, asked, true))) return;
    const { orderId, form } = payment;
    const leftCents = await onceDiskIsWell(() =>
      services.remainingCents(orderId, orderTotals(db, this.currentId(orderId)).totalCents),
    );
    const nextPart = continuesAfterCardVerdict('paid', form.mode, leftCents);
    this.desk.show({ kind: 'card_verdict', verdict: 'paid', amountCents: asked.amountCents, nextPart });
  }

  readonly tryAgain = (): void => {
    const unreached = this.takeUnreached();
    if (unreached) void this.charge(unreached.payment, unreached.port);
  };

  readonly recordByHand = (): void => {
    const unreached = this.takeUnreached();
    if (unreached) void this.desk.record(unreached.payment);
  };

  /** Decided once, however fast the taps come. */
  private takeUnreached() {
    const { unreached } = this;
    this.unreached = null;
    return this.desk.stage().kind === 'unreachable' ? unreached : null;
  }

  private patch(changes: Partial<CardWaitStage>): void {
    const stage = this.desk.stage();
    if (stage.kind === 'card') this.desk.show({ ...stage, ...changes });
  }

  private currentId(orderId: string): string {
    return resolveOrderId(this.desk.place().db, orderId) ?? orderId;
  }

  private orderRef(askedId: string): string {
    const orderId = this.currentId(askedId);
    return readOrder(this.desk.place().db, orderId)?.displayNumber ?? orderId.slice(0, 8);
  }
}
