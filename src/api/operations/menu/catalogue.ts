import type { PermissionKey } from '../../../domain/permission-keys';
import {
  type AnswerOf,
  flag,
  flagOrNull,
  listOf,
  number,
  numberOrNull,
  orNull,
  text,
  textOrNull,
  value,
} from '../../fields-of';
import type { DepartmentRole, EntityStatus, ProductType, SalesChannel } from '../../schema-enums';
import { operation } from '../../operation';
import { CHANNEL_MENU } from './channel-menu';
import { FLOOR_TABLES } from '../orders/floor';

const DEPARTMENT = {
  id: text,
  name: text,
  /** Null for a kitchen department, else which copies its printer takes. */
  systemType: value<'receipt_copy' | 'invoice_copy' | 'prebill' | null>(),
};
export interface ServerDepartment extends AnswerOf<typeof DEPARTMENT> {}

const VAT_RATE = { basisPoints: number, label: text };
export interface ServerVatRate extends AnswerOf<typeof VAT_RATE> {}

const TERMINAL = {
  id: text,
  name: text,
  code: textOrNull,
  /** The card terminal that this till uses unless told otherwise. */
  posId: textOrNull,
  requireCardOutcome: flag,
  amountExchangeMode: value<'ecr17' | 'cloud'>(),
  autoOpenDrawer: flag,
  cardCloudDeviceId: textOrNull,
  cardCloudDevice: orNull({ id: text, name: text, enabled: flag }),
  /** Set while the till stands aside, after another took over the location's hub. */
  outOfServiceAt: textOrNull,
};
export interface ServerTerminal extends AnswerOf<typeof TERMINAL> {}

const CARD_TERMINAL = {
  id: text,
  name: text,
  ip: textOrNull,
  port: numberOrNull,
  tid: textOrNull,
  vendor: textOrNull,
  model: textOrNull,
  enabled: flag,
};
export interface ServerCardTerminal extends AnswerOf<typeof CARD_TERMINAL> {}

const PRINTER = {
  id: text,
  name: text,
  connectionType: value<'ip' | 'bluetooth' | 'sunmi_internal'>(),
  address: textOrNull,
  port: numberOrNull,
  /** Characters a line. */
  lineWidth: numberOrNull,
  model: textOrNull,
  autoOpenDrawer: flag,
};
export interface ServerPrinter extends AnswerOf<typeof PRINTER> {}

const FISCAL_PRINTER = {
  id: text,
  name: text,
  connectionType: value<'network' | 'internal' | 'usb'>(),
  enabled: flag,
  priority: number,
  ip: textOrNull,
  port: numberOrNull,
  timeoutMs: numberOrNull,
  vendor: textOrNull,
  model: textOrNull,
  /** JSON: VAT basis points to the printer's departments. */
  vatMapping: textOrNull,
  defaultVatRateCode: numberOrNull,
  restartThreshold: numberOrNull,
  restartWindow: numberOrNull,
  counterDecayMinutes: numberOrNull,
  /** The till that drives the printer; null leaves it to the fiscal hub. */
  terminalId: textOrNull,
  ereceiptEnabled: flagOrNull,
  autoOpenDrawer: flagOrNull,
  /** JSON with the printer's user name and password: never log it. */
  httpXmlOptions: textOrNull,
};
export interface ServerFiscalPrinter extends AnswerOf<typeof FISCAL_PRINTER> {}

const PRODUCT_DEPARTMENT = { productId: text, departmentId: text, role: value<DepartmentRole>() };
export interface ServerProductDepartment extends AnswerOf<typeof PRODUCT_DEPARTMENT> {}

const LOCATION_HUB = {
  id: text,
  fiscalHubTerminalId: textOrNull,
  fiscalHubOnly: flag,
  orderTicketHubTerminalId: textOrNull,
  webCashTerminalId: textOrNull,
};
export interface ServerLocationHub extends AnswerOf<typeof LOCATION_HUB> {}

const AT_LOCATION = 'locationId: $locationId';

const CATALOG = {
  myPermissions: value<PermissionKey[]>({ $: 'businessId: $businessId' }),
  menu: CHANNEL_MENU,
  departments: listOf({ $: AT_LOCATION, ...DEPARTMENT }),
  orderVatRates: listOf({ $: AT_LOCATION, ...VAT_RATE }),
  terminals: listOf({ $: AT_LOCATION, ...TERMINAL }),
  poses: listOf({ $: AT_LOCATION, ...CARD_TERMINAL }),
  printers: listOf({ $: AT_LOCATION, ...PRINTER }),
  fiscalPrinters: listOf({ $: AT_LOCATION, ...FISCAL_PRINTER }),
  locationProductDepartments: listOf({ $: AT_LOCATION, ...PRODUCT_DEPARTMENT }),
  locationHub: orNull({ $: AT_LOCATION, ...LOCATION_HUB }),
  ...FLOOR_TABLES,
};
export interface CatalogAnswer extends AnswerOf<typeof CATALOG> {}

export const PosCatalogDocument = operation<{ locationId: string; businessId: string; channel: SalesChannel }>(
  'query PosCatalog($locationId: ID!, $businessId: ID!, $channel: SalesChannel!)',
)(CATALOG);

/** What the menu tree leaves out: colours, internal names, places and course markers. */
const MENU_META = {
  categories: listOf({
    $: AT_LOCATION,
    id: text,
    name: text,
    sortOrder: number,
    color: textOrNull,
    parentCategoryId: textOrNull,
  }),
  categoryProducts: listOf({ $: AT_LOCATION, categoryId: text, productId: text, position: number }),
  products: listOf({
    $: AT_LOCATION,
    id: text,
    name: text,
    internalName: textOrNull,
    askName: flag,
    type: value<ProductType>(),
    status: value<EntityStatus>(),
    color: textOrNull,
  }),
  menuProducts: listOf({ $: AT_LOCATION, menuId: text, productId: text, position: number }),
};
export interface MenuMetaAnswer extends AnswerOf<typeof MENU_META> {}

export const PosMenuMetaDocument = operation<{ locationId: string }>('query PosMenuMeta($locationId: ID!)')(MENU_META);

const REGISTER_LAYOUTS = {
  registerLayouts: {
    $: AT_LOCATION,
    locationId: text,
    locationLayoutJson: textOrNull,
    terminals: listOf({ terminalId: text, layoutJson: text }),
  },
};
export interface RegisterLayoutsAnswer extends AnswerOf<typeof REGISTER_LAYOUTS> {}

export const PosRegisterLayoutsDocument = operation<{ locationId: string }>(
  'query PosRegisterLayouts($locationId: ID!)',
)(REGISTER_LAYOUTS);

const TERMINAL_ROUTE = { terminalId: text, printerId: text, departmentId: text, copies: number };
export interface ServerTerminalRoute extends AnswerOf<typeof TERMINAL_ROUTE> {}

export const PosTerminalRoutingDocument = operation<{ locationId: string; terminalId: string }>(
  'query PosTerminalRouting($locationId: ID!, $terminalId: ID!)',
)({
  /** Null when the server doesn't know the till. */
  terminalRouting: orNull({
    $: 'locationId: $locationId, terminalId: $terminalId',
    terminalId: text,
    routes: listOf(TERMINAL_ROUTE),
  }),
});
