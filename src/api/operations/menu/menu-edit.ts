import { type AnswerOf, flag, listOf, number, numberOrNull, text, textOrNull, value } from '../../fields-of';
import { operation } from '../../operation';
import type { DepartmentRole, EntityStatus, ProductType, SalesChannel } from '../../schema-enums';

// What changes the menu while it is being sold. Amounts are cents; `vatRate` is a percent, 5.5 too.

interface AtLocation {
  locationId: string;
}

const AT_LOCATION = 'locationId: $locationId';

const CHANNEL_PRICE_LIST = { channel: value<SalesChannel>(), priceListId: text };
export interface ChannelPriceList extends AnswerOf<typeof CHANNEL_PRICE_LIST> {}

export const PosLocationSalesChannelsDocument = operation<AtLocation>(
  'query PosLocationSalesChannels($locationId: ID!)',
)({ locationSalesChannels: listOf({ $: AT_LOCATION, ...CHANNEL_PRICE_LIST }) });

const PRODUCT_PRICE_ROW = {
  priceListId: text,
  /** With VAT; null when the till asks for it. */
  priceCents: numberOrNull,
  /** Given when the price was entered without VAT. */
  netPriceCents: numberOrNull,
  vatRate: number,
};

export const PosProductPriceDocument = operation<AtLocation & { productId: string }>(
  'query PosProductPrice($locationId: ID!, $productId: ID!)',
)({
  productPrices: listOf({ $: 'locationId: $locationId, productId: $productId', ...PRODUCT_PRICE_ROW }),
});

const CATEGORY_PRODUCT_LINK = { categoryId: text, productId: text, position: number };
export interface CategoryProductLink extends AnswerOf<typeof CATEGORY_PRODUCT_LINK> {}

const CATEGORY_PRODUCT_LINKS = { categoryProducts: listOf({ $: AT_LOCATION, ...CATEGORY_PRODUCT_LINK }) };

export const PosCategoryProductLinksDocument = operation<AtLocation>('query PosCategoryProductLinks($locationId: ID!)')(
  CATEGORY_PRODUCT_LINKS,
);

const MENU_CATEGORY_LINK = { menuId: text, categoryId: text, sortOrder: number };
export interface MenuCategoryLink extends AnswerOf<typeof MENU_CATEGORY_LINK> {}

export const PosMenuCategoryLinksDocument = operation<AtLocation>('query PosMenuCategoryLinks($locationId: ID!)')({
  menuCategories: listOf({ $: AT_LOCATION, ...MENU_CATEGORY_LINK }),
});

const BUSINESS_VAT_RATE = { basisPoints: number, isDefault: flag };
export interface BusinessVatRate extends AnswerOf<typeof BUSINESS_VAT_RATE> {}

export const PosVatRateDefaultsDocument = operation<{ businessId: string }>(
  'query PosVatRateDefaults($businessId: ID!)',
)({ vatRates: listOf({ $: 'businessId: $businessId', ...BUSINESS_VAT_RATE }) });

const ONLINE_PRODUCT = {
  id: text,
  name: text,
  internalName: textOrNull,
  slug: text,
  plu: textOrNull,
  type: value<ProductType>(),
  sellable: flag,
  askName: flag,
  color: textOrNull,
};
export interface OnlineProduct extends AnswerOf<typeof ONLINE_PRODUCT> {}

const ONLINE_PRICE = {
  productId: text,
  priceListId: text,
  priceCents: numberOrNull,
  vatRate: number,
};
export interface OnlinePrice extends AnswerOf<typeof ONLINE_PRICE> {}

/** What a new product may be the double of. */
const SIMILAR_PRODUCTS_SOURCE = {
  products: listOf({ $: AT_LOCATION, ...ONLINE_PRODUCT }),
  productPrices: listOf({ $: AT_LOCATION, ...ONLINE_PRICE }),
  ...CATEGORY_PRODUCT_LINKS,
};
export interface SimilarProductsSource extends AnswerOf<typeof SIMILAR_PRODUCTS_SOURCE> {}

export const PosSimilarProductsSourceDocument = operation<AtLocation>(
  'query PosSimilarProductsSource($locationId: ID!)',
)(SIMILAR_PRODUCTS_SOURCE);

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

