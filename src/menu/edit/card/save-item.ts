import {
  PosActivateCategoryDocument,
  PosCreateCategoryDocument,
  PosMenuCategoryLinksDocument,
  PosQuickCreateProductDocument,
  PosQuickEditCategoryDocument,
  PosQuickEditProductDocument,
  PosSetMenuCategoryDocument,
  PosSetProductDepartmentDocument,
  PosSetProductPriceDocument,
  PosUnsetProductDepartmentDocument,
  type PriceAmount,
  type PriceWrite,
} from '../../../api/operations/menu/menu-edit';
import type { SalesChannel } from '../../../api/schema-enums';
import { otherSideCents, type PriceEdit, type StoredPrice } from '../../../domain/money/catalogue-price';
import { editGraphql } from '../access/edit-signer';
import type { EditCapabilities } from '../access/edit-capabilities';
import type {
  CategoryCreateTarget,
  CategoryEditTarget,
  MenuItemTarget,
  ProductCreateTarget,
  ProductEditTarget,
} from '../access/edit-target';
import { nextMenuCategorySortOrder } from '../rules/link-order';
import { PRICES_UNREAD } from '../rules/off-reasons';
import { priceAmount, priceWriteFor } from '../rules/prices';
import type { Creation } from './creation';
import {
  hasEditablePrice,
  hasNewShortName,
  hasNewVat,
  newRoles,
  savedShortName,
  typedPrice,
  type ItemFields,
} from './item-fields';

export interface ItemSave<Target extends MenuItemTarget = MenuItemTarget> {
  target: Target;
  loaded: ItemFields;
  /** What earlier attempts have sent: the cloud may hold any of it. */
  sent: readonly ItemFields[];
  fields: ItemFields;
  locationId: string;
  channel: SalesChannel;
  capabilities: EditCapabilities;
  priceListId: string | null;
  /** Null when it couldn't be read. */
  storedPrice: StoredPrice | null;
  /** What an earlier attempt has made already. */
  creation: Creation;
}

const wordsOf = ({ name, color }: ItemFields) => ({ name: name.trim(), ...(color !== null && { color }) });

/** A colour that nobody has touched stays as a colleague may have made it by now. The cloud always wants the name. */
function newWords(save: ItemSave) {
  const { fields } = save;
  const isTouched = heldBefore(save).some(({ color }) => color !== fields.color);
  return wordsOf(isTouched ? fields : { ...fields, color: null });
}

/** Each call starts after the one before it was answered; the first that fails ends it. */
export async function saveItem(save: ItemSave): Promise<void> {
  const { target } = save;
  switch (target.kind) {
    case 'product-edit':
      await editProduct({ ...save, target });
      return saveDetails(save, target.product.id);
    case 'product-create':
      return saveDetails(save, await createProduct({ ...save, target }));
    case 'category-edit':
      return editCategory({ ...save, target });
    case 'category-create':
      return createCategory({ ...save, target });
  }
}

const heldBefore = ({ loaded, sent }: ItemSave) => [loaded, ...sent];

/** Set together with the price: one of them alone would be sold wrongly for a moment. */
function vatWriteOf(save: ItemSave): (PriceWrite & { vatRate: number }) | null {
  const { target, fields, capabilities, priceListId } = save;
  const price = typedPrice(fields);
  const { vatPercent } = fields;
  if (!capabilities.editVat || !hasEditablePrice(target) || !hasNewVat(heldBefore(save), fields)) return null;
  if (!price || priceListId === null || vatPercent === null) return null;
  return { priceListId, ...priceAmount(price), vatRate: vatPercent };
}

async function editProduct(save: ItemSave<ProductEditTarget>): Promise<void> {
  const { target, sent, fields, locationId, priceListId, storedPrice } = save;
  const typed = hasEditablePrice(target) ? typedPrice(fields) : null;
  const knowsPrice = typed !== null && priceListId !== null && storedPrice !== null && vatWriteOf(save) === null;
  const wasOther = sent.some(({ priceText, side }) => priceText !== fields.priceText || side !== fields.side);
  const price = knowsPrice ? priceWriteFor(wasOther ? null : storedPrice, typed, priceListId) : null;
  const input = {
    id: target.product.id,
    locationId,
    ...newWords(save),
    ...(hasNewShortName(heldBefore(save), fields) && { internalName: savedShortName(fields) }),
    ...(price && { price }),
  };
  await editGraphql(PosQuickEditProductDocument, { input });
}

/** What the guest pays, whatever VAT the cloud gives a product that has just been made. */
function amountToBegin(save: ItemSave, typed: PriceEdit): PriceAmount {
  const vat = vatWriteOf(save)?.vatRate;
  const isKnown = typed.side === 'gross' || vat === undefined;
  return isKnown ? priceAmount(typed) : { grossPriceCents: otherSideCents(typed.cents, typed.side, vat) };
}

async function createProduct(save: ItemSave<ProductCreateTarget>): Promise<string> {
  const { target, fields, locationId, priceListId, creation } = save;
  const typed = typedPrice(fields);
  if (!typed || priceListId === null) throw new Error(PRICES_UNREAD);
  const words = wordsOf(fields);
  const internalName = savedShortName(fields);
  const price = { priceListId, ...amountToBegin(save, typed) };
  const { categoryId } = target;
  const input = { categoryId, locationId, ...words, ...(internalName !== null && { internalName }), ...price };
  return creation.make(
    input,
    async (commandId) => (await editGraphql(PosQuickCreateProductDocument, { input }, commandId)).quickCreateProduct.id,
    (id) => editGraphql(PosQuickEditProductDocument, { input: { id, locationId, ...words, internalName, price } }),
  );
}

async function saveDetails(save: ItemSave, productId: string): Promise<void> {
  const { fields, locationId, capabilities } = save;
  const ofProduct = { locationId, productId };
  const price = vatWriteOf(save);
  if (price) await editGraphql(PosSetProductPriceDocument, { input: { ...ofProduct, ...price } });

  if (!capabilities.editDepartment) return;
  const { set, unset } = newRoles(heldBefore(save), fields);
  for (const departmentId of unset) {
    await editGraphql(PosUnsetProductDepartmentDocument, { input: { ...ofProduct, departmentId } });
  }
  for (const department of set) {
    await editGraphql(PosSetProductDepartmentDocument, { input: { ...ofProduct, ...department } });
  }
}

async function editCategory(save: ItemSave<CategoryEditTarget>): Promise<void> {
  const { target, locationId } = save;
  const input = { id: target.category.id, locationId, ...newWords(save) };
  await editGraphql(PosQuickEditCategoryDocument, { input });
}

/** Nobody sees it before it stands on the menu, at the end. */
async function createCategory(save: ItemSave<CategoryCreateTarget>): Promise<void> {
  const { target, fields, locationId, channel, creation } = save;
  const { menuId } = target;
  const { menuCategories } = await editGraphql(PosMenuCategoryLinksDocument, { locationId });
  const input = { locationId, ...wordsOf(fields), channels: [channel] };
  const id = await creation.make(
    input,
    async (commandId) => (await editGraphql(PosCreateCategoryDocument, { input }, commandId)).createCategory.id,
    (made) => editGraphql(PosQuickEditCategoryDocument, { input: { id: made, locationId, ...wordsOf(fields) } }),
  );
  await editGraphql(PosActivateCategoryDocument, { input: { id, locationId, status: 'active' } });
  const sortOrder = nextMenuCategorySortOrder(menuCategories, menuId);
  await editGraphql(PosSetMenuCategoryDocument, { input: { categoryId: id, locationId, menuId, sortOrder } });
}
