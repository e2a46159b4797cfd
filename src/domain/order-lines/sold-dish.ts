import { isLive, type OrderItemStatus, type OrderItemType } from './order-item';

interface BillLine {
  id: string;
  /** The dish that this line is an option of. */
  parentId: string | null;
  type: OrderItemType;
  status: OrderItemStatus;
  name: string;
  /** VAT included. */
  unitPriceCents: number;
  /** An option counts its units over all pieces of the dish. */
  quantity: number;
  vatRateBasisPoints: number;
}

/** A dish with its options. To whoever orders, reads a bill or pays it is one thing, with one name, price and VAT rate. */
export interface SoldDish<Line extends BillLine = BillLine> {
  /** Those of the dish's own line. */
  id: string;
  type: OrderItemType;
  quantity: number;
  /** "Birra alla spina Media", when the size brings the price. */
  name: string;
  /** Of a piece with all its options. */
  unitPriceCents: number;
  vatRateBasisPoints: number;
  dish: Line;
  options: readonly Line[];
  /** The line that stands for the dish where lines without a price are left out: its own, or the option it is sold by. */
  soldBy: Line;
}

/** What is on the bill, in its order: also covers, discounts and course markers, which have no options. */
export function soldDishes<Line extends BillLine>(lines: readonly Line[]): SoldDish<Line>[] {
  const optionsOf = new Map<string, Line[]>();
  const dishes: Line[] = [];
  for (const line of lines) {
    if (!isLive(line)) continue;
    if (line.parentId === null) dishes.push(line);
    else if (optionsOf.has(line.parentId)) optionsOf.get(line.parentId)!.push(line);
    else optionsOf.set(line.parentId, [line]);
  }
  return dishes.map((dish) => soldDish(dish, optionsOf.get(dish.id) ?? []));
}

function soldDish<Line extends BillLine>(dish: Line, options: readonly Line[]): SoldDish<Line> {
  const { id, type, quantity, unitPriceCents } = dish;
  // A size costs more than the slice of lemon that comes with it.
  const soldBy = options.reduce(
    (dearest, option) => (unitPriceCents === 0 && option.unitPriceCents > dearest.unitPriceCents ? option : dearest),
    dish,
  );
  const sold = { id, type, quantity, dish, options, soldBy };
  return {
    ...sold,
    name: nameOnPaper(sold, dish.name),
    unitPriceCents: options.reduce(
      (sum, option) => sum + option.unitPriceCents * unitsInPiece(sold, option),
      unitPriceCents,
    ),
    vatRateBasisPoints: soldBy.vatRateBasisPoints,
  };
}

/** For a dish that is called by another name there, as by the short one that the house uses. */
export const nameOnPaper = ({ dish, soldBy }: Pick<SoldDish, 'dish' | 'soldBy'>, dishName: string): string =>
  soldBy === dish ? dishName : `${dishName} ${soldBy.name}`;

/** Whatever is on the dish comes after the line that stands for it. */
export const linesOf = <Line extends BillLine>({ dish, options, soldBy }: SoldDish<Line>): Line[] => [
  soldBy,
  ...[dish, ...options].filter((line) => line !== soldBy),
];

/** Of all its pieces. */
export const grossCentsOf = (sold: SoldDish): number =>
  linesOf(sold).reduce((sum, { unitPriceCents, quantity }) => sum + unitPriceCents * quantity, 0);

/** How often a line is in one piece of its dish. */
export const unitsInPiece = ({ quantity }: Pick<SoldDish, 'quantity'>, line: BillLine): number =>
  quantity > 0 ? line.quantity / quantity : 0;

/**
 * The pieces that nobody has to pay any more. Their payment may name the dish, an option or both: what costs nothing by
 * itself is in no payment.
 */
export const paidPiecesOf = (sold: SoldDish, paidUnits: ReadonlyMap<string, number>): number =>
  linesOf(sold).reduce((most, line) => {
    const units = paidUnits.get(line.id) ?? 0;
    return units > 0 ? Math.max(most, Math.ceil(units / (unitsInPiece(sold, line) || 1))) : most;
  }, 0);
