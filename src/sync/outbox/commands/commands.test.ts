import { isInputType, validateInputValue } from 'graphql';
import { expect, it } from 'vitest';
import { cloudSchema } from '../../../../dev/cloud/schema/schema';
import type { CommandRecord } from './command-record';
import * as customer from './customer-commands';
import * as fiscal from './fiscal-commands';
import * as order from './order-commands';

const at = '2026-03-01T18:30:00.000Z';
const onOrder = { orderId: 'o', locationId: 'l', occurredAt: at };
const onItem = { ...onOrder, itemId: 'i' };
const pickup = { ...onOrder, customerName: 'Anna', customerPhone: '06 1', scheduledAt: at };
const street = { street: 'Via Roma', houseNumber: '1', postalCode: '00100', city: 'Roma', province: 'RM' };
const delivery = { ...onOrder, ...street, notes: 'citofono', deliveryZoneId: 'z' };
const payment = { method: 'cash', mode: 'full', emissionType: 'receipt', idempotencyKey: 'k' } as const;

const person = { id: 'c', locationId: 'l', firstName: 'Anna' };
const ofPerson = { id: 'x', customerId: 'c', locationId: 'l' };
const detail = { id: 'x', locationId: 'l' };

const onDocument = { paymentId: 'p', locationId: 'l', occurredAt: at, kind: 'sale' } as const;
const copy = { paymentId: 'p', locationId: 'l', kind: 'sale' };
const numbers = { fiscalNumber: '7', fiscalDate: '01032026', zRepNumber: '12', printerSerial: 'RT1' };
const onPrinter = { locationId: 'l', printerId: 'rt', terminalId: 't' };
const report = {
  zNumber: '12',
  closedAt: '2026-03-02T00:10:00+01:00',
  serialNumber: 'RT1',
  grossCents: 1100,
  netCents: 1000,
  documentCount: 9,
  departments: [{ department: 1, grossCents: 1100, netCents: 1000, vatBasisPoints: 1000, name: 'Cucina' }],
};

const BY_LANE: Record<string, CommandRecord[]> = {
  o: [
    order.createOrderCommand({
      ...onOrder,
      channel: 'dine_in',
      people: 2,
      tableId: 't',
      terminalId: 'till',
      note: 'finestra',
    }),
    order.cancelOrderCommand(onOrder),
    order.discardOrderCommand(onOrder),
    order.closeOrderCommand(onOrder),
    order.setOrderNoteCommand({ ...onOrder, note: 'allergie' }),
    order.moveOrderToTableCommand({ ...onOrder, tableId: 't' }),
    order.setOrderPeopleCommand({ ...onOrder, people: 3 }),
    order.addOrderItemCommand({
      ...onItem,
      productId: 'pizza',
      quantity: 1,
      unitPriceCents: 900,
      vatRate: 1000,
      name: 'Margherita',
      courseItemId: 'course',
      modifierOptionIds: ['m'],
    }),
    order.addFreeOrderItemCommand({
      ...onItem,
      name: 'Torta',
      unitPriceCents: 500,
      vatRateBasisPoints: 1000,
      quantity: 1,
      note: 'candeline',
    }),
    order.removeOrderItemCommand(onItem),
    order.updateItemQuantityCommand({ ...onItem, quantity: 2 }),
    order.updateItemPriceCommand({ ...onItem, unitPriceCents: 150 }),
    order.setItemNoteCommand({ ...onItem, note: null }),
    order.setOrderItemModifiersCommand({
      ...onItem,
      modifierOptionIds: ['m'],
      printCorrection: true,
      note: 'senza sale',
      printedByTerminal: true,
    }),
    order.reorderOrderItemsCommand({ ...onOrder, itemIds: ['i'] }),
    order.applyOrderDiscountCommand({ ...onOrder, discountId: 'd', amount: { percentBasisPoints: 1000 } }),
    order.addOrderCourseCommand({ ...onOrder, courseItemId: 'course', productId: null }),
    order.sendOrderCourseCommand({ ...onOrder, courseItemId: 'course', printedByTerminal: true }),
    order.submitOrderCommand({
      ...onOrder,
      printMode: 'reprint',
      reprintSingleSheet: true,
      itemIds: ['i'],
      printedByTerminal: true,
    }),
    order.setOrderPickupCommand({ ...pickup, customerId: 'c' }),
    order.setOrderCustomerCommand({ ...onOrder, customerId: 'c' }),
    order.setOrderDeliveryCommand({ ...delivery, addressId: 'a' }),
    order.recordPaymentCommand({ variables: { orderId: 'o', locationId: 'l', ...payment }, occurredAt: at }),
  ],
  c: [
    customer.createCustomerCommand({ variables: person, occurredAt: at }),
    customer.updateCustomerCommand({ variables: { ...person, editedAt: at }, occurredAt: at }),
    customer.createLiteCustomerCommand({ variables: person, occurredAt: at }),
    customer.setCustomerArchivedCommand({ variables: { id: 'c', locationId: 'l', archived: true }, occurredAt: at }),
    customer.createContactCommand({ variables: ofPerson, occurredAt: at }),
    customer.createAddressCommand({ variables: { ...ofPerson, ...street }, occurredAt: at }),
    customer.updateContactCommand({ customerId: 'c', variables: detail, occurredAt: at }),
    customer.updateAddressCommand({ customerId: 'c', variables: detail, occurredAt: at }),
  ],
  p: [
    fiscal.recordPrintedReceiptCommand({ ...onDocument, ...numbers }),
    fiscal.recordReceiptSentToPrinterCommand({ ...onDocument, printerId: 'rt' }),
    fiscal.recordReceiptPrintFailureCommand({
      ...onDocument,
      failure: 'refused',
      reason: 'no_paper',
      detail: 'carta finita',
      printerId: 'rt',
    }),
  ],
  'urgent:p': [fiscal.requestUrgentReceiptCommand(onDocument)],
  'digitalcopy:p': [
    fiscal.attachReceiptDigitalCopyCommand({ variables: { ...copy, url: 'https://copy' }, occurredAt: at }),
    fiscal.recordReceiptDigitalCopyFailureCommand({ variables: { ...copy, reason: 'too_large' }, occurredAt: at }),
  ],
  'zreport:rt:12': [fiscal.recordFiscalZReportCommand({ ...onPrinter, report })],
};

