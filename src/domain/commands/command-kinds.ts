/** What else holds for a kind of command. */
type Trait =
  /** Order editing that the back office may give up on; money, customers and fiscal reports are never among it. */
  | 'discardable'
  /** A mother till does it again on her own tables. Money, customers and documents go straight to the cloud. */
  | 'forwardable'
  /** It takes more than the right to write orders, at least for some. */
  | 'approved'
  /** What a fiscal printer did. It has happened already, so a refusal never makes the command go away. */
  | 'fiscalReport'
  /** A technician's, sent in a way of its own. */
  | 'fieldWork';

/** Everything the till tells the cloud: each kind is sent as the mutation of the same name with a capital first letter. */
const COMMANDS = {
  createOrder: ['discardable', 'forwardable'],
  addOrderItem: ['discardable', 'forwardable'],
  removeOrderItem: ['discardable', 'forwardable', 'approved'],
  closeOrder: [],
  updateOrderItem: ['discardable', 'forwardable', 'approved'],
  setOrderNote: ['discardable', 'forwardable'],
  addFreeOrderItem: ['discardable', 'forwardable'],
  applyOrderDiscount: ['discardable', 'forwardable', 'approved'],
  addOrderCourse: ['discardable', 'forwardable'],
  sendOrderCourse: ['discardable', 'forwardable'],
  submitOrder: ['discardable', 'forwardable'],
  recordPrintedReceipt: ['fiscalReport'],
  recordPayment: [],
  createCustomer: [],
  updateCustomer: [],
  cancelOrder: ['forwardable', 'approved'],
  setOrderItemModifiers: ['discardable', 'forwardable'],
  reorderOrderItems: ['discardable', 'forwardable'],
  recordReceiptSentToPrinter: ['fiscalReport'],
  recordReceiptPrintFailure: ['fiscalReport'],
  requestUrgentReceipt: [],
  createLiteCustomer: [],
  createContact: [],
  updateContact: [],
  createAddress: [],
  promoteCustomer: [],
  setOrderPickup: ['discardable'],
  setOrderDelivery: ['discardable'],
  moveOrderToTable: ['discardable', 'forwardable', 'approved'],
  setOrderPeople: ['discardable', 'forwardable'],
  updateAddress: [],
  recordFiscalDayClose: ['fiscalReport'],
  setCustomerArchived: [],
  setOrderCustomer: ['discardable'],
  attachReceiptDigitalCopy: ['fiscalReport'],
  recordReceiptDigitalCopyFailure: ['fiscalReport'],
  discardOrder: ['discardable', 'approved'],
  recordFiscalZReport: ['fiscalReport'],
  changeWorkStatus: ['fieldWork'],
  addWorkSegment: ['fieldWork'],
  updateWorkSegment: ['fieldWork'],
  deleteWorkSegment: ['fieldWork'],
  addWorkProduct: ['fieldWork'],
  /** Not queued any more, but one may be left from before: `addWorkProduct` says itself what it replaces. */
  removeWorkProduct: ['fieldWork'],
  addWorkNote: ['fieldWork'],
  answerWorkChecklist: ['fieldWork'],
  answerWorkAssetChecklist: ['fieldWork'],
  recordAssetScan: ['fieldWork'],
  addWorkProductAsset: ['fieldWork'],
  setWorkAssetDestination: ['fieldWork'],
  setWorkSignature: ['fieldWork'],
  requestWorkDeadlineExtension: ['fieldWork'],
  placeAssetByCensus: ['fieldWork'],
  uploadWorkMedia: ['fieldWork'],
  createWork: ['fieldWork'],
} as const satisfies Record<string, readonly Trait[]>;

export type CommandKind = keyof typeof COMMANDS;

export type KindWith<Has extends Trait> = {
  [Kind in CommandKind]: Has extends (typeof COMMANDS)[Kind][number] ? Kind : never;
}[CommandKind];

export const COMMAND_KINDS = Object.keys(COMMANDS) as readonly CommandKind[];

const kindsWith = <Has extends Trait>(trait: Has) =>
  COMMAND_KINDS.filter((kind): kind is KindWith<Has> => (COMMANDS[kind] as readonly Trait[]).includes(trait));

export const FISCAL_REPORT_KINDS = kindsWith('fiscalReport');
export const OFFICE_DISCARDABLE_COMMAND_KINDS = kindsWith('discardable');
export const FORWARDABLE_KINDS = kindsWith('forwardable');
export const APPROVED_KINDS = kindsWith('approved');
export const WORK_COMMAND_KINDS = kindsWith('fieldWork');

const isOneOf = <Kind extends CommandKind>(kinds: readonly Kind[]) => {
  const known: ReadonlySet<string> = new Set(kinds);
  return (kind: string): kind is Kind => known.has(kind);
};

export const isFiscalReportKind = isOneOf(FISCAL_REPORT_KINDS);
export const isOfficeDiscardableKind = isOneOf(OFFICE_DISCARDABLE_COMMAND_KINDS);
export const isForwardableKind = isOneOf(FORWARDABLE_KINDS);
export const isWorkCommandKind = isOneOf(WORK_COMMAND_KINDS);
