import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosOrderPaymentsDocument,
  PosPaymentReceiptsDocument,
  receiptsAmong,
  type OrderPayment,
  type PaymentReceipt,
} from '../../api/operations/customers/documents';
import { receiptNumberLabel, type VoidableReceipt } from '../../domain/documents/receipt-void';
import { PAYMENT_METHOD_LABELS } from '../../domain/payments/payment-method-labels';
import { PAYMENT_METHOD_RULES } from '../../domain/payments/payment-methods';

/** A payment of an order, with the receipt that the guest got for it. */
export interface OrderReceiptRow extends VoidableReceipt {
  paymentId: string;
  /** In Italian. */
  method: string;
  /** Nobody knows whether the money is back on the card once the receipt is void. */
  paidByGiftCard: boolean;
  /** Over the card terminal, which hears nothing of the void. */
  paidByCard: boolean;
  at: string;
  amountCents: number;
  /** "12-345"; null while no printer has given it one. */
  number: string | null;
}

export const CHECK_GIFT_CARD =
  'Pagato con una gift card: dopo l’annullo controllane il saldo, può non tornare da solo.';

export const readPaymentReceipts = async (
  { execute }: GraphqlExecutor,
  locationId: string,
  paymentId: string,
): Promise<PaymentReceipt[]> => receiptsAmong(await execute(PosPaymentReceiptsDocument, { paymentId, locationId }));

/** One that the hub has given up voids nothing. */
export const hasVoid = (receipts: readonly PaymentReceipt[]) =>
  receipts.some(({ kind, status }) => kind === 'void' && status !== 'discarded');

/** Whether the printer has voided the receipt, or the hub has given the void up. */
export async function isVoidOver(cloud: GraphqlExecutor, locationId: string, paymentId: string): Promise<boolean> {
  const receipts = await readPaymentReceipts(cloud, locationId, paymentId);
  return !hasVoid(receipts) || receipts.some(({ kind, voidedAt }) => kind === 'sale' && voidedAt !== null);
}

/** The payments of an order that have come in. */
export async function readOrderReceipts(
  cloud: GraphqlExecutor,
  locationId: string,
  orderId: string,
): Promise<OrderReceiptRow[]> {
  const { orderPayments } = await cloud.execute(PosOrderPaymentsDocument, { orderId, locationId });
  const rows: OrderReceiptRow[] = [];
  for (const payment of orderPayments.filter(({ status }) => status === 'completed')) {
    rows.push(rowOf(payment, await readPaymentReceipts(cloud, locationId, payment.id)));
  }
  return rows;
}

function rowOf(payment: OrderPayment, receipts: readonly PaymentReceipt[]): OrderReceiptRow {
  const sale = receipts.find(({ kind }) => kind === 'sale');
  return {
    paymentId: payment.id,
    method: PAYMENT_METHOD_LABELS[payment.method],
    paidByGiftCard: payment.method === 'giftCard',
    paidByCard: PAYMENT_METHOD_RULES[payment.method].taken === 'terminal',
    at: sale?.issuedAt ?? payment.createdAt,
    amountCents: payment.amountCents,
    provider: sale?.provider ?? null,
    number: sale ? receiptNumberLabel(sale.zRepNumber, sale.fiscalNumber) : null,
    voidedAt: sale?.voidedAt ?? null,
    voidRequested: hasVoid(receipts),
  };
}
