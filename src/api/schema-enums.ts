/*
 * The cloud's enums: a member names a value, its text is what travels and what answers are compared with.
 * The texts follow no one rule (reservations are "cancelled", orders and works "canceled"), so take them from here.
 */

type ValueOf<Enum> = Enum[keyof Enum];

export const AssetHistoryEntryKind = {
  Downtime: 'DOWNTIME',
  Placement: 'PLACEMENT',
  Report: 'REPORT',
  Task: 'TASK',
  Work: 'WORK',
} as const;
export type AssetHistoryEntryKind = ValueOf<typeof AssetHistoryEntryKind>;

export const AssetPlacementKind = {
  Address: 'ADDRESS',
  Coordinates: 'COORDINATES',
  Customer: 'CUSTOMER',
  Site: 'SITE',
} as const;
export type AssetPlacementKind = ValueOf<typeof AssetPlacementKind>;

export const AssetScanKind = {
  Census: 'CENSUS',
  Check: 'CHECK',
  Work: 'WORK',
} as const;
export type AssetScanKind = ValueOf<typeof AssetScanKind>;

export const AssetScanMethod = {
  Manual: 'MANUAL',
  Nfc: 'NFC',
  Qr: 'QR',
} as const;
export type AssetScanMethod = ValueOf<typeof AssetScanMethod>;

export const AssetType = {
  AssetLabels: 'ASSET_LABELS',
  ChecklistPhoto: 'CHECKLIST_PHOTO',
  ChecklistSignature: 'CHECKLIST_SIGNATURE',
  Cover: 'COVER',
  DocumentLogo: 'DOCUMENT_LOGO',
  Logo: 'LOGO',
  ProductImage: 'PRODUCT_IMAGE',
  QuotePdfPage: 'QUOTE_PDF_PAGE',
  ReceiptDigitalCopy: 'RECEIPT_DIGITAL_COPY',
  WorkReport: 'WORK_REPORT',
} as const;
export type AssetType = ValueOf<typeof AssetType>;

export const ChecklistFieldKind = {
  Choice: 'CHOICE',
  MultiChoice: 'MULTI_CHOICE',
  Number: 'NUMBER',
  Photo: 'PHOTO',
  Signature: 'SIGNATURE',
  Text: 'TEXT',
  YesNo: 'YES_NO',
} as const;
export type ChecklistFieldKind = ValueOf<typeof ChecklistFieldKind>;

export const CustomerKind = {
  Fiscal: 'fiscal',
  Lite: 'lite',
} as const;
export type CustomerKind = ValueOf<typeof CustomerKind>;

export const DepartmentRole = {
  Primary: 'primary',
  Secondary: 'secondary',
} as const;
export type DepartmentRole = ValueOf<typeof DepartmentRole>;

export const DeviceIssueAudience = {
  Internal: 'internal',
  Restaurant: 'restaurant',
} as const;
export type DeviceIssueAudience = ValueOf<typeof DeviceIssueAudience>;

export const EntityStatus = {
  Active: 'active',
  Disabled: 'disabled',
  Draft: 'draft',
} as const;
export type EntityStatus = ValueOf<typeof EntityStatus>;

export const GiftCardStatus = {
  Active: 'active',
  Empty: 'empty',
  Expired: 'expired',
  Revoked: 'revoked',
} as const;
export type GiftCardStatus = ValueOf<typeof GiftCardStatus>;

export const HubRole = {
  Fiscal: 'fiscal',
  OrderTicket: 'orderTicket',
} as const;
export type HubRole = ValueOf<typeof HubRole>;

export const InvoiceStatus = {
  AwaitingSignature: 'awaiting_signature',
  Failed: 'failed',
  Issued: 'issued',
  Pending: 'pending',
  Sending: 'sending',
  Voided: 'voided',
} as const;
export type InvoiceStatus = ValueOf<typeof InvoiceStatus>;

export const LegacyPresenceStatus = {
  Confirmed: 'CONFIRMED',
  Invalid: 'INVALID',
  NotConfigured: 'NOT_CONFIGURED',
  Used: 'USED',
} as const;
export type LegacyPresenceStatus = ValueOf<typeof LegacyPresenceStatus>;

export const LoyaltyDiscountKind = {
  Amount: 'amount',
  Percent: 'percent',
} as const;
export type LoyaltyDiscountKind = ValueOf<typeof LoyaltyDiscountKind>;

export const ModifierGroupKind = {
  Ingredient: 'ingredient',
  Standard: 'standard',
} as const;
export type ModifierGroupKind = ValueOf<typeof ModifierGroupKind>;

export const ModifierOptionRole = {
  Add: 'add',
  Remove: 'remove',
} as const;
export type ModifierOptionRole = ValueOf<typeof ModifierOptionRole>;

export const ModifierTargetKind = {
  Attach: 'attach',
  Exclude: 'exclude',
} as const;
export type ModifierTargetKind = ValueOf<typeof ModifierTargetKind>;

