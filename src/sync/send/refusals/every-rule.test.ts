import { executorAs } from '../../../../dev/cloud/executor-as';
import { syncCustomers } from '../../../store/catalogue/syncs/sync-customers';
import { readCustomer } from '../../../store/customers/customers';
import { beforeEach, expect, it, vi } from 'vitest';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import type { CommandKind } from '../../../domain/commands/command-kinds';
import { operationText } from '../../../api/operation-text';
import { doAddCourse } from '../../gestures/courses/add-course';
import { doSendCourse } from '../../gestures/courses/send-course';
import { doApplyDiscount } from '../../gestures/discounts/apply-discount';
import { doSetOrderCustomer, doSetOrderPickup } from '../../gestures/fulfilment/order-customer';
import { doUpdateCustomer } from '../../gestures/customers/save-customer';
import { doSubmitOrder } from '../../gestures/kitchen/submit-order';
import { doUpdateItemQuantity } from '../../gestures/lines/item-quantity';
import { doSetOrderNote } from '../../gestures/lines/notes';
import { doRemoveOrderItem } from '../../gestures/lines/remove-item';
import { doReorderOrderItems } from '../../gestures/lines/reorder-items';
import { doSetOrderItemModifiers } from '../../gestures/modifiers/set-item-modifiers';
import { doMoveOrderToTable, doSetOrderPeople } from '../../gestures/order/table-and-covers';
import { doAddFreeItem } from '../../gestures/prices/add-free-item';
import { queuedInLane } from '../../outbox/queue/outbox-queries';
import { CUSTOMER_RULES } from '../../refusals/customer-rules';
import { ORDER_RULES } from '../../refusals/order-rules';
import { PAYMENT_RULES } from '../../refusals/payment-rules';
import { openEvening, type Evening } from './evening-fixture';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

const customerId = null;
const GESTURES = {
  addOrderItem: ({ add, orderId }) => add(orderId, 'margherita', { quantity: 2 }),
  addFreeOrderItem: ({ db, orderId }) =>
    doAddFreeItem(db, { orderId, name: 'Torta', unitPriceCents: 500, vatRateBasisPoints: 1000, quantity: 1 }),
  updateOrderItem: ({ db, octopus }) => doUpdateItemQuantity(db, octopus, 2),
  setOrderItemModifiers: ({ db, pizza }) =>
    doSetOrderItemModifiers(db, { itemId: pizza, modifiers: [], printCorrection: false, note: 'ben cotta' }),
  reorderOrderItems: ({ db, orderId, pizza, octopus }) => doReorderOrderItems(db, orderId, [octopus, pizza]),
  setOrderNote: ({ db, orderId }) => doSetOrderNote(db, orderId, 'compleanno'),
  applyOrderDiscount: ({ db, orderId }) => doApplyDiscount(db, { orderId, percentBasisPoints: 1000 }),
  addOrderCourse: ({ db, orderId }) => doAddCourse(db, orderId, null),
  sendOrderCourse: ({ db, orderId, add }) => {
    const course = doAddCourse(db, orderId, null);
    add(orderId, 'margherita');
    doSendCourse(db, orderId, course);
  },
  submitOrder: ({ db, orderId }) => doSubmitOrder(db, orderId),
  setOrderPickup: ({ db, orderId, locationId }) =>
    doSetOrderPickup(db, {
      orderId,
      locationId,
      customerId,
      customerName: 'Ada',
      customerPhone: null,
      scheduledAt: null,
    }),
  setOrderCustomer: ({ db, orderId, locationId }) => doSetOrderCustomer(db, { orderId, locationId, customerId }),
  moveOrderToTable: ({ db, orderId }) => doMoveOrderToTable(db, { orderId, tableId: 'porto-tavolo-5' }),
  setOrderPeople: ({ db, orderId }) => doSetOrderPeople(db, { orderId, people: 3 }),
  removeOrderItem: ({ db, orderId, octopus }) => doRemoveOrderItem(db, { orderId, itemId: octopus }),
} satisfies Partial<Record<CommandKind, (evening: Evening) => unknown>>;

/** The cloud names this rule whenever it hears the first gesture of a kind again, in the same words. Answers how often it did. */
function refuseFirst(
  evening: Evening,
  kinds: readonly string[],
  rule: string,
  answered = 'ORDERS_VALIDATION_ERROR',
): () => number {
  const { execute } = evening.sender;
  const queued = [evening.orderId, CUSTOMER].flatMap((lane) => queuedInLane(evening.db, lane));
  const refused = kinds.map((kind) => queued.find((command) => command.kind === kind)!.variables);
  let refusals = 0;
  evening.sender.execute = async (document, variables, options) => {
    const isMutation = /^\s*mutation/.test(operationText(document));
    if (isMutation && refused.includes(JSON.stringify((variables as { input: object }).input))) {
      refusals += 1;
      const code = rule === 'table_not_orderable' ? 'TABLE_NOT_ORDERABLE' : answered;
      throw new GraphqlRequestError(rule, { serverAnswered: true, code, extensions: { code, rule } });
    }
    return execute(document, variables, options);
  };
  return () => refusals;
}

const CUSTOMER = 'cliente-1';

const recordedCents = ({ serverOrder, orderId }: Evening) => serverOrder(orderId)!.paidCents;

it.each(Object.keys(ORDER_RULES))('money waits behind no gesture that is refused for ever with %s', async (rule) => {
  const evening = await openEvening();
  for (const gesture of Object.values(GESTURES)) gesture(evening);
  const paidCents = evening.finish();
  const refusals = refuseFirst(evening, Object.keys(GESTURES), rule);
  await evening.drain();
  expect(refusals()).toBeGreaterThan(0);
  expect([recordedCents(evening), evening.asked()]).toEqual([paidCents, []]);
});

it.each(Object.keys(PAYMENT_RULES))('a payment refused for ever with %s is recorded or asks', async (rule) => {
  const evening = await openEvening();
  const paidCents = evening.finish();
  refuseFirst(evening, ['recordPayment'], rule);
  await evening.drain();
  const outcomes = [
    [paidCents, []],
    [0, [`recordPayment ${rule}`]],
  ];
  expect(outcomes).toContainEqual([recordedCents(evening), evening.asked()]);
});

it.each(Object.keys(CUSTOMER_RULES))(
  'a correction of its customer refused for ever with %s holds up no bill',
  async (rule) => {
    const evening = await openEvening();
    const { db, orderId, locationId } = evening;
    await syncCustomers(executorAs(evening.cloud, 'marta'), db, locationId);
    doUpdateCustomer(db, locationId, CUSTOMER, { ...readCustomer(db, locationId, CUSTOMER)!, note: 'allergica' });
    doSetOrderCustomer(db, { orderId, locationId, customerId: CUSTOMER });
    const paidCents = evening.finish();
    const refusals = refuseFirst(evening, ['updateCustomer'], rule, 'CUSTOMER_INVALID');
    await evening.drain();
    expect(refusals()).toBeGreaterThan(0);
    expect([recordedCents(evening), evening.serverOrder(orderId)!.customerId]).toEqual([paidCents, CUSTOMER]);
  },
);
