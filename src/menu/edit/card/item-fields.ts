import { initialAutoInternalName, internalNameToSave } from '../../../domain/catalogue/internal-name';
import type { PriceEdit, PriceSide, StoredPrice } from '../../../domain/money/catalogue-price';
import type { CatalogProduct } from '../../../store/catalogue/records';
import type { EditCapabilities } from '../access/edit-capabilities';
import type { MenuItemTarget } from '../access/edit-target';
import { departmentChanges, type DepartmentRoles } from '../routing/department-roles';
import { checkColor, checkName, checkPrice } from '../rules/checks';
import { PRICES_UNREAD } from '../rules/off-reasons';
import { canEditPrice, priceCentsText, VAT_MISSING_TEXT } from '../rules/prices';

/** What the card of a product or category holds, as it is typed. */
export interface ItemFields {
  name: string;
  /** The tile shows the full name. */
  autoShortName: boolean;
  shortName: string;
  color: string | null;
  priceText: string;
  side: PriceSide;
  /** The operator typed a price or chose its side: nothing read later may replace it. */
  priceTouched: boolean;
  vatPercent: number | null;
  roles: DepartmentRoles;
}

export const editedProduct = (target: MenuItemTarget): CatalogProduct | null =>
  target.kind === 'product-edit' ? target.product : null;

export const isProductTarget = ({ kind }: MenuItemTarget): boolean =>
  kind === 'product-edit' || kind === 'product-create';

export const hasEditablePrice = (target: MenuItemTarget): boolean =>
  target.kind === 'product-create' || (target.kind === 'product-edit' && canEditPrice(target.product.priceCents));

const storedWords = (target: MenuItemTarget): { name: string; color: string | null } | null =>
  target.kind === 'category-edit' ? target.category : editedProduct(target);

export const storedName = (target: MenuItemTarget): string => storedWords(target)?.name ?? '';

export function loadedFields(target: MenuItemTarget, roles: DepartmentRoles): ItemFields {
  const product = editedProduct(target);
  const shortName = product?.internalName ?? '';
  return {
    name: storedName(target),
    autoShortName: initialAutoInternalName(shortName),
    shortName,
    color: storedWords(target)?.color ?? null,
    priceText: product?.priceCents == null ? '' : priceCentsText(product.priceCents),
    side: 'gross',
    priceTouched: false,
    vatPercent: product?.vatRatePercent ?? null,
    roles,
  };
}

export const savedShortName = ({ autoShortName, shortName }: ItemFields): string | null =>
  internalNameToSave(autoShortName, shortName);

/** `before` is all that the cloud may hold: what was loaded, and whatever a save without a good end has sent. */
export const hasNewVat = (before: readonly ItemFields[], { vatPercent }: ItemFields): boolean =>
  vatPercent !== null && before.some((held) => held.vatPercent !== vatPercent);

export const hasNewShortName = (before: readonly ItemFields[], fields: ItemFields): boolean =>
  before.some((held) => savedShortName(held) !== savedShortName(fields));

export const newRoles = (before: readonly ItemFields[], { roles }: ItemFields) =>
  departmentChanges(
    before.map((held) => held.roles),
    roles,
  );

/** The typed price, when it is one. */
export function typedPrice({ priceText, side }: ItemFields): PriceEdit | null {
  const price = checkPrice(priceText);
  return price.ok ? { side, cents: price.value } : null;
}

export function isItemDirty(target: MenuItemTarget, before: readonly ItemFields[], fields: ItemFields): boolean {
  const { set, unset } = newRoles(before, fields);
  return (
    before.some(({ name, color }) => fields.name !== name || fields.color !== color) ||
    hasNewShortName(before, fields) ||
    fields.priceTouched ||
    (target.kind === 'product-edit' && (hasNewVat(before, fields) || set.length + unset.length > 0))
  );
}

/** What the till knows of the stored price of the product. */
export type PriceReading = 'unread' | 'failed' | StoredPrice;

export interface SaveFacts {
  online: boolean;
  capabilities: EditCapabilities;
  hasVatRates: boolean;
  priceListId: string | null;
  reading: PriceReading;
  before: readonly ItemFields[];
  /** Nothing says who cooks a new dish: neither the operator nor the others of its category. */
  isTicketOpen: boolean;
}

/** Why the card can't be saved. */
export function itemSaveReason(target: MenuItemTarget, fields: ItemFields, facts: SaveFacts): string | undefined {
  if (!facts.online) return 'Serve la rete: la modifica del menù non si fa offline';
  const priced = hasEditablePrice(target);
  // What was given away before can still be renamed.
  const setsPrice =
    priced && (target.kind === 'product-create' || fields.priceTouched || hasNewVat(facts.before, fields));
  const checks = [
    checkName(fields.name),
    checkColor(fields.color),
    ...(setsPrice ? [checkPrice(fields.priceText)] : []),
  ];
  const refused = checks.find((check) => !check.ok);
  if (refused) return refused.reason;
  if (!priced) return undefined;
  if (facts.priceListId === null) return PRICES_UNREAD;
  if (target.kind === 'product-edit') {
    if (facts.reading === 'unread') return 'Prezzo non ancora letto';
    if (facts.reading === 'failed' && (fields.priceTouched || hasNewVat(facts.before, fields))) {
      return 'Prezzo non letto: riprova la lettura per cambiare prezzo o IVA';
    }
  }
  const wantsVat = facts.capabilities.editVat && facts.hasVatRates && fields.vatPercent === null;
  if (wantsVat) return VAT_MISSING_TEXT;
  return facts.isTicketOpen ? 'Scegli dove esce la comanda' : undefined;
}
