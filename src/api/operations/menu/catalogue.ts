import type { DepartmentRole, EntityStatus, ProductType, SalesChannel } from '../../schema-enums';
import type { Selection } from '../../fields-of';
import { operation } from '../../operation';
import { CHANNEL_MENU, type ChannelMenuAnswer } from './channel-menu';
import { FLOOR_TABLES } from '../orders/floor';
import type { FloorTablesAnswer } from '../orders/floor';

export interface ServerDepartment {
  id: string;
  name: string;
  /** Null for a kitchen department, else which copies its printer takes. */
  systemType: 'receipt_copy' | 'invoice_copy' | 'prebill' | null;
}

export interface ServerVatRate {
  basisPoints: number;
  label: string;
}

export interface ServerTerminal {
  id: string;
  name: string;
  code: string | null;
  /** The card terminal that this till uses unless told otherwise. */
  posId: string | null;
  requireCardOutcome: boolean;
  amountExchangeMode: 'ecr17' | 'cloud';
  autoOpenDrawer: boolean;
  cardCloudDeviceId: string | null;
  cardCloudDevice: { id: string; name: string; enabled: boolean } | null;
  /** Set while the till stands aside, after another took over the location's hub. */
  outOfServiceAt: string | null;
}

export interface ServerCardTerminal {
  id: string;
  name: string;
  ip: string | null;
  port: number | null;
  tid: string | null;
  vendor: string | null;
  model: string | null;
  enabled: boolean;
}

export interface ServerPrinter {
  id: string;
  name: string;
  connectionType: 'ip' | 'bluetooth' | 'sunmi_internal';
  address: string | null;
  port: number | null;
  /** Characters a line. */
  lineWidth: number | null;
  model: string | null;
  autoOpenDrawer: boolean;
}

export interface ServerFiscalPrinter {
  id: string;
  name: string;
  connectionType: 'network' | 'internal' | 'usb';
  enabled: boolean;
  priority: number;
  ip: string | null;
  port: number | null;
  timeoutMs: number | null;
  vendor: string | null;
  model: string | null;
  /** JSON: VAT basis points to the printer's departments. */
  vatMapping: string | null;
  defaultVatRateCode: number | null;
  restartThreshold: number | null;
  restartWindow: number | null;
  counterDecayMinutes: number | null;
  /** The till that drives the printer; null leaves it to the fiscal hub. */
  terminalId: string | null;
  ereceiptEnabled: boolean | null;
  autoOpenDrawer: boolean | null;
  /** JSON with the printer's user name and password: never log it. */
  httpXmlOptions: string | null;
}

export interface ServerProductDepartment {
  productId: string;
  departmentId: string;
  role: DepartmentRole;
}

export interface ServerLocationHub {
  id: string;
  fiscalHubTerminalId: string | null;
  fiscalHubOnly: boolean;
  orderTicketHubTerminalId: string | null;
  webCashTerminalId: string | null;
}

/** What the catalogue holds beside the tables. */
interface CatalogParts extends ChannelMenuAnswer {
  myPermissions: string[];
  departments: ServerDepartment[];
  orderVatRates: ServerVatRate[];
  terminals: ServerTerminal[];
  poses: ServerCardTerminal[];
  printers: ServerPrinter[];
  fiscalPrinters: ServerFiscalPrinter[];
  locationProductDepartments: ServerProductDepartment[];
  locationHub: ServerLocationHub | null;
}

export type CatalogAnswer = CatalogParts & FloorTablesAnswer;

