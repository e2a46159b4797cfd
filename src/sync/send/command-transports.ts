import type { OperationDocument } from '../../api/graphql-executor';
import type { CommandVariables } from '../../api/operations/tills/command';
import * as orders from '../../api/operations/orders/orders';
import { RecordPaymentDocument } from '../../api/operations/payments/payments';
import * as receipts from '../../api/operations/payments/receipts';
import type { CommandKind, KindWith } from '../../domain/commands/command-kinds';
import type { AnswerReading } from './answers/accepted';
import { readDishAnswer } from './answers/dish-answer';
import { readFiscalReportAnswer, readPrintedReceiptAnswer } from './answers/fiscal-answers';
import { readOrderAnswer } from './answers/order-answer';
import { readPaymentAnswer } from './answers/payment-answer';
import { readCustomerAnswer } from './customers/customer-answer';
import { CUSTOMER_DOCUMENTS } from './customers/customer-documents';
import { readCustomerRefusal } from './customers/customer-refusal';
import * as fiscal from './refusals/fiscal-refusals';
import type { RefusalReading } from './refusals/refusal';
import { readUnknownCourseField } from './refusals/unknown-course-field';

export interface CommandTransport {
  /** Its answer stands in the field named like the kind. */
  document: OperationDocument<Record<string, unknown>, CommandVariables>;
  readAnswer: AnswerReading;
  /** For what a refusal means to this kind alone. */
  readRefusal?: RefusalReading;
}

const sentAs = <Kind extends CommandKind>(
  documents: Record<Kind, CommandTransport['document']>,
  readAnswer: AnswerReading,
  readRefusal?: RefusalReading,
) =>
  Object.fromEntries(
    Object.entries<CommandTransport['document']>(documents).map(([kind, document]) => [
      kind,
      { document, readAnswer, readRefusal },
    ]),
  ) as Record<Kind, CommandTransport>;

const ORDER_DOCUMENTS = {
  createOrder: orders.CreateOrderDocument,
  moveOrderToTable: orders.MoveOrderToTableDocument,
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
  setOrderPeople: orders.SetOrderPeopleDocument,
};

const FISCAL_DAY_DOCUMENTS = {
  recordFiscalDayClose: receipts.RecordFiscalDayCloseDocument,
  recordFiscalZReport: receipts.RecordFiscalZReportDocument,
};

const DELIVERY_REPORT_DOCUMENTS = {
  recordReceiptSentToPrinter: receipts.RecordReceiptSentToPrinterDocument,
  recordReceiptPrintFailure: receipts.RecordReceiptPrintFailureDocument,
};

const DIGITAL_COPY_DOCUMENTS = {
  attachReceiptDigitalCopy: receipts.AttachReceiptDigitalCopyDocument,
  recordReceiptDigitalCopyFailure: receipts.RecordReceiptDigitalCopyFailureDocument,
};

/** Field work has a sender of its own. */
const COMMAND_TRANSPORTS: Record<Exclude<CommandKind, KindWith<'fieldWork'>>, CommandTransport> = {
  ...sentAs(ORDER_DOCUMENTS, readOrderAnswer),
  ...sentAs({ addOrderItem: orders.AddOrderItemDocument }, readDishAnswer, readUnknownCourseField),
  ...sentAs({ recordPayment: RecordPaymentDocument }, readPaymentAnswer),
  ...sentAs(CUSTOMER_DOCUMENTS, readCustomerAnswer, readCustomerRefusal),
  ...sentAs(
    { recordPrintedReceipt: receipts.RecordPrintedReceiptDocument },
    readPrintedReceiptAnswer,
    fiscal.readPrintedReceiptRefusal,
  ),
  ...sentAs(DELIVERY_REPORT_DOCUMENTS, readFiscalReportAnswer, fiscal.readDeliveryReportRefusal),
  ...sentAs(DIGITAL_COPY_DOCUMENTS, readFiscalReportAnswer, fiscal.readDigitalCopyRefusal),
  ...sentAs(
    { requestUrgentReceipt: receipts.RequestUrgentReceiptDocument },
    readFiscalReportAnswer,
    fiscal.readUrgentReceiptRefusal,
  ),
  ...sentAs(FISCAL_DAY_DOCUMENTS, readFiscalReportAnswer, fiscal.readFiscalDayRefusal),
};

const TRANSPORTS = new Map(Object.entries(COMMAND_TRANSPORTS));

/** Undefined for field work, and for what this version doesn't know. */
export const transportFor = (kind: string): CommandTransport | undefined => TRANSPORTS.get(kind);
