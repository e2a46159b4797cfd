/*
 * Checks that the cloud turns down commands on orders and payments with the right rule or code,
 * and that the refused order stays as it was. Before each test a new house gets one dine-in order
 * with a steak, a coffee and two guests. The tests bring that order into another state where the
 * rule needs it, such as canceled, partly paid or discounted, and then send one command through
 * expectRefusal.
 */
import { beforeEach, expect, it } from 'vitest';
import {
  AddFreeOrderItemDocument,
  AddOrderCourseDocument,
  AddOrderItemDocument,
  ApplyOrderDiscountDocument,
  CancelOrderDocument,
  CreateOrderDocument,
  DiscardOrderDocument,
  RemoveOrderItemDocument,
  SendOrderCourseDocument,
  SetOrderCustomerDocument,
  SetOrderDeliveryDocument,
  SetOrderItemModifiersDocument,
  SetOrderPeopleDocument,
  SubmitOrderDocument,
  UpdateOrderItemDocument,
} from '../../../src/api/operations/orders/orders';
import { RecordPaymentDocument } from '../../../src/api/operations/payments/payments';
import { openHouse, paymentOf, type House } from './service-fixtures';

let house: House;
beforeEach(() => {
  // The tests change the order and reuse ids such as 'new' and 'p1', so none of them can share a
  // house with another.
  house = openHouse();
  house.open('order', { people: 2 });
  house.add('order', 'steak', 'tagliata-di-manzo', { modifierOptionIds: ['cottura-add-media'] });
  house.add('order', 'coffee', 'caffe');
});

const orderId = 'order';
const reconcile = { occurredAt: '2026-03-06T18:30:00.000Z' };
const item = { id: 'new', orderId, productId: 'caffe', quantity: 1, modifierOptionIds: [] };
/**
 * This dish takes its name and price from the till, where caffe accepts neither. A row that sends
 * only one of the two is refused for want of the other.
 */
const special = { ...item, productId: 'piatto-del-giorno' };
const free = { id: 'new', orderId, name: 'Torta', unitPriceCents: 500, vatRate: 1000, quantity: 1 };
const discount = { id: 'new', orderId };
/**
 * The steak was added with a choice of modifier and can't do without one, so an empty list is
 * refused.
 */
const rare = { id: 'steak', modifierOptionIds: [], printCorrection: false };

/**
 * A command that goes through fails the test as well, because refusalOf then gives undefined. Only
 * the fields named in the expected refusal are compared. Without a third element the command comes
 * from marta, who may do everything, so permissions don't get in the way of the rule.
 */
function expectRefusal(refusal: object, ...[command, input, who]: Parameters<House['refusalOf']>): void {
  const before = house.order(orderId);
  expect(house.refusalOf(command, input, who)).toMatchObject(refusal);
  // A command that wrote part of its change to the order before it was refused would show here.
  expect(house.order(orderId)).toEqual(before);
}

// The amounts lean on the demo's prices: a discount of 2731 cents is refused because the bill is
// smaller, and that row would fail if the bill ever reached it.
it.each([
  ['order_id_taken', CreateOrderDocument, { id: orderId, channel: 'dine_in', people: 0 }],
  ['order_not_found', AddOrderItemDocument, { ...item, orderId: 'elsewhere' }],
  ['order_item_id_taken', AddOrderItemDocument, { ...item, id: 'steak' }],
  ['invalid_quantity', AddOrderItemDocument, { ...item, quantity: 0 }],
  ['no_price_for_channel', AddOrderItemDocument, { ...item, productId: 'segue-primi' }],
  ['till_price_not_accepted', AddOrderItemDocument, { ...item, unitPriceCents: 90 }],
  ['till_name_not_accepted', AddOrderItemDocument, { ...item, name: 'Caffettino' }],
  ['till_name_required', AddOrderItemDocument, { ...special, unitPriceCents: 900 }],
  ['till_price_invalid', AddOrderItemDocument, { ...special, name: 'Coniglio' }],
  ['invalid_modifier_option', AddOrderItemDocument, { ...item, modifierOptionIds: ['unknown'] }],
  ['modifier_option_not_owned', AddOrderItemDocument, { ...item, modifierOptionIds: ['cottura-add-media'] }],
  ['invalid_modifier_selection', SetOrderItemModifiersDocument, rare],
  ['order_item_not_found', RemoveOrderItemDocument, { id: 'unknown' }],
  ['item_already_deleted', UpdateOrderItemDocument, { id: 'gone', quantity: 2 }],
  ['item_already_fired', UpdateOrderItemDocument, { id: 'steak', note: 'Senza sale' }],
  ['item_price_not_editable', UpdateOrderItemDocument, { id: 'course', unitPriceCents: 100 }],
  ['free_item_name_required', AddFreeOrderItemDocument, { ...free, name: ' ' }],
  ['free_item_vat_rate_invalid', AddFreeOrderItemDocument, { ...free, vatRate: 2100 }],
  ['discount_input_ambiguous', ApplyOrderDiscountDocument, { ...discount, percentBasisPoints: 100, amountCents: 100 }],
  ['discount_exceeds_total', ApplyOrderDiscountDocument, { ...discount, amountCents: 2731 }],
  ['course_has_no_items', SendOrderCourseDocument, { orderId, courseItemId: 'course' }],
  ['invalid_item_transition', SubmitOrderDocument, { orderId, itemIds: ['gone'] }],
  ['reprint_sheet_choice_required', SubmitOrderDocument, { orderId, printMode: 'reprint' }],
  ['order_customer_not_found', SetOrderCustomerDocument, { orderId, customerId: 'unknown' }],
  ['delivery_not_applicable', SetOrderDeliveryDocument, { orderId }],
] as const)('%s', (rule, command, input) => {
  // All rows share this set-up, though each needs only a part of it: 'gone' is a removed line, the
  // steak has been sent to the kitchen while the coffee hasn't, and 'course' has no dishes in it.
  house.add(orderId, 'gone', 'caffe');
  house.done(RemoveOrderItemDocument, { id: 'gone' });
  house.done(SubmitOrderDocument, { orderId, itemIds: ['steak'] });
  house.done(AddOrderCourseDocument, { id: 'course', orderId });
  expectRefusal({ code: 'ORDERS_VALIDATION_ERROR', rule }, command, input);
});