export const ModifierTargetScope = {
  Category: 'category',
  Menu: 'menu',
  Product: 'product',
} as const;
export type ModifierTargetScope = ValueOf<typeof ModifierTargetScope>;

export const OrderStatus = {
  Canceled: 'canceled',
  Closed: 'closed',
  Discarded: 'discarded',
  Open: 'open',
} as const;
export type OrderStatus = ValueOf<typeof OrderStatus>;

export const PaymentMethod = {
  BankTransfer: 'bankTransfer',
  Card: 'card',
  Cash: 'cash',
  Checks: 'checks',
  Debit: 'debit',
  FatturaASeguire: 'fatturaASeguire',
  Gateway: 'gateway',
  GiftCard: 'giftCard',
  Voucher: 'voucher',
} as const;
export type PaymentMethod = ValueOf<typeof PaymentMethod>;

export const ProductType = {
  CourseMarker: 'course_marker',
  Cover: 'cover',
  Ingredient: 'ingredient',
  Service: 'service',
  Standard: 'standard',
} as const;
export type ProductType = ValueOf<typeof ProductType>;

export const PushPlatform = {
  Android: 'ANDROID',
  Ios: 'IOS',
} as const;
export type PushPlatform = ValueOf<typeof PushPlatform>;

export const QuantityMode = {
  FromSegments: 'from_segments',
  Manual: 'manual',
} as const;
export type QuantityMode = ValueOf<typeof QuantityMode>;

export const ReceiptKind = {
  Sale: 'sale',
  Void: 'void',
} as const;
export type ReceiptKind = ValueOf<typeof ReceiptKind>;

export const RecurrenceEndMode = {
  Count: 'count',
  Date: 'date',
} as const;
export type RecurrenceEndMode = ValueOf<typeof RecurrenceEndMode>;

export const RecurrenceFrequency = {
  Daily: 'daily',
  Monthly: 'monthly',
  Weekly: 'weekly',
} as const;
export type RecurrenceFrequency = ValueOf<typeof RecurrenceFrequency>;

export const ReservationStatus = {
  Cancelled: 'cancelled',
  Completed: 'completed',
  Confirmed: 'confirmed',
  Declined: 'declined',
  NoShow: 'no_show',
  Requested: 'requested',
  Seated: 'seated',
  Waitlisted: 'waitlisted',
} as const;
export type ReservationStatus = ValueOf<typeof ReservationStatus>;

export const ReservationTargetKind = {
  Combination: 'combination',
  Table: 'table',
} as const;
export type ReservationTargetKind = ValueOf<typeof ReservationTargetKind>;

export const SalesChannel = {
  Delivery: 'delivery',
  DineIn: 'dine_in',
  Takeaway: 'takeaway',
  Work: 'work',
} as const;
export type SalesChannel = ValueOf<typeof SalesChannel>;

export const TableKind = {
  Composite: 'composite',
  Physical: 'physical',
  SplitLeaf: 'split_leaf',
} as const;
export type TableKind = ValueOf<typeof TableKind>;

export const TableShape = {
  Other: 'other',
  Rectangle: 'rectangle',
  Round: 'round',
} as const;
export type TableShape = ValueOf<typeof TableShape>;

export const TableStatus = {
  Active: 'active',
  Inactive: 'inactive',
} as const;
export type TableStatus = ValueOf<typeof TableStatus>;

export const WorkDeadlineExtensionReason = {
  BadWeather: 'BAD_WEATHER',
  Illness: 'ILLNESS',
  Injury: 'INJURY',
  Other: 'OTHER',
  Vacation: 'VACATION',
  VehicleBreakdown: 'VEHICLE_BREAKDOWN',
  WaitingCustomer: 'WAITING_CUSTOMER',
  WaitingMaterial: 'WAITING_MATERIAL',
} as const;
export type WorkDeadlineExtensionReason = ValueOf<typeof WorkDeadlineExtensionReason>;

export const WorkDeadlineExtensionStatus = {
  Granted: 'GRANTED',
  Rejected: 'REJECTED',
  Requested: 'REQUESTED',
} as const;
export type WorkDeadlineExtensionStatus = ValueOf<typeof WorkDeadlineExtensionStatus>;

export const WorkKind = {
  Intervention: 'INTERVENTION',
  Task: 'TASK',
} as const;
export type WorkKind = ValueOf<typeof WorkKind>;

export const WorkPriority = {
  High: 'high',
  Low: 'low',
  Medium: 'medium',
} as const;
export type WorkPriority = ValueOf<typeof WorkPriority>;

export const WorkStatus = {
  Canceled: 'canceled',
  Done: 'done',
  InProgress: 'in_progress',
  OnHold: 'on_hold',
  Scheduled: 'scheduled',
  ToSchedule: 'to_schedule',
} as const;
export type WorkStatus = ValueOf<typeof WorkStatus>;
