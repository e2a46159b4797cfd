import type { CommandKind } from '../../../../domain/commands/command-kinds';
import { isRecord, parseJson, type JsonObject } from '../../../../domain/json';
import type { LocalDb } from '../../../../store/local-db';
import type { CommandForm } from '../../../outbox/queue/command-moves';
import type { QueuedCommand } from '../../../outbox/queue/queued-command';
import { fateOfRefused } from '../fate-of-refused';
import { asPlainAmount } from './as-plain-amount';
import { deliveryWithoutZone } from './delivery-without-zone';
import { dishAsFreeLine, foldChangesOf } from './dish-as-free-line';
import { remainingCustomerId } from './remaining-customer';
import { vatRateInstead } from './vat-rate-instead';

interface Refused {
  db: LocalDb;
  command: QueuedCommand;
  input: JsonObject;
  rule: string;
}

type Forming = (refused: Refused) => CommandForm | JsonObject | null;

const withRemainingCustomer: Forming = ({ db, input }) => ({
  ...input,
  customerId: remainingCustomerId(db, String(input.locationId), String(input.customerId)),
});

/** What the cloud takes instead of each kind; null when it can't be put in other words. */
const FORMS: Partial<Record<CommandKind, Forming>> = {
  addOrderItem({ db, command }) {
    const variables = dishAsFreeLine(db, command);
    if (variables === null) return null;
    foldChangesOf(db, variables);
    return { kind: 'addFreeOrderItem', variables };
  },
  addFreeOrderItem({ db, input }) {
    const vatRate = vatRateInstead(db, String(input.locationId), Number(input.vatRate), String(input.id));
    return vatRate === null ? null : { ...input, vatRate };
  },
  addOrderCourse: ({ input }) => ({ ...input, productId: null }),
  submitOrder: ({ input }) => ({ ...input, reprintSingleSheet: false }),
  // The guests still sit somewhere.
  createOrder: ({ input }) => ({ ...input, tableId: null }),
  setOrderCustomer: withRemainingCustomer,
  setOrderPickup: withRemainingCustomer,
  setOrderDelivery: ({ db, command, input, rule }) =>
    rule === 'order_address_not_found' ? { ...input, addressId: null } : deliveryWithoutZone(db, command, input),
  recordPayment: ({ db, input, rule }) => PAYMENT_FORMS[rule]?.(db, input) ?? null,
};

/** The amount is in the drawer and on the receipt: it stays as it is, whatever else the payment said. */
const PAYMENT_FORMS: Partial<Record<string, (db: LocalDb, input: JsonObject) => JsonObject | null>> = {
  customer_not_found(db, { customerId, ...input }) {
    const remaining = remainingCustomerId(db, String(input.locationId), String(customerId));
    if (remaining !== null) return { ...input, customerId: remaining };
    return input.emissionType === 'invoice' ? null : input;
  },
  order_item_not_found: (_db, input) => asPlainAmount(input),
  charged_amount_mismatch: (_db, input) => asPlainAmount(input),
  lottery_code_invalid: (_db, { lotteryCode: _, ...input }) => input,
  delivery_note_requires_invoice_to_follow: (_db, { deliveryNote: _, ...input }) => input,
};

/** A dish that was eaten is on the bill, and the bill is there, whatever the cloud has against them. */
const HAS_HAPPENED: ReadonlySet<string> = new Set(['addOrderItem', 'createOrder']);

/** Null when the cloud would get the same again. */
export function inAnotherForm(db: LocalDb, command: QueuedCommand, rule: string): CommandForm | null {
  const input = parseJson(command.variables);
  const isMeant = HAS_HAPPENED.has(command.kind) || fateOfRefused(command.kind, rule) === 'sendInAnotherForm';
  if (!isMeant || !isRecord(input)) return null;
  const formed = FORMS[command.kind as CommandKind]?.({ db, command, input, rule }) ?? null;
  if (formed === null) return null;
  const form = isForm(formed) ? formed : { variables: formed };
  return form.kind === undefined && JSON.stringify(form.variables) === command.variables ? null : form;
}

const isForm = (formed: CommandForm | JsonObject): formed is CommandForm => 'variables' in formed;