it.each([
  ['order_not_open', AddOrderItemDocument, item],
  ['order_not_open', RemoveOrderItemDocument, { id: 'coffee' }],
  ['order_reconcile_conflict', CancelOrderDocument, { orderId, reconcile }],
] as const)('%s, and where the order stands', (rule, command, input) => {
  // This first cancellation has to go through. The third row then sends the same input again and
  // expects a conflict, not a second success.
  house.done(CancelOrderDocument, { orderId, reconcile });
  expectRefusal({ rule, currentStatus: 'canceled' }, command, input);
});

it.each([
  ['item_already_paid', RemoveOrderItemDocument, { id: 'steak' }],
  ['item_already_paid', UpdateOrderItemDocument, { id: 'steak', quantity: 2 }],
  ['item_already_paid', SetOrderPeopleDocument, { orderId, people: 0 }],
  ['order_already_paid', UpdateOrderItemDocument, { id: 'coffee', unitPriceCents: 100 }],
  ['order_already_paid', CancelOrderDocument, { orderId, reconcile }],
  ['order_already_paid', DiscardOrderDocument, { orderId }],
  ['discount_on_paid_item', ApplyOrderDiscountDocument, { ...discount, amountCents: 100 }],
] as const)('%s, once somebody has paid', (rule, command, input) => {
  // The test didn't choose the id of the cover line, so it finds the line by its type.
  const covers = house.order(orderId).items.find(({ type }) => type === 'cover')!.id;
  // The coffee stays unpaid. That is why changes to the steak or the guests meet
  // item_already_paid, while a new price for the coffee meets order_already_paid.
  const items = ['steak', covers].map((orderItemId) => ({ orderItemId, quantity: 1 }));
  house.pay(orderId, 'p1', { mode: 'items', items });
  expectRefusal({ rule }, command, input);
});

it.each([
  ['a removal', RemoveOrderItemDocument, { id: 'steak' }],
  ['a lower price', UpdateOrderItemDocument, { id: 'steak', unitPriceCents: 100 }],
  ['a guest fewer', SetOrderPeopleDocument, { orderId, people: 1 }],
] as const)('%s that leaves a discount without sales', (_, command, input) => {
  // 10,000 basis points are 100%, so the discount takes up the whole bill, and whatever makes the
  // bill smaller leaves part of it without sales.
  house.done(ApplyOrderDiscountDocument, { ...discount, percentBasisPoints: 10_000 });
  expectRefusal({ rule: 'item_change_orphans_discount' }, command, input);
});

// paymentOf fills in the rest, a full payment in cash. Two steaks where the order has one count as
// already paid, and 'ABC' has three characters where requestReceipt wants eight.
it.each([
  ['charged_amount_exceeds_residual', { chargedAmountCents: 2731 }],
  ['charged_amount_mismatch', { mode: 'custom', amountCents: 1000, chargedAmountCents: 900 }],
  ['order_item_not_found', { mode: 'items', items: [{ orderItemId: 'unknown', quantity: 1 }] }],
  ['item_already_paid', { mode: 'items', items: [{ orderItemId: 'steak', quantity: 2 }] }],
  ['customer_not_found', { customerId: 'unknown' }],
  ['invoice_to_follow_requires_fiscal_id', { method: 'fatturaASeguire', customerId: 'cliente-3' }],
  ['delivery_note_requires_invoice_to_follow', { deliveryNote: true }],
  ['lottery_code_invalid', { lotteryCode: 'ABC' }],
])('a payment with %s', (rule, given) => {
  expectRefusal({ rule }, RecordPaymentDocument, paymentOf(orderId, 'p1', given));
});

it('a payment whose id another one has', () => {
  house.open('other');
  house.add('other', 'tea', 'te');
  // The idempotency key is 'p1' in both payments too, since paymentOf takes it from the id. The
  // second must still be refused, not answered with the other order's payment.
  house.pay('other', 'p1');
  expectRefusal({ rule: 'payment_id_taken' }, RecordPaymentDocument, paymentOf(orderId, 'p1'));
});

it.each([
  ['a price', UpdateOrderItemDocument, { id: 'coffee', unitPriceCents: 100 }],
  ['a dish that is being cooked', RemoveOrderItemDocument, { id: 'steak' }],
  ['a discount', ApplyOrderDiscountDocument, { ...discount, amountCents: 100 }],
  ['a cancelled order', CancelOrderDocument, { orderId, reconcile }],
] as const)('%s from a waiter', (_, command, input) => {
  // Marta sends the order, since done asks as her; only the command under test comes from luca.
  // The rows expect a code and no rule, so a refusal over the order's state can't pass for one
  // over permissions.
  house.done(SubmitOrderDocument, { orderId });
  expectRefusal({ code: 'PERMISSION_DENIED' }, command, input, 'luca');
});
