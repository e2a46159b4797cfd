import type { SalesChannel } from '../../api/schema-enums';
import type { CatalogProduct } from '../../store/catalogue/records';
import { ruleText } from '../../sync/refusals/rule-text';
import { formatEuro } from '../../ui/kit/text/euro';
import { productPick, type ProductPick } from '../product-pick';

/** What a tile or a row shows of a product. */
export interface ProductCell {
  key: string;
  name: string;
  caption: string | null;
  color: string | null;
  /** Why it can't be sold. */
  reason?: string;
  onPress(): void;
  onLongPress?: () => void;
}

export const tileLabel = ({ name, internalName }: Pick<CatalogProduct, 'name' | 'internalName'>): string =>
  internalName?.trim() ? internalName : name;

/** Where a dish may be missing though the room has it. */
const NOT_SOLD: Partial<Record<SalesChannel, string>> = {
  takeaway: 'Questo prodotto non ha un prezzo per l’asporto.',
  delivery: 'Questo prodotto non ha un prezzo per il domicilio.',
};

export function productCell(
  product: CatalogProduct,
  channel: SalesChannel,
  onPick: (productId: string) => void,
  onHold?: () => void,
): ProductCell {
  const pick = productPick(product);
  return {
    key: product.id,
    name: tileLabel(product),
    caption: captionOf(pick),
    color: product.color,
    ...(pick.kind === 'off' && { reason: NOT_SOLD[channel] ?? ruleText(pick.reason) }),
    onPress: () => onPick(product.id),
    onLongPress: onHold,
  };
}

function captionOf(pick: ProductPick): string | null {
  if (pick.kind === 'off') return null;
  return pick.kind === 'askPrice' ? 'prezzo in cassa' : formatEuro(pick.unitPriceCents);
}
