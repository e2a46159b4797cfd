import type {
  DepartmentRole,
  EntityStatus,
  ModifierGroupKind,
  ModifierOptionRole,
  ProductType,
  SalesChannel,
} from '../schema-enums';
import { graphql } from '../graphql-executor';
import { FLOOR_TABLES } from './floor';
import type { FloorTablesAnswer } from './floor';

/** VAT is included, and its rate a whole percent. */
export interface ServerPrice {
  priceCents: number;
  vatRate: number;
}

export interface ServerModifierOption {
  id: string;
  productId: string | null;
  name: string;
  role: ModifierOptionRole | null;
  price: ServerPrice;
}

export interface ServerModifierGroup {
  id: string;
  name: string;
  kind: ModifierGroupKind;
  minSelect: number;
  /** Null when any number may be chosen. */
  maxSelect: number | null;
  /** Whether an option's price adds to the product's or stands in its place. */
  pricingMode: 'add' | 'replace';
  options: ServerModifierOption[];
}

export interface ServerProduct {
  id: string;
  name: string;
  slug: string;
  plu: string | null;
  type: ProductType;
  /** Null when the product has no price on this channel. */
  price: ServerPrice | null;
  /** Given when the operator types the price at the till. */
  askPrice: { vatRate: number } | null;
  modifierGroups: ServerModifierGroup[];
}

export interface ServerSubCategory {
  id: string;
  name: string;
  slug: string;
  products: ServerProduct[];
}

export interface ServerCategory extends ServerSubCategory {
  subCategories: ServerSubCategory[];
}

export interface ServerMenu {
  id: string;
  name: string;
  slug: string;
  categories: ServerCategory[];
}

export interface ServerChannelMenu {
  channel: SalesChannel;
  cover: { id: string; name: string; price: ServerPrice } | null;
  menus: ServerMenu[];
}

const PRICE = 'price { priceCents vatRate }';
const PRODUCTS = `
  products {
    id name slug plu type ${PRICE} askPrice { vatRate }
    modifierGroups {
      id name kind minSelect maxSelect pricingMode
      options { id productId name role ${PRICE} }
    }
  }`;
// Categories without products come too: one created at the till must arrive before anything can be put in it.
const CHANNEL_MENU = `
  menu(locationId: $locationId, channel: $channel, audience: pos, includeEmptyCategories: true) {
    channel
    cover { id name ${PRICE} }
    menus {
      id name slug
      categories { id name slug ${PRODUCTS} subCategories { id name slug ${PRODUCTS} } }
    }
  }`;

export const PosChannelMenuDocument = graphql<
  { menu: ServerChannelMenu },
  { locationId: string; channel: SalesChannel }
>(`
  query PosChannelMenu($locationId: ID!, $channel: SalesChannel!) { ${CHANNEL_MENU} }`);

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

export interface CatalogAnswer extends FloorTablesAnswer {
  myPermissions: string[];
  menu: ServerChannelMenu;
  departments: ServerDepartment[];
  orderVatRates: ServerVatRate[];
  terminals: ServerTerminal[];
  poses: ServerCardTerminal[];
  printers: ServerPrinter[];
  fiscalPrinters: ServerFiscalPrinter[];
  locationProductDepartments: ServerProductDepartment[];
  locationHub: ServerLocationHub | null;
}

export const PosCatalogDocument = graphql<
  CatalogAnswer,
  { locationId: string; businessId: string; channel: SalesChannel }
>(`
  query PosCatalog($locationId: ID!, $businessId: ID!, $channel: SalesChannel!) {
    myPermissions(businessId: $businessId)
    ${CHANNEL_MENU}
    departments(locationId: $locationId) { id name systemType }
    orderVatRates(locationId: $locationId) { basisPoints label }
    terminals(locationId: $locationId) {
      id name code posId requireCardOutcome amountExchangeMode autoOpenDrawer
      cardCloudDeviceId cardCloudDevice { id name enabled } outOfServiceAt
    }
    poses(locationId: $locationId) { id name ip port tid vendor model enabled }
    printers(locationId: $locationId) { id name connectionType address port lineWidth model autoOpenDrawer }
    fiscalPrinters(locationId: $locationId) {
      id name connectionType enabled priority ip port timeoutMs vendor model vatMapping defaultVatRateCode
      restartThreshold restartWindow counterDecayMinutes terminalId ereceiptEnabled autoOpenDrawer httpXmlOptions
    }
    ${FLOOR_TABLES}
    locationProductDepartments(locationId: $locationId) { productId departmentId role }
    locationHub(locationId: $locationId) {
      id fiscalHubTerminalId fiscalHubOnly orderTicketHubTerminalId webCashTerminalId
    }
  }`);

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

export const PosMenuMetaDocument = graphql<MenuMetaAnswer, { locationId: string }>(`
  query PosMenuMeta($locationId: ID!) {
    categories(locationId: $locationId) {
      id
      name
      sortOrder
      color
      parentCategoryId
    }
    categoryProducts(locationId: $locationId) {
      categoryId
      productId
      position
    }
    products(locationId: $locationId) {
      id
      name
      internalName
      askName
      type
      status
      color
    }
    menuProducts(locationId: $locationId) {
      menuId
      productId
      position
    }
  }
`);

export interface RegisterLayoutsAnswer {
  registerLayouts: {
    locationId: string;
    locationLayoutJson: string | null;
    terminals: { terminalId: string; layoutJson: string }[];
  };
}

export const PosRegisterLayoutsDocument = graphql<RegisterLayoutsAnswer, { locationId: string }>(`
  query PosRegisterLayouts($locationId: ID!) {
    registerLayouts(locationId: $locationId) {
      locationId
      locationLayoutJson
      terminals {
        terminalId
        layoutJson
      }
    }
  }
`);

export interface ServerTerminalRoute {
  terminalId: string;
  printerId: string;
  departmentId: string;
  copies: number;
}

export const PosTerminalRoutingDocument = graphql<
  /** Null when the server doesn't know the till. */
  { terminalRouting: { terminalId: string; routes: ServerTerminalRoute[] } | null },
  { locationId: string; terminalId: string }
>(`
  query PosTerminalRouting($locationId: ID!, $terminalId: ID!) {
    terminalRouting(locationId: $locationId, terminalId: $terminalId) {
      terminalId
      routes {
        terminalId
        printerId
        departmentId
        copies
      }
    }
  }
`);
