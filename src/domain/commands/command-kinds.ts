/** Everything the till tells the cloud: each kind is sent as the mutation of the same name with a capital first letter. */
export const COMMAND_KINDS = [
  'createOrder',
  'addOrderItem',
  'removeOrderItem',
  'closeOrder',
  'updateOrderItem',
  'setOrderNote',
  'addFreeOrderItem',
  'applyOrderDiscount',
  'addOrderCourse',
  'sendOrderCourse',
  'submitOrder',
  'recordPrintedReceipt',
  'recordPayment',
  'createCustomer',
  'updateCustomer',
  'cancelOrder',
  'setOrderItemModifiers',
  'reorderOrderItems',
  'recordReceiptSentToPrinter',
  'recordReceiptPrintFailure',
  'requestUrgentReceipt',
  'createLiteCustomer',
  'createContact',
  'updateContact',
  'createAddress',
  'promoteCustomer',
  'setOrderPickup',
  'setOrderDelivery',
  'moveOrderToTable',
  'setOrderPeople',
  'updateAddress',
  'recordFiscalDayClose',
  'setCustomerArchived',
  'setOrderCustomer',
  'attachReceiptDigitalCopy',
  'recordReceiptDigitalCopyFailure',
  'discardOrder',
  'recordFiscalZReport',
  'changeWorkStatus',
  'addWorkSegment',
  'updateWorkSegment',
  'deleteWorkSegment',
  'addWorkProduct',
  'removeWorkProduct',
  'addWorkNote',
  'answerWorkChecklist',
  'answerWorkAssetChecklist',
  'recordAssetScan',
  'addWorkProductAsset',
  'setWorkAssetDestination',
  'setWorkSignature',
  'requestWorkDeadlineExtension',
  'placeAssetByCensus',
  'uploadWorkMedia',
  'createWork',
] as const;

export type CommandKind = (typeof COMMAND_KINDS)[number];

/** What a fiscal printer did. It has happened already, so a refusal never makes these commands go away. */
export const FISCAL_REPORT_KINDS: readonly CommandKind[] = [
  'recordPrintedReceipt',
  'recordReceiptSentToPrinter',
  'recordReceiptPrintFailure',
  'recordFiscalDayClose',
  'recordFiscalZReport',
  'attachReceiptDigitalCopy',
  'recordReceiptDigitalCopyFailure',
];

/** Order editing that the back office may give up on; money, customers and fiscal reports are never among it. */
export const OFFICE_DISCARDABLE_COMMAND_KINDS: readonly CommandKind[] = [
  'createOrder',
  'addOrderItem',
  'removeOrderItem',
  'updateOrderItem',
  'setOrderNote',
  'addFreeOrderItem',
  'applyOrderDiscount',
  'addOrderCourse',
  'sendOrderCourse',
  'submitOrder',
  'setOrderItemModifiers',
  'reorderOrderItems',
  'setOrderPickup',
  'setOrderCustomer',
  'setOrderDelivery',
  'moveOrderToTable',
  'setOrderPeople',
  'discardOrder',
];

const fiscalReportKinds: ReadonlySet<string> = new Set(FISCAL_REPORT_KINDS);
const officeDiscardableKinds: ReadonlySet<string> = new Set(OFFICE_DISCARDABLE_COMMAND_KINDS);

export function isFiscalReportKind(kind: string): boolean {
  return fiscalReportKinds.has(kind);
}

export function isOfficeDiscardableKind(kind: string): boolean {
  return officeDiscardableKinds.has(kind);
}
