import { beforeEach, describe, expect, it, vi } from 'vitest';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { JsonObject } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { markPaymentSynced, readLocalPayment } from '../../../store/payments/local-payment';
import { takePayment } from '../../../store/payments/payment-fixtures';
import { writeSessionChoice, type DeviceMode } from '../../../store/settings/session-choice';
import { nextSendable } from '../../outbox/queue/next-sendable';
import { queued } from '../../outbox/queue/outbox-fixture';
import { readCommand } from '../../outbox/queue/outbox-queries';
import { discardCommandsWith } from '../../outbox/queue/command-moves';
import type { CommandSender, PrintLedgerMarks } from '../command-sender';
import { sendOne } from '../send-one';

let db: LocalDb;
beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  db = newTillDb();
});

const refusal = (code: string, rule?: string, facts: JsonObject = {}) =>
  new GraphqlRequestError(rule ?? code, { serverAnswered: true, code, extensions: { code, rule, ...facts } });
const orderRule = (rule: string, facts?: JsonObject) => refusal('ORDERS_VALIDATION_ERROR', rule, facts);
const receiptRule = (rule: string) => refusal('RECEIPT_PRINT_VALIDATION_ERROR', rule);
const denied = refusal('PERMISSION_DENIED');

const ledger = () => ({
  markUploaded: vi.fn<PrintLedgerMarks['markUploaded']>(),
  markUploadRefused: vi.fn<PrintLedgerMarks['markUploadRefused']>(),
  giveUpDigitalCopy: vi.fn<PrintLedgerMarks['giveUpDigitalCopy']>(),
});

/** Sends the command into this error. */
async function refuse(id: string, error: unknown, printLedger?: PrintLedgerMarks) {
  const sender: CommandSender = { execute: async () => Promise.reject(error), printLedger };
  const outcome = await sendOne(sender, db, readCommand(db, id)!);
  const { state, attempts } = readCommand(db, id)!;
  const [{ rule }] = db.all<{ rule: string | null }>('SELECT rule FROM outbox_command WHERE id = ?', [id]) as [never];
  return [outcome, state, attempts, rule];
}

const RETRIED = ['retried', 'pending', 1, null];
const UNCOUNTED = ['retried', 'pending', 0, null];
const UNANSWERED = ['unanswered', 'pending', 0, null];
const DONE = ['sent', 'done', 0, null];
const flagged = (rule: string) => ['flagged', 'flagged', 0, rule];
const discarded = (rule: string) => ['flagged', 'discarded', 0, rule];

it.each<[kind: CommandKind, error: Error, after: unknown[], mode?: DeviceMode]>([
  ['addOrderItem', new TypeError('Network request failed'), UNANSWERED],
  ['recordReceiptSentToPrinter', new GraphqlRequestError('HTTP 503', { httpStatus: 503 }), UNANSWERED],
  ['recordPayment', refusal('THROTTLED'), UNCOUNTED],
  ['recordPayment', refusal('UNAUTHENTICATED'), UNCOUNTED],
  ['recordPayment', new GraphqlRequestError('HTTP 401', { serverAnswered: true, httpStatus: 401 }), UNCOUNTED],
  ['addOrderItem', refusal('SOMETHING_NEW', 'order_not_open'), RETRIED],
  ['addOrderItem', orderRule('a_rule_of_tomorrow'), RETRIED],
  ['addOrderItem', orderRule('invalid_quantity'), flagged('invalid_quantity')],
  ['addOrderItem', denied, flagged('permission_missing')],
  ['addOrderItem', orderRule('order_not_found'), flagged('order_not_found')],
  ['addOrderItem', orderRule('order_not_found'), RETRIED, 'handheld'],
  ['recordPayment', orderRule('order_not_found'), flagged('order_not_found')],
  ['recordPayment', orderRule('order_not_found'), RETRIED, 'handheld'],
  ['recordPayment', refusal('PAYMENTS_VALIDATION_ERROR', 'payment_id_taken'), flagged('payment_id_taken')],
  ['sendOrderCourse', orderRule('course_has_no_items'), DONE],
  ['removeOrderItem', orderRule('item_already_deleted'), DONE],
  ['removeOrderItem', orderRule('order_item_not_found'), DONE],
  ['removeOrderItem', orderRule('order_item_not_found'), RETRIED, 'handheld'],
  ['updateOrderItem', orderRule('item_already_deleted'), discarded('item_already_deleted')],
  [
    'closeOrder',
    orderRule('order_reconcile_conflict', { currentStatus: 'closed' }),
    discarded('order_reconcile_conflict'),
  ],
  [
    'closeOrder',
    orderRule('order_reconcile_conflict', { currentStatus: 'canceled' }),
    discarded('order_reconcile_conflict'),
  ],
  ['moveOrderToTable', orderRule('table_occupied'), discarded('table_occupied')],
  ['recordFiscalZReport', denied, ['parked', 'parked', 0, null]],
  ['recordReceiptPrintFailure', receiptRule('receipt_not_requested'), RETRIED],
  ['recordReceiptPrintFailure', receiptRule('receipt_discarded'), flagged('receipt_discarded')],
  ['requestUrgentReceipt', receiptRule('receipt_not_requested'), RETRIED],
  ['requestUrgentReceipt', receiptRule('receipt_not_printed_in_location'), DONE],
  ['attachReceiptDigitalCopy', receiptRule('receipt_not_requested'), RETRIED],
  ['attachReceiptDigitalCopy', receiptRule('receipt_not_printed_in_location'), DONE],
])('settles a refused %s: %s', async (kind, error, after, mode = 'till') => {
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'cassa-1', menuId: 'menu', mode });
  const id = queued(db, 'order', { kind });
  expect(await refuse(id, error)).toEqual(after);
});

