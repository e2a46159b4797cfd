import type { OperationDocument } from '../../api/graphql-executor';
import type { CommandVariables } from '../../api/operations/command';
import * as orders from '../../api/operations/orders';
import { RecordPaymentDocument } from '../../api/operations/payments';
import * as receipts from '../../api/operations/receipts';
import type { CommandKind } from '../../domain/commands/command-kinds';
import type { AnswerReading } from './answers/accepted';
import { readFiscalReportAnswer, readPrintedReceiptAnswer } from './answers/fiscal-answers';
import { readOrderAnswer } from './answers/order-answer';
import { readPaymentAnswer } from './answers/payment-answer';

export interface CommandTransport {
  /** Its answer stands in the field named like the kind. */
  document: OperationDocument<Record<string, unknown>, CommandVariables>;
  readAnswer: AnswerReading;
}

type Documents = Partial<Record<CommandKind, CommandTransport['document']>>;

const answeredAs = (readAnswer: AnswerReading, documents: Documents): [string, CommandTransport][] =>
  Object.entries(documents).map(([kind, document]) => [kind, { document, readAnswer }]);

const TRANSPORTS: ReadonlyMap<string, CommandTransport> = new Map([
  ...answeredAs(readOrderAnswer, {
    createOrder: orders.CreateOrderDocument,
    addOrderItem: orders.AddOrderItemDocument,
    removeOrderItem: orders.RemoveOrderItemDocument,
    closeOrder: orders.CloseOrderDocument,
    cancelOrder: orders.CancelOrderDocument,
    discardOrder: orders.DiscardOrderDocument,
    updateOrderItem: orders.UpdateOrderItemDocument,
    setOrderItemModifiers: orders.SetOrderItemModifiersDocument,
    setOrderNote: orders.SetOrderNoteDocument,
    reorderOrderItems: orders.ReorderOrderItemsDocument,
    addFreeOrderItem: orders.AddFreeOrderItemDocument,
    applyOrderDiscount: orders.ApplyOrderDiscountDocument,
    addOrderCourse: orders.AddOrderCourseDocument,
    sendOrderCourse: orders.SendOrderCourseDocument,
    submitOrder: orders.SubmitOrderDocument,
    setOrderPickup: orders.SetOrderPickupDocument,
    setOrderCustomer: orders.SetOrderCustomerDocument,
    setOrderDelivery: orders.SetOrderDeliveryDocument,
    moveOrderToTable: orders.MoveOrderToTableDocument,
    setOrderPeople: orders.SetOrderPeopleDocument,
  }),
  ...answeredAs(readPaymentAnswer, { recordPayment: RecordPaymentDocument }),
  ...answeredAs(readPrintedReceiptAnswer, { recordPrintedReceipt: receipts.RecordPrintedReceiptDocument }),
  ...answeredAs(readFiscalReportAnswer, {
    recordReceiptSentToPrinter: receipts.RecordReceiptSentToPrinterDocument,
    recordReceiptPrintFailure: receipts.RecordReceiptPrintFailureDocument,
    requestUrgentReceipt: receipts.RequestUrgentReceiptDocument,
    attachReceiptDigitalCopy: receipts.AttachReceiptDigitalCopyDocument,
    recordReceiptDigitalCopyFailure: receipts.RecordReceiptDigitalCopyFailureDocument,
    recordFiscalDayClose: receipts.RecordFiscalDayCloseDocument,
    recordFiscalZReport: receipts.RecordFiscalZReportDocument,
  }),
]);

/** Undefined for field work, which has a sender of its own, and for what this version doesn't know. */
export const transportFor = (kind: string): CommandTransport | undefined => TRANSPORTS.get(kind);
