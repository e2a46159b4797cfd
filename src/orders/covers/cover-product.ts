import type { CatalogCover } from '../../store/catalogue/records';
import type { CoverProduct } from '../../sync/gestures/order/cover-line';

export const coverProductOf = ({ id, name, priceCents, vatRatePercent }: CatalogCover): CoverProduct => ({
  productId: id,
  name,
  unitPriceCents: priceCents,
  vatRatePercent,
});
