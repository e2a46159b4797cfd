const MAX_BASIS_POINTS = 10_000;

/** The cloud's order lines hold whole percents only. */
export const isOrderItemRepresentable = (basisPoints: number) =>
  basisPoints >= 0 && basisPoints <= MAX_BASIS_POINTS && basisPoints % 100 === 0;

export function basisPointsToOrderItemVatRate(basisPoints: number): number {
  if (!isOrderItemRepresentable(basisPoints)) {
    throw new RangeError(`Not representable as order_item.vat_rate: ${basisPoints} bp`);
  }
  return basisPoints / 100;
}

export const orderItemVatRateToBasisPoints = (percent: number) => percent * 100;

export const orderVatRateLabel = (basisPoints: number) => `${basisPoints / 100}%`;
