import type { CatalogProduct } from '../../store/catalogue/records';
import type { LineGesture } from '../../sync/gestures/lines/line-gesture';
import type { KeyedLine } from '../keypad/keyed-tap';
import type { ModifierEntry } from './modifier-draft';

interface ModifiedDish {
  product: CatalogProduct;
  lineName: string;
  orderId: string;
  /** Without its modifiers. */
  unitPriceCents: number;
}

/** The dish whose modifiers are being chosen: one on its way into the order, or one that stands there. */
export type ModifierTarget =
  | (ModifiedDish & { mode: 'new'; vatRateBasisPoints: number; line: KeyedLine; till?: LineGesture['till'] })
  | (ModifiedDish & {
      mode: 'existing';
      itemId: string;
      note: string | null;
      /** Whether the kitchen has it by now. */
      isInKitchen(): boolean;
      current: readonly ModifierEntry[];
      /** What was on screen when this piece was split off its line. */
      carry?: ModifierCarry;
    });

export interface ModifierCarry {
  draft: readonly ModifierEntry[];
  note: string;
}

export interface ModifierChoice {
  modifiers: readonly ModifierEntry[];
  note: string | null;
  /** Null for a dish that the kitchen doesn't have yet. */
  printCorrection: boolean | null;
}

/** What can be done to the line itself while its modifiers are open. */
export interface LineControls {
  quantity: number;
  canStep: boolean;
  canSplit: boolean;
  /** One more or one less than is stored. */
  onStep(by: 1 | -1): void;
  onSplit(carry: ModifierCarry): void;
}
