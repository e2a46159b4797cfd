import type {
  ServerCardTerminal,
  ServerDepartment,
  ServerFiscalPrinter,
  ServerLocationHub,
  ServerPrinter,
  ServerProductDepartment,
  ServerTerminal,
  ServerTerminalRoute,
  ServerVatRate,
} from '../../api/operations/menu/catalogue';
import type {
  ServerAddress,
  ServerContact,
  ServerCustomer,
  ServerDeliveryZone,
} from '../../api/operations/customers/customers';
import type { ServerFloor, ServerSplitParent, ServerTable } from '../../api/operations/orders/floor';
import type { FiscalProviderAnswer, ServerEmitterHeader } from '../../api/operations/payments/receipts';
import type { ModifierGroupKind, ModifierOptionRole, ProductType } from '../../api/schema-enums';
import type { PermissionKey } from '../../domain/permission-keys';
import type { KindFor, MenuKind } from './kinds';

export interface CatalogMenu {
  id: string;
  name: string;
  slug: string;
  position: number;
}

export interface CatalogCategory {
  id: string;
  name: string;
  slug: string;
  /** Every menu that lists it. */
  menuIds: string[];
  /** Null for a category at the top of its menu. */
  parentCategoryId: string | null;
  position: number;
  color: string | null;
  productIds: string[];
}

interface ProductPlacement {
  categoryId: string;
  position: number;
}

export interface CatalogModifierOption {
  id: string;
  productId: string | null;
  name: string;
  priceCents: number;
  vatRatePercent: number;
  role: ModifierOptionRole | null;
}

export interface CatalogModifierGroup {
  id: string;
  name: string;
  kind: ModifierGroupKind;
  minSelect: number;
  /** Null when any number may be chosen. */
  maxSelect: number | null;
  pricingMode: 'add' | 'replace';
  options: CatalogModifierOption[];
}

export interface CatalogProduct {
  id: string;
  name: string;
  /** What the kitchen and the tiles call it, when that differs from the name guests read. */
  internalName: string | null;
  slug: string;
  plu: string | null;
  type: ProductType;
  /** Null when the product has no price on the channel. */
  priceCents: number | null;
  vatRatePercent: number | null;
  /** Given when the operator types the price at the till. */
  askPrice: { vatRatePercent: number } | null;
  askName: boolean;
  color: string | null;
  /** One for each time a category lists it. */
  placements: ProductPlacement[];
  modifierGroups: CatalogModifierGroup[];
}

export interface CatalogCover {
  id: string;
  name: string;
  priceCents: number;
  vatRatePercent: number;
}

export interface CatalogPermission {
  key: PermissionKey;
}

export interface CatalogCourseMarker {
  id: string;
  name: string;
  position: number;
}

export type CatalogFloor = Omit<ServerFloor, 'tables'>;

export interface CatalogTable extends ServerTable {
  /** Absent when nobody could ask the server whether the table was split from another. */
  splitParent?: ServerSplitParent | null;
}

export type ReceiptProvider = NonNullable<FiscalProviderAnswer['locationFiscalProvider']['receiptProvider']>;

export interface CatalogReceiptProvider {
  id: string;
  receiptProvider: ReceiptProvider | null;
}

export type EmitterHeader = ServerEmitterHeader;

export interface CatalogEmitterHeader {
  id: string;
  header: EmitterHeader | null;
}

export interface CatalogRegisterLayout {
  json: string;
}

export type CatalogDepartment = ServerDepartment;
export type CatalogVatRate = ServerVatRate;
export type CatalogTerminal = ServerTerminal;
export type CatalogProductDepartment = ServerProductDepartment;
export type LocationHub = ServerLocationHub;
export type CatalogCardTerminal = ServerCardTerminal;
export type CatalogPrinter = ServerPrinter;
/** Its `httpXmlOptions` are sealed in the database and readable in `readFiscalPrinters`: they may never be logged. */
export type CatalogFiscalPrinter = ServerFiscalPrinter;
export type CatalogTerminalRoute = ServerTerminalRoute;

export type DepartmentSystemType = NonNullable<CatalogDepartment['systemType']>;
export type PrinterConnection = CatalogPrinter['connectionType'];
export type FiscalPrinterConnection = CatalogFiscalPrinter['connectionType'];

export type CatalogCustomer = Omit<ServerCustomer, 'archivedAt'>;
/** Earlier downloads left out what the cloud calls a contact. */
export type CatalogContact = Omit<ServerContact, 'displayName'> & Partial<Pick<ServerContact, 'displayName'>>;
export type CatalogAddress = ServerAddress;
export type CatalogDeliveryZone = ServerDeliveryZone;

interface MenuRecords {
  menu: CatalogMenu;
  category: CatalogCategory;
  product: CatalogProduct;
}

interface LocationRecords {
  cover: CatalogCover;
  department: CatalogDepartment;
  vatRate: CatalogVatRate;
  permission: CatalogPermission;
  terminal: CatalogTerminal;
  productDepartment: CatalogProductDepartment;
  locationHub: LocationHub;
  cardTerminal: CatalogCardTerminal;
  printer: CatalogPrinter;
  fiscalPrinter: CatalogFiscalPrinter;
  courseMarker: CatalogCourseMarker;
  floor: CatalogFloor;
  table: CatalogTable;
  receiptProvider: CatalogReceiptProvider;
  emitterHeader: CatalogEmitterHeader;
  registerLayout: CatalogRegisterLayout;
  customer: CatalogCustomer;
  contact: CatalogContact;
  address: CatalogAddress;
  deliveryZone: CatalogDeliveryZone;
  terminalPrinterDepartment: CatalogTerminalRoute;
}

/** What each kind of catalogue row holds. */
export type CatalogRecords = LocationRecords & {
  [Kind in MenuKind as KindFor<Kind>]: MenuRecords[Kind];
};

export type CatalogKind = keyof CatalogRecords;
