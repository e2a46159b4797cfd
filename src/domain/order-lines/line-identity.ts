import type { OrderItemStatus, OrderItemType } from './order-item';

type Cents = number | bigint | null;

export interface KeyModifier {
  productId?: string | null;
  name: string;
  unitPriceCents: Cents;
  quantity: number;
  status?: OrderItemStatus;
}

export interface KeyLine extends KeyModifier {
  type: OrderItemType;
  /** Basis points. */
  vatRate?: number;
  note?: string | null;
  primaryDepartmentIds?: readonly string[];
  secondaryDepartmentIds?: readonly string[];
}

export interface KeyOptions {
  withCourse: boolean;
  courseMarkerId?: string | null;
}

/**
 * Lines with the same key print and show as one, whatever their quantities: a modifier counts by its units for each
 * dish.
 */
export function lineIdentityKey(line: KeyLine, modifiers: readonly KeyModifier[], options: KeyOptions): string {
  return JSON.stringify([
    line.type,
    productReference(line),
    priceText(line.unitPriceCents),
    line.vatRate ?? null,
    line.note?.trim() || null,
    line.status ?? null,
    sorted(line.primaryDepartmentIds),
    sorted(line.secondaryDepartmentIds),
    options.withCourse ? ['course', options.courseMarkerId ?? null] : null,
    modifiers
      .filter((modifier) => modifier.status !== 'deleted')
      .map((modifier) =>
        JSON.stringify([
          productReference(modifier),
          priceText(modifier.unitPriceCents),
          quantityRatio(modifier.quantity, line.quantity),
        ]),
      )
      .sort(),
  ]);
}

export const isSameModifier = (a: KeyModifier, b: KeyModifier) =>
  productReference(a) === productReference(b) && priceText(a.unitPriceCents) === priceText(b.unitPriceCents);

const productReference = ({ productId, name }: KeyModifier) => (productId == null ? `n:${name}` : `p:${productId}`);

const priceText = (cents: Cents) => (cents === null ? null : String(cents));

const sorted = (ids: readonly string[] | undefined) => (ids ? [...ids].sort() : null);

function quantityRatio(units: number, dishes: number): number | string {
  if (dishes <= 0) return `abs:${units}`;
  if (units % dishes === 0) return units / dishes;
  const divisor = greatestCommonDivisor(Math.abs(units), dishes);
  return `${units / divisor}/${dishes / divisor}`;
}

const greatestCommonDivisor = (a: number, b: number): number => (b === 0 ? a : greatestCommonDivisor(b, a % b));
