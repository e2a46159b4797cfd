import type {
  DepartmentRole,
  EntityStatus,
  ModifierGroupKind,
  ModifierOptionRole,
  ModifierTargetKind,
  ModifierTargetScope,
  ProductType,
  SalesChannel,
} from '../../../src/api/schema-enums';
import { Records } from '../records';

/** VAT is included, and its rate a whole percent. */
export interface Price {
  readonly priceCents: number;
  /** Given when it was entered without VAT. */
  readonly netPriceCents?: number;
  readonly vatRate: number;
}

/** All locations of a business share its catalogue. */
export interface MenuRecord {
  readonly id: string;
  readonly businessId: string;
  readonly name: string;
  readonly slug: string;
  readonly sortOrder: number;
  readonly channels: readonly SalesChannel[];
  /** Products that stand on the menu itself and in no category, such as the course markers. */
  readonly productIds: readonly string[];
}

export interface CategoryRecord {
  readonly id: string;
  readonly businessId: string;
  readonly menuIds: readonly string[];
  readonly parentCategoryId: string | null;
  readonly name: string;
  readonly slug: string;
  readonly sortOrder: number;
  readonly color: string | null;
  readonly productIds: readonly string[];
  /** Not on sale yet. */
  readonly isDraft?: boolean;
}

export interface ProductRecord {
  readonly id: string;
  readonly businessId: string;
  readonly name: string;
  readonly slug: string;
  readonly internalName: string | null;
  readonly plu: string | null;
  readonly type: ProductType;
  readonly status: EntityStatus;
  readonly color: string | null;
  /** A channel without a price doesn't sell the product. */
  readonly prices: Readonly<Partial<Record<SalesChannel, Price>>>;
  /** Given when the operator types the price; the rate is a whole percent. */
  readonly askPrice: { readonly vatRate: number } | null;
  readonly askName: boolean;
  readonly departments: readonly { readonly departmentId: string; readonly role: DepartmentRole }[];
}

export interface ModifierGroupRecord {
  readonly id: string;
  readonly businessId: string;
  readonly name: string;
  readonly kind: ModifierGroupKind;
  readonly minSelect: number;
  readonly maxSelect: number | null;
  readonly pricingMode: 'add' | 'replace';
  readonly sortOrder: number;
  readonly options: readonly ModifierOptionRecord[];
  readonly targets: readonly ModifierTargetRecord[];
}

/** Where a group is offered, or the one dish there that goes without it. */
export interface ModifierTargetRecord {
  readonly scope: ModifierTargetScope;
  readonly kind: ModifierTargetKind;
  readonly targetId: string;
}

export interface ModifierOptionRecord {
  readonly id: string;
  readonly productId: string;
  readonly name: string;
  readonly role: ModifierOptionRole | null;
  readonly price: Price;
  readonly sortOrder: number;
}

export interface DepartmentRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  /** Null for a kitchen department. */
  readonly systemType: 'invoice_copy' | 'prebill' | 'receipt_copy' | null;
}

export interface RegisterLayoutRecord {
  readonly id: string;
  readonly locationId: string;
  /** Null for the layout of the whole location. */
  readonly terminalId: string | null;
  readonly layoutJson: string;
}

export const catalogueRecords = () => ({
  menus: new Records<MenuRecord>(),
  categories: new Records<CategoryRecord>(),
  products: new Records<ProductRecord>(),
  modifierGroups: new Records<ModifierGroupRecord>(),
  departments: new Records<DepartmentRecord>(),
  registerLayouts: new Records<RegisterLayoutRecord>(),
});
