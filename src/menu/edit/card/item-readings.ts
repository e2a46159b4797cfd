import { PosProductPriceDocument, PosVatRateDefaultsDocument } from '../../../api/operations/menu/menu-edit';
import type { StoredPrice } from '../../../domain/money/catalogue-price';
import { log } from '../../../platform/log';
import type { CatalogVatRate } from '../../../store/catalogue/records';
import { readBusinessId } from '../../../store/settings/session-identity';
import { useTill } from '../../../ui/navigation/till';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { editGraphql } from '../access/edit-signer';
import type { MenuItemTarget } from '../access/edit-target';
import { defaultVatChoice, storedPriceFill, type DefaultVat } from '../rules/prices';
import type { CardFacts } from './card-facts';
import { hasEditablePrice, type ItemFields, type PriceReading } from './item-fields';

const asked = async <Answer>(read: () => Promise<Answer>, tell: (error: unknown) => void): Promise<Answer> => {
  try {
    return await read();
  } catch (error) {
    tell(error);
    throw error;
  }
};

/** The price of an existing product as the cloud holds it, on its side of VAT. */
export function useStoredPrice(
  target: MenuItemTarget,
  { online, priceListId }: CardFacts,
): { reading: PriceReading; readAgain: () => void } {
  const { locationId } = useTill();
  const product = target.kind === 'product-edit' && hasEditablePrice(target) ? target.product : null;
  // A price that changes on the till while the card is open has changed in the cloud.
  const key =
    online && product && priceListId ? [locationId, product.id, priceListId, product.priceCents].join(' ') : null;
  const { state, refetch } = useRemoteQuery(key, async (): Promise<StoredPrice> => {
    const { productPrices } = await asked(
      () => editGraphql(PosProductPriceDocument, { locationId, productId: product!.id }),
      (error) => log.warn('modifica menu: riga di prezzo non letta', error),
    );
    const row = productPrices.find((price) => price.priceListId === priceListId);
    if (!row) throw new Error('Nessun prezzo nel listino');
    return { grossCents: row.priceCents, netCents: row.netPriceCents };
  });
  const reading = state.status === 'ready' ? state.data : state.status === 'error' ? 'failed' : 'unread';
  return { reading, readAgain: () => void refetch() };
}

/** What a new product is sold at unless somebody says otherwise. */
export function useDefaultVat(
  target: MenuItemTarget,
  { online }: CardFacts,
  rates: readonly CatalogVatRate[],
): DefaultVat | null {
  const { db } = useTill();
  const isWanted = online && target.kind === 'product-create' && rates.length > 0;
  const { state } = useRemoteQuery(isWanted ? 'vat' : null, async () => {
    const businessId = readBusinessId(db);
    if (!businessId) return defaultVatChoice(null, rates);
    const { vatRates } = await asked(
      () => editGraphql(PosVatRateDefaultsDocument, { businessId }),
      (error) => log.info('modifica menu: IVA predefinita non letta', error),
    );
    return defaultVatChoice(vatRates, rates);
  });
  if (state.status === 'error') return defaultVatChoice(null, rates);
  return state.status === 'ready' ? state.data : null;
}

/** What was read fills the card as long as the operator hasn't said anything else. */
export function filledFields(typed: ItemFields, reading: PriceReading, vat: DefaultVat | null): ItemFields {
  const fill = typed.priceTouched || typeof reading === 'string' ? null : storedPriceFill(reading);
  const percent = vat?.basisPoints == null ? null : vat.basisPoints / 100;
  return {
    ...typed,
    ...(fill && { priceText: fill.text, side: fill.side }),
    vatPercent: typed.vatPercent ?? percent,
  };
}
