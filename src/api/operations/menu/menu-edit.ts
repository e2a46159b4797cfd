import type { Selection } from '../../fields-of';
import { operation } from '../../operation';
import type { DepartmentRole, EntityStatus, ProductType, SalesChannel } from '../../schema-enums';

// What changes the menu while it is being sold. Amounts are cents; `vatRate` is a percent, 5.5 too.

interface AtLocation {
  locationId: string;
}

const AT_LOCATION = 'locationId: $locationId';

export interface ChannelPriceList {
  channel: SalesChannel;
  priceListId: string;
}

const CHANNEL_PRICE_LISTS: Selection<{ locationSalesChannels: ChannelPriceList[] }> = {
  locationSalesChannels: { $: AT_LOCATION, channel: true, priceListId: true },
};

export const PosLocationSalesChannelsDocument = operation<{ locationSalesChannels: ChannelPriceList[] }, AtLocation>(
  'query PosLocationSalesChannels($locationId: ID!)',
  CHANNEL_PRICE_LISTS,
);

export interface ProductPriceRow {
  priceListId: string;
  /** With VAT; null when the till asks for it. */
  priceCents: number | null;
  /** Given when the price was entered without VAT. */
  netPriceCents: number | null;
  vatRate: number;
}

const PRICES_OF_PRODUCT: Selection<{ productPrices: ProductPriceRow[] }> = {
  productPrices: {
    $: 'locationId: $locationId, productId: $productId',
    priceListId: true,
    priceCents: true,
    netPriceCents: true,
    vatRate: true,
  },
};

export const PosProductPriceDocument = operation<
  { productPrices: ProductPriceRow[] },
  AtLocation & { productId: string }
>('query PosProductPrice($locationId: ID!, $productId: ID!)', PRICES_OF_PRODUCT);

export interface CategoryProductLink {
  categoryId: string;
  productId: string;
  position: number;
}

const CATEGORY_PRODUCT_LINKS: Selection<{ categoryProducts: CategoryProductLink[] }> = {
  categoryProducts: { $: AT_LOCATION, categoryId: true, productId: true, position: true },
};

export const PosCategoryProductLinksDocument = operation<{ categoryProducts: CategoryProductLink[] }, AtLocation>(
  'query PosCategoryProductLinks($locationId: ID!)',
  CATEGORY_PRODUCT_LINKS,
);

export interface MenuCategoryLink {
  menuId: string;
  categoryId: string;
  sortOrder: number;
}

const MENU_CATEGORY_LINKS: Selection<{ menuCategories: MenuCategoryLink[] }> = {
  menuCategories: { $: AT_LOCATION, menuId: true, categoryId: true, sortOrder: true },
};

export const PosMenuCategoryLinksDocument = operation<{ menuCategories: MenuCategoryLink[] }, AtLocation>(
  'query PosMenuCategoryLinks($locationId: ID!)',
  MENU_CATEGORY_LINKS,
);

export interface BusinessVatRate {
  basisPoints: number;
  isDefault: boolean;
}

const BUSINESS_VAT_RATES: Selection<{ vatRates: BusinessVatRate[] }> = {
  vatRates: { $: 'businessId: $businessId', basisPoints: true, isDefault: true },
};

export const PosVatRateDefaultsDocument = operation<{ vatRates: BusinessVatRate[] }, { businessId: string }>(
  'query PosVatRateDefaults($businessId: ID!)',
  BUSINESS_VAT_RATES,
);

export interface OnlineProduct {
  id: string;
  name: string;
  internalName: string | null;
  slug: string;
  plu: string | null;
  type: ProductType;
  sellable: boolean;
  askName: boolean;
  color: string | null;
}

export interface OnlinePrice extends Omit<ProductPriceRow, 'netPriceCents'> {
  productId: string;
}

/** What a new product may be the double of. */
export interface SimilarProductsSource {
  products: OnlineProduct[];
  productPrices: OnlinePrice[];
  categoryProducts: CategoryProductLink[];
}

const SIMILAR_PRODUCTS_SOURCE: Selection<SimilarProductsSource> = {
  products: {
    $: AT_LOCATION,
    id: true,
    name: true,
    internalName: true,
    slug: true,
    plu: true,
    type: true,
    sellable: true,
    askName: true,
    color: true,
  },
  productPrices: { $: AT_LOCATION, productId: true, priceListId: true, priceCents: true, vatRate: true },
  ...CATEGORY_PRODUCT_LINKS,
};

export const PosSimilarProductsSourceDocument = operation<SimilarProductsSource, AtLocation>(
  'query PosSimilarProductsSource($locationId: ID!)',
  SIMILAR_PRODUCTS_SOURCE,
);

/** On one side of VAT. */
export type PriceAmount = { netPriceCents: number } | { grossPriceCents: number };
export type PriceWrite = PriceAmount & { priceListId: string };

interface QuickEditProductInput extends AtLocation {
  id: string;
  name: string;
  /** Null clears it. */
  internalName?: string | null;
  color?: string;
  price?: PriceWrite;
}

