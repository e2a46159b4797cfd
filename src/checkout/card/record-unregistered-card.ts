import { cardTxById } from '../../card/ledger/card-tx';
import { formatCents } from '../../domain/money/cents';
import { log } from '../../platform/log';
import { readCustomer } from '../../store/customers/customers';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { readLocalPayment } from '../../store/payments/local-payment';
import { readSelectedTerminalId } from '../../store/settings/session-choice';
import { checkoutCustomerKind, initialCheckoutCustomerId } from '../rules/checkout-customer';
import { INPUT_RULE_TEXT, recordRequest } from '../rules/record-request';
import type { CheckoutServices } from '../services/checkout-services';
import { billForCharge } from './bill-for-charge';
import { stampOf } from './card-charge';
import { formWithAmount } from './form-with-amount';

export type RecordedCharge = { ok: true } | { ok: false; reason: string };

const refused = (reason: string): RecordedCharge => ({ ok: false, reason });

const WHOLE_BILL = {
  mode: 'full',
  method: 'card',
  emissionType: 'receipt',
  amountInput: '',
  splitParts: '',
  partsCovered: '',
  items: [],
} as const;

/** Records the payment that an approved charge never became. The charge's id keeps it from being recorded twice. */
export function recordUnregisteredCard(
  db: LocalDb,
  services: Pick<CheckoutServices, 'recordPayment' | 'remainingCents'>,
  locationId: string,
  txId: string,
): RecordedCharge {
  if (readLocalPayment(db, txId)) return { ok: true };
  const tx = cardTxById(db, txId);
  if (!tx || tx.kind !== 'payment' || tx.state !== 'approved' || tx.orderId === null)
    return refused('Questa transazione non è un pagamento approvato di un ordine.');
  const { amountCents } = tx;
  const order = readOrder(db, tx.orderId);
  if (order?.locationId !== locationId)
    return refused('L’ordine non è più su questa cassa: registra l’incasso dalla cassa web sullo stesso ordine.');
  const dueOn = (id: string) => services.remainingCents(id, orderTotals(db, id).totalCents);
  const customerId = initialCheckoutCustomerId(order);
  const customer = customerId === null ? null : readCustomer(db, locationId, customerId);
  const form = { ...WHOLE_BILL, customerId, customerKind: checkoutCustomerKind(customer) };
  try {
    const orderId = billForCharge(db, tx, order, dueOn(order.id));
    const remainingCents = dueOn(orderId);
    const built = recordRequest({
      orderId,
      locationId,
      values: formWithAmount(form, amountCents, { remainingCents, dishes: [], paymentsUnknown: false }),
      options: { idempotencyKey: txId, terminalId: readSelectedTerminalId(db), remainingCents },
      askedCents: amountCents,
      card: { amountCents, stamp: stampOf(txId, tx) },
    });
    if (!built.ok) return refused(`Non si può registrare: ${INPUT_RULE_TEXT[built.rule]}.`);
    services.recordPayment(built.request);
    return { ok: true };
  } catch (error) {
    log.error('carta non registrata: incasso non scritto', { txId }, error);
    const amount = formatCents(amountCents);
    return refused(
      `Questa cassa non è riuscita a scrivere l’incasso di ${amount}: riprova, o registralo dalla cassa web.`,
    );
  }
}