export const PosQuickEditProductDocument = operation<{ input: QuickEditProductInput }>(
  'mutation PosQuickEditProduct($input: QuickEditProductInput!)',
)({ quickEditProduct: { $: 'input: $input', id: text, name: text, internalName: textOrNull, color: textOrNull } });

export type QuickCreateProductInput = AtLocation &
  PriceWrite & { categoryId: string; name: string; internalName?: string; color?: string };

export const PosQuickCreateProductDocument = operation<{ input: QuickCreateProductInput }>(
  'mutation PosQuickCreateProduct($input: QuickCreateProductInput!)',
)({ quickCreateProduct: { $: 'input: $input', id: text, name: text } });

interface QuickEditCategoryInput extends AtLocation {
  id: string;
  name: string;
  color?: string;
}

export const PosQuickEditCategoryDocument = operation<{ input: QuickEditCategoryInput }>(
  'mutation PosQuickEditCategory($input: QuickEditCategoryInput!)',
)({ quickEditCategory: { $: 'input: $input', id: text, name: text, color: textOrNull } });

interface CreateCategoryInput extends AtLocation {
  name: string;
  channels: SalesChannel[];
  color?: string;
}

export const PosCreateCategoryDocument = operation<{ input: CreateCategoryInput }>(
  'mutation PosCreateCategory($input: CreateCategoryInput!)',
)({ createCategory: { $: 'input: $input', id: text } });

export const PosActivateCategoryDocument = operation<{ input: AtLocation & { id: string; status: EntityStatus } }>(
  'mutation PosActivateCategory($input: UpdateCategoryInput!)',
)({ updateCategory: { $: 'input: $input', id: text } });

export const PosSetMenuCategoryDocument = operation<{ input: AtLocation & MenuCategoryLink }>(
  'mutation PosSetMenuCategory($input: SetMenuCategoryInput!)',
)({ setMenuCategory: { $: 'input: $input', menuId: text, categoryId: text } });

interface OfProduct extends AtLocation {
  productId: string;
}

export const PosSetProductPriceDocument = operation<{ input: OfProduct & PriceWrite & { vatRate: number } }>(
  'mutation PosSetProductPrice($input: SetProductPriceInput!)',
)({ setProductPrice: { $: 'input: $input', productId: text } });

export const PosSetProductDepartmentDocument = operation<{
  input: OfProduct & { departmentId: string; role: DepartmentRole };
}>('mutation PosSetProductDepartment($input: SetProductDepartmentInput!)')({
  setProductDepartment: { $: 'input: $input', productId: text },
});

export const PosUnsetProductDepartmentDocument = operation<{ input: OfProduct & { departmentId: string } }>(
  'mutation PosUnsetProductDepartment($input: UnsetProductDepartmentInput!)',
)({ unsetProductDepartment: value<boolean>({ $: 'input: $input' }) });

export const PosReorderCategoryProductsDocument = operation<{
  input: AtLocation & { categoryId: string; productIds: string[] };
}>('mutation PosReorderCategoryProducts($input: ReorderCategoryProductsInput!)')({
  reorderCategoryProducts: listOf({ $: 'input: $input', productId: text }),
});

export const PosReorderMenuCategoriesDocument = operation<{
  input: AtLocation & { menuId: string; categoryIds: string[] };
}>('mutation PosReorderMenuCategories($input: ReorderMenuCategoriesInput!)')({
  reorderMenuCategories: listOf({ $: 'input: $input', categoryId: text }),
});

export const PosRemoveProductFromCategoryDocument = operation<{ input: OfProduct & { categoryId: string } }>(
  'mutation PosRemoveProductFromCategory($input: RemoveProductFromCategoryInput!)',
)({ removeProductFromCategory: { $: 'input: $input', productId: text } });

export const PosRemoveMenuCategoryDocument = operation<{ input: AtLocation & { menuId: string; categoryId: string } }>(
  'mutation PosRemoveMenuCategory($input: RemoveMenuCategoryInput!)',
)({ removeMenuCategory: { $: 'input: $input', categoryId: text } });

export const PosAddProductToCategoryDocument = operation<{ input: AtLocation & CategoryProductLink }>(
  'mutation PosAddProductToCategory($input: AddProductToCategoryInput!)',
)({ addProductToCategory: { $: 'input: $input', ...CATEGORY_PRODUCT_LINK } });