export const PosQuickEditProductDocument = operation<
  { quickEditProduct: Pick<OnlineProduct, 'id' | 'name' | 'internalName' | 'color'> },
  { input: QuickEditProductInput }
>('mutation PosQuickEditProduct($input: QuickEditProductInput!)', {
  quickEditProduct: { $: 'input: $input', id: true, name: true, internalName: true, color: true },
});

export type QuickCreateProductInput = AtLocation &
  PriceWrite & { categoryId: string; name: string; internalName?: string; color?: string };

export const PosQuickCreateProductDocument = operation<
  { quickCreateProduct: { id: string; name: string } },
  { input: QuickCreateProductInput }
>('mutation PosQuickCreateProduct($input: QuickCreateProductInput!)', {
  quickCreateProduct: { $: 'input: $input', id: true, name: true },
});

interface QuickEditCategoryInput extends AtLocation {
  id: string;
  name: string;
  color?: string;
}

export const PosQuickEditCategoryDocument = operation<
  { quickEditCategory: { id: string; name: string; color: string | null } },
  { input: QuickEditCategoryInput }
>('mutation PosQuickEditCategory($input: QuickEditCategoryInput!)', {
  quickEditCategory: { $: 'input: $input', id: true, name: true, color: true },
});

interface CreateCategoryInput extends AtLocation {
  name: string;
  channels: SalesChannel[];
  color?: string;
}

export const PosCreateCategoryDocument = operation<{ createCategory: { id: string } }, { input: CreateCategoryInput }>(
  'mutation PosCreateCategory($input: CreateCategoryInput!)',
  { createCategory: { $: 'input: $input', id: true } },
);

export const PosActivateCategoryDocument = operation<
  { updateCategory: { id: string } },
  { input: AtLocation & { id: string; status: EntityStatus } }
>('mutation PosActivateCategory($input: UpdateCategoryInput!)', { updateCategory: { $: 'input: $input', id: true } });

export const PosSetMenuCategoryDocument = operation<
  { setMenuCategory: Omit<MenuCategoryLink, 'sortOrder'> },
  { input: AtLocation & MenuCategoryLink }
>('mutation PosSetMenuCategory($input: SetMenuCategoryInput!)', {
  setMenuCategory: { $: 'input: $input', menuId: true, categoryId: true },
});

interface OfProduct extends AtLocation {
  productId: string;
}

export const PosSetProductPriceDocument = operation<
  { setProductPrice: { productId: string } },
  { input: OfProduct & PriceWrite & { vatRate: number } }
>('mutation PosSetProductPrice($input: SetProductPriceInput!)', {
  setProductPrice: { $: 'input: $input', productId: true },
});

export const PosSetProductDepartmentDocument = operation<
  { setProductDepartment: { productId: string } },
  { input: OfProduct & { departmentId: string; role: DepartmentRole } }
>('mutation PosSetProductDepartment($input: SetProductDepartmentInput!)', {
  setProductDepartment: { $: 'input: $input', productId: true },
});

export const PosUnsetProductDepartmentDocument = operation<
  { unsetProductDepartment: boolean },
  { input: OfProduct & { departmentId: string } }
>('mutation PosUnsetProductDepartment($input: UnsetProductDepartmentInput!)', {
  unsetProductDepartment: { $: 'input: $input' },
});

export const PosReorderCategoryProductsDocument = operation<
  { reorderCategoryProducts: { productId: string }[] },
  { input: AtLocation & { categoryId: string; productIds: string[] } }
>('mutation PosReorderCategoryProducts($input: ReorderCategoryProductsInput!)', {
  reorderCategoryProducts: { $: 'input: $input', productId: true },
});

export const PosReorderMenuCategoriesDocument = operation<
  { reorderMenuCategories: { categoryId: string }[] },
  { input: AtLocation & { menuId: string; categoryIds: string[] } }
>('mutation PosReorderMenuCategories($input: ReorderMenuCategoriesInput!)', {
  reorderMenuCategories: { $: 'input: $input', categoryId: true },
});

export const PosRemoveProductFromCategoryDocument = operation<
  { removeProductFromCategory: { productId: string } },
  { input: OfProduct & { categoryId: string } }
>('mutation PosRemoveProductFromCategory($input: RemoveProductFromCategoryInput!)', {
  removeProductFromCategory: { $: 'input: $input', productId: true },
});

export const PosRemoveMenuCategoryDocument = operation<
  { removeMenuCategory: { categoryId: string } },
  { input: AtLocation & { menuId: string; categoryId: string } }
>('mutation PosRemoveMenuCategory($input: RemoveMenuCategoryInput!)', {
  removeMenuCategory: { $: 'input: $input', categoryId: true },
});

export const PosAddProductToCategoryDocument = operation<
  { addProductToCategory: CategoryProductLink },
  { input: AtLocation & CategoryProductLink }
>('mutation PosAddProductToCategory($input: AddProductToCategoryInput!)', {
  addProductToCategory: { $: 'input: $input', categoryId: true, productId: true, position: true },
});