it('waits for the mother till with what the kitchen is to cook, however long she is off', async () => {
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'palmare', menuId: 'menu', mode: 'handheld' });
  const [dish, send] = (['addOrderItem', 'submitOrder'] as const).map((kind) => queued(db, 'order', { kind }));
  for (const id of [dish!, send!]) expect(await refuse(id, orderRule('order_not_found'))).toEqual(UNCOUNTED);
});

it('sends a dish without its course to a cloud that knows no courses', async () => {
  const id = queued(db, 'order', { variables: { id: 'dish', courseItemId: 'course' } });
  const message = 'Field "courseItemId" is not defined by type "AddOrderItemInput".';
  expect(await refuse(id, new GraphqlRequestError(message, { serverAnswered: true }))).toEqual(RETRIED);
  expect(readCommand(db, id)!.variables).toBe('{"id":"dish"}');
});

it('shows on the payment why the cloud refused it', async () => {
  takePayment(db, 'cash');
  const id = queued(db, 'order', { kind: 'recordPayment', variables: { idempotencyKey: 'cash' } });
  await refuse(id, refusal('PAYMENTS_VALIDATION_ERROR', 'charged_amount_mismatch'));
  expect(readLocalPayment(db, 'cash')).toMatchObject({
    refusedRule: 'charged_amount_mismatch',
    refusedCommandId: id,
    syncedAt: null,
  });
});

describe('an order that has ended elsewhere', () => {
  const late = orderRule('order_not_open', { currentStatus: 'canceled' });

  it('ends here too, and takes along what was still to be done on it', async () => {
    addOrder(db, 'order');
    const id = queued(db, 'order');
    const behind = queued(db, 'order', { kind: 'cancelOrder' });
    expect(await refuse(id, late)).toEqual(discarded('order_not_open'));
    expect(readCommand(db, behind)).toMatchObject({ state: 'discarded', lastError: 'order_not_open: order_not_open' });
    expect(readOrder(db, 'order')).toMatchObject({ status: 'canceled' });
  });

  it('leaves what was paid on it to a person, and nothing behind that waits', async () => {
    addOrder(db, 'order');
    takePayment(db, 'cash');
    const dish = queued(db, 'order');
    const payment = queued(db, 'order', { kind: 'recordPayment', variables: { idempotencyKey: 'cash' } });
    const next = queued(db, 'order', { kind: 'recordPayment', variables: { idempotencyKey: 'card' } });
    const closing = queued(db, 'order', { kind: 'closeOrder' });
    expect(await refuse(dish, late)).toEqual(discarded('order_not_open'));
    expect(nextSendable(db).map(({ id }) => id)).toEqual([payment]);
    expect(await refuse(payment, late)).toEqual(flagged('order_not_open'));
    expect(readLocalPayment(db, 'cash')).toMatchObject({ refusedRule: 'order_not_open' });
    expect(nextSendable(db).map(({ id }) => id)).toEqual([next]);
    expect(readCommand(db, closing)).toMatchObject({ state: 'discarded' });
  });
});

