import { parseAmountToCents } from '../../domain/money/typed-number';
import { KEYPAD_MAX_DIGITS } from '../../domain/register/keypad';
import type { ProductPick } from '../../menu/product-pick';
import type { CatalogProduct } from '../../store/catalogue/records';
import type { LineGesture } from '../../sync/gestures/lines/line-gesture';
import type { KeyedLine } from '../keypad/keyed-tap';

type AskedPick = Extract<ProductPick, { kind: 'askPrice' | 'askName' }>;

/** A product that the catalogue gives no price or no name for each sale. */
export interface TillItemTarget {
  product: CatalogProduct;
  pick: AskedPick;
  line: KeyedLine;
}

/** What stands in the fields. */
export interface TypedItem {
  description: string;
  price: string;
  /** Null keeps the product's own. */
  vatRateBasisPoints: number | null;
}

export type TillItem = Pick<LineGesture, 'name' | 'unitPriceCents' | 'vatRateBasisPoints' | 'till'>;
export type TillItemResult = { ok: true; item: TillItem } | { ok: false; reason: string };

export const asksName = (pick: AskedPick): boolean => pick.kind === 'askName' || pick.asksName;

/** What the pad can type; the cloud has no room for much more, and an order stops at a price that it can't take. */
const MAX_PRICE_CENTS = 10 ** KEYPAD_MAX_DIGITS - 1;

/** The line as it was typed, or what it still lacks. */
export function readTillItem({ product, pick }: TillItemTarget, typed: TypedItem): TillItemResult {
  const isNamed = asksName(pick);
  const name = isNamed ? typed.description.trim() : product.name;
  if (name === '') return { ok: false, reason: 'scrivi una descrizione' };
  if (pick.kind === 'askName') {
    const { unitPriceCents, vatRateBasisPoints } = pick;
    return { ok: true, item: { name, unitPriceCents, vatRateBasisPoints, till: { name: true } } };
  }
  const price = parseAmountToCents(typed.price, MAX_PRICE_CENTS);
  if (!price.ok) return { ok: false, reason: 'scrivi un prezzo maggiore di zero, per esempio 12,50' };
  const vatRateBasisPoints = typed.vatRateBasisPoints ?? pick.vatRateBasisPoints;
  const till = { price: true, vatRate: typed.vatRateBasisPoints !== null, name: isNamed };
  return { ok: true, item: { name, unitPriceCents: price.cents, vatRateBasisPoints, till } };
}
