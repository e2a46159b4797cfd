import { parsePositiveInt } from '../../domain/money/typed-number';
import { KEYPAD_EMPTY, type KeypadMode } from '../../domain/register/keypad';
import type { ProductPick } from '../../menu/product-pick';
import type { KeypadConfirmState } from './keypad-confirm-store';

/** What was typed before a tap on a product. */
export interface KeyedLine {
  quantity: number;
  /** Null keeps the product's own price. */
  unitPriceCents: number | null;
}

export const PLAIN_LINE: KeyedLine = { quantity: 1, unitPriceCents: null };

export type KeyedTap =
  | { kind: 'refused'; rule: string }
  | { kind: 'tillPrice'; quantity: number; unitPriceCents: number; vatRateBasisPoints: number; endsMode: boolean }
  | { kind: 'dialog' | 'modifiers' | 'add'; line: KeyedLine; endsMode: boolean };

export interface ProductTapped {
  pick: ProductPick;
  pricedByOption: boolean;
  mode: KeypadMode | null;
  typed: Pick<KeypadConfirmState, 'mode' | 'digits'> | null;
}

export function keyedTapOf({ pick, pricedByOption, mode, typed }: ProductTapped): KeyedTap {
  const endsMode = mode === 'amount' || mode === 'quantity';
  const line = keyedLine(mode, typed?.mode === mode ? typed.digits : KEYPAD_EMPTY);
  const { quantity, unitPriceCents } = line;
  if (unitPriceCents !== null) {
    if (pricedByOption) return { kind: 'refused', rule: 'item_priced_by_option' };
    if (pick.kind === 'askPrice' && !pick.asksName && pick.modifiers === null) {
      return { kind: 'tillPrice', quantity, unitPriceCents, vatRateBasisPoints: pick.vatRateBasisPoints, endsMode };
    }
  }
  if (pick.kind !== 'add') return { kind: 'dialog', line, endsMode };
  return { kind: pick.modifiers === null ? 'add' : 'modifiers', line, endsMode };
}

function keyedLine(mode: KeypadMode | null, digits: string): KeyedLine {
  const typed = parsePositiveInt(digits);
  if (!typed.ok) return PLAIN_LINE;
  if (mode === 'quantity') return { quantity: typed.value, unitPriceCents: null };
  if (mode === 'amount') return { quantity: 1, unitPriceCents: typed.value };
  return PLAIN_LINE;
}