it('waits with a payment for the customer whom somebody has just made for it', async () => {
  const variables = { idempotencyKey: 'cash', mode: 'full', emissionType: 'invoice', customerId: 'new' };
  const id = queued(db, 'order', { kind: 'recordPayment', variables });
  const unknown = refusal('PAYMENTS_VALIDATION_ERROR', 'customer_not_found');
  const creation = queued(db, 'new', { kind: 'createCustomer' });
  expect(await refuse(id, unknown)).toEqual(RETRIED);
  discardCommandsWith(db, [creation], 'test');
  expect(await refuse(id, unknown)).toEqual(['flagged', 'flagged', 1, 'customer_not_found']);
});

describe('a fiscal report', () => {
  const variables = { paymentId: 'cash', kind: 'sale', locationId: 'porto' };
  const report = (kind: CommandKind) => queued(db, 'cash', { kind, variables });
  const target = { kind: 'receipt', subjectId: 'cash' };

  it.each<[payment: string, after: unknown[]]>([
    ['pending', UNCOUNTED],
    ['flagged', RETRIED],
  ])('goes round behind a payment that is %s', async (state, after) => {
    takePayment(db, 'cash');
    const payment = { idempotencyKey: 'cash', mode: 'full' };
    queued(db, 'order', { kind: 'recordPayment', variables: payment, state: state as 'pending' });
    const refused = receiptRule('receipt_not_requested');
    for (const kind of ['recordPrintedReceipt', 'recordReceiptSentToPrinter', 'attachReceiptDigitalCopy'] as const) {
      expect(await refuse(report(kind), refused)).toEqual(after);
    }
  });

  it('never runs out of attempts while somebody has to say what becomes of the money', async () => {
    takePayment(db, 'cash');
    const payment = { idempotencyKey: 'cash', mode: 'full' };
    queued(db, 'order', { kind: 'recordPayment', variables: payment, state: 'flagged' });
    const id = report('recordPrintedReceipt');
    for (let tries = 0; tries < 30; tries++) await refuse(id, receiptRule('receipt_not_requested'));
    expect(readCommand(db, id)!.attempts).toBeLessThan(10);
  });

  it.each([
    ['receipt_not_requested', flagged('receipt_not_requested'), 'receipt_not_requested'],
    [
      'receipt_discarded',
      DONE,
      'su Brimel questo scontrino è stato scartato, ma qui risulta stampato: va sistemato a mano',
    ],
  ])('refused with "%s" says so beside its document', async (rule, after, text) => {
    takePayment(db, 'cash');
    markPaymentSynced(db, 'cash', 'cash', '2026-03-01T21:00:01.000Z');
    const marks = ledger();
    expect(await refuse(report('recordPrintedReceipt'), receiptRule(rule), marks)).toEqual(after);
    expect(marks.markUploadRefused).toHaveBeenCalledExactlyOnceWith(db, target, text);
  });

  it('of a closing asks at once when the office has replaced the printer', async () => {
    const id = queued(db, 'fiscalclose:1', { kind: 'recordFiscalDayClose' });
    expect(await refuse(id, refusal('NOT_FOUND', 'fiscal_printer_not_found'))).toEqual(
      flagged('fiscal_printer_not_found'),
    );
  });

  it('gives up a digital copy that the cloud can’t take, and holds up nobody when that can’t be written', async () => {
    const tooLarge = receiptRule('digital_copy_too_large');
    const marks = ledger();
    const id = report('attachReceiptDigitalCopy');
    marks.giveUpDigitalCopy.mockImplementationOnce(() => {
      throw new Error('no such document');
    });
    expect(await refuse(id, tooLarge, marks)).toEqual(RETRIED);
    expect(await refuse(id, tooLarge, marks)).toEqual(['sent', 'done', 1, null]);
    const given = [db, JSON.stringify(variables), 'digital_copy_too_large', expect.any(String)] as const;
    expect(marks.giveUpDigitalCopy).toHaveBeenLastCalledWith(...given);
  });
});