const AT_LOCATION = 'locationId: $locationId';
const CATALOG_PARTS: Selection<CatalogParts> = {
  myPermissions: { $: 'businessId: $businessId' },
  menu: CHANNEL_MENU,
  departments: { $: AT_LOCATION, id: true, name: true, systemType: true },
  orderVatRates: { $: AT_LOCATION, basisPoints: true, label: true },
  terminals: {
    $: AT_LOCATION,
    id: true,
    name: true,
    code: true,
    posId: true,
    requireCardOutcome: true,
    amountExchangeMode: true,
    autoOpenDrawer: true,
    cardCloudDeviceId: true,
    cardCloudDevice: { id: true, name: true, enabled: true },
    outOfServiceAt: true,
  },
  poses: {
    $: AT_LOCATION,
    id: true,
    name: true,
    ip: true,
    port: true,
    tid: true,
    vendor: true,
    model: true,
    enabled: true,
  },
  printers: {
    $: AT_LOCATION,
    id: true,
    name: true,
    connectionType: true,
    address: true,
    port: true,
    lineWidth: true,
    model: true,
    autoOpenDrawer: true,
  },
  fiscalPrinters: {
    $: AT_LOCATION,
    id: true,
    name: true,
    connectionType: true,
    enabled: true,
    priority: true,
    ip: true,
    port: true,
    timeoutMs: true,
    vendor: true,
    model: true,
    vatMapping: true,
    defaultVatRateCode: true,
    restartThreshold: true,
    restartWindow: true,
    counterDecayMinutes: true,
    terminalId: true,
    ereceiptEnabled: true,
    autoOpenDrawer: true,
    httpXmlOptions: true,
  },
  locationProductDepartments: { $: AT_LOCATION, productId: true, departmentId: true, role: true },
  locationHub: {
    $: AT_LOCATION,
    id: true,
    fiscalHubTerminalId: true,
    fiscalHubOnly: true,
    orderTicketHubTerminalId: true,
    webCashTerminalId: true,
  },
};

export const PosCatalogDocument = operation<
  CatalogAnswer,
  { locationId: string; businessId: string; channel: SalesChannel }
>('query PosCatalog($locationId: ID!, $businessId: ID!, $channel: SalesChannel!)', {
  ...CATALOG_PARTS,
  ...FLOOR_TABLES,
});

/** What the menu tree leaves out: colours, internal names, places and course markers. */
export interface MenuMetaAnswer {
  categories: { id: string; name: string; sortOrder: number; color: string | null; parentCategoryId: string | null }[];
  categoryProducts: { categoryId: string; productId: string; position: number }[];
  products: {
    id: string;
    name: string;
    internalName: string | null;
    askName: boolean;
    type: ProductType;
    status: EntityStatus;
    color: string | null;
  }[];
  menuProducts: { menuId: string; productId: string; position: number }[];
}

const MENU_META: Selection<MenuMetaAnswer> = {
  categories: { $: AT_LOCATION, id: true, name: true, sortOrder: true, color: true, parentCategoryId: true },
  categoryProducts: { $: AT_LOCATION, categoryId: true, productId: true, position: true },
  products: {
    $: AT_LOCATION,
    id: true,
    name: true,
    internalName: true,
    askName: true,
    type: true,
    status: true,
    color: true,
  },
  menuProducts: { $: AT_LOCATION, menuId: true, productId: true, position: true },
};

export const PosMenuMetaDocument = operation<MenuMetaAnswer, { locationId: string }>(
  'query PosMenuMeta($locationId: ID!)',
  MENU_META,
);

export interface RegisterLayoutsAnswer {
  registerLayouts: {
    locationId: string;
    locationLayoutJson: string | null;
    terminals: { terminalId: string; layoutJson: string }[];
  };
}

const REGISTER_LAYOUTS: Selection<RegisterLayoutsAnswer> = {
  registerLayouts: {
    $: AT_LOCATION,
    locationId: true,
    locationLayoutJson: true,
    terminals: { terminalId: true, layoutJson: true },
  },
};

export const PosRegisterLayoutsDocument = operation<RegisterLayoutsAnswer, { locationId: string }>(
  'query PosRegisterLayouts($locationId: ID!)',
  REGISTER_LAYOUTS,
);

export interface ServerTerminalRoute {
  terminalId: string;
  printerId: string;
  departmentId: string;
  copies: number;
}

export interface TerminalRoutingAnswer {
  /** Null when the server doesn't know the till. */
  terminalRouting: { terminalId: string; routes: ServerTerminalRoute[] } | null;
}

const TERMINAL_ROUTING: Selection<TerminalRoutingAnswer> = {
  terminalRouting: {
    $: 'locationId: $locationId, terminalId: $terminalId',
    terminalId: true,
    routes: { terminalId: true, printerId: true, departmentId: true, copies: true },
  },
};

export const PosTerminalRoutingDocument = operation<TerminalRoutingAnswer, { locationId: string; terminalId: string }>(
  'query PosTerminalRouting($locationId: ID!, $terminalId: ID!)',
  TERMINAL_ROUTING,
);