const sent = ({ variables }: CommandRecord): Record<string, unknown> => JSON.parse(JSON.stringify(variables));

/** What the cloud has to say against the input as it arrives there. */
function objections(command: CommandRecord): string[] {
  const name = `${command.kind[0]!.toUpperCase()}${command.kind.slice(1)}Input`;
  const input = cloudSchema.getType(name);
  if (!isInputType(input)) return [`There is no ${name}`];
  const found: string[] = [];
  validateInputValue(sent(command), input, ({ message }) => found.push(message));
  return found;
}

const all = Object.entries(BY_LANE).flatMap(([lane, commands]) => commands.map((command) => ({ lane, command })));

it.each(all)('$command.kind goes in lane $lane, and the cloud understands it', ({ lane, command }) => {
  expect(objections(command)).toEqual([]);
  expect(command.orderId).toBe(lane);
});

it('gives each daily closing a lane of its own', () => {
  const close = () => fiscal.recordFiscalDayCloseCommand({ ...onPrinter, zNumber: '12', closedAt: at });
  const command = close();
  expect(objections(command)).toEqual([]);
  expect(command.orderId).toBe(`fiscalclose:${command.variables.id}`);
  expect(command.orderId).not.toBe(close().orderId);
});

it("dates a Z report by the printer's clock, whatever zone that is written in", () => {
  const command = fiscal.recordFiscalZReportCommand({ ...onPrinter, report });
  expect([command.occurredAt, command.variables.closedAt]).toEqual(['2026-03-01T23:10:00.000Z', report.closedAt]);
});

it('tells a customer taken off an order from one left as they are', () => {
  expect(sent(order.setOrderPickupCommand({ ...pickup, customerId: null }))).toHaveProperty('customerId', null);
  expect(sent(order.setOrderPickupCommand(pickup))).not.toHaveProperty('customerId');
  expect(sent(order.setOrderDeliveryCommand({ ...delivery, addressId: null }))).toHaveProperty('addressId', null);
  expect(sent(order.setOrderDeliveryCommand(delivery))).not.toHaveProperty('addressId');
});

it('refuses a customer command that has no lane to stand in', () => {
  expect(() => customer.createContactCommand({ variables: { ...ofPerson, customerId: '' }, occurredAt: at })).toThrow(
    'createContact: the customer id is missing from the variables — there is no lane to queue it in',
  );
});
