import { parseAmountToCents } from '../../domain/money/typed-number';
import type { ItemPick } from '../../domain/payments/checkout/item-picks';
import {
  paymentModeBlock,
  paymentModeConfirmation,
  type PaymentModeBlock,
} from '../../domain/payments/checkout/payment-mode-choice';
import { equalSplitCharge, type EqualSplitBase } from '../../domain/payments/checkout/record-payment-input';
import type { EqualSplitState } from '../../domain/payments/equal-split';
import type { PaymentMode } from '../../domain/payments/payment-vocabulary';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import type { AmountValues } from './checkout-opening';

export const MIN_SPLIT_PARTS = 2;

export const defaultSplitParts = (people: number): number => Math.max(MIN_SPLIT_PARTS, people);

/** A running split keeps its number of parts until the operator unlocks it. */
export const effectiveAmountValues = (
  values: AmountValues,
  equalSplit: EqualSplitState | null,
  splitLocked: boolean,
): AmountValues =>
  values.mode === 'equal_split' && equalSplit && splitLocked
    ? { ...values, splitParts: String(equalSplit.parts) }
    : values;

/** Whoever pays for their own dishes also pays their cover. */
export function dishPicksOnEnter(
  picks: readonly ItemPick[],
  payable: readonly { dish: Pick<WorkOrderItem, 'id' | 'type'> }[],
): readonly ItemPick[] {
  if (picks.length > 0) return picks;
  const cover = payable.find(({ dish }) => dish.type === 'cover');
  return cover ? [{ orderItemId: cover.dish.id, quantity: 1 }] : [];
}

const MODE_BLOCK_TEXT: Record<PaymentModeBlock, string> = {
  payments_unknown:
    'Un’altra cassa ha appena incassato su questo conto, e questa non sa ancora che cosa: aspetta un momento, o incassa con Tutto o Cifra.',
  equal_split_in_progress:
    'Il conto è diviso in parti uguali: finché la divisione è in corso non si paga per singoli piatti, o si pagherebbe più del conto.',
  paid_by_amount:
    'Una parte del conto è già stata pagata a cifra o a parti: non si sa quali piatti copre, quindi si paga con Tutto, Cifra o Parti uguali.',
};

/** What a bill tells of those who have paid a part of it. */
export interface PaidParts {
  /** The split in equal parts that is running. */
  equalSplit: EqualSplitState | null;
  /** Some of it was settled by amount, and belongs to no dish. */
  paidByAmount: boolean;
  /** Another till has just taken money, and this one doesn't know yet what for. */
  paymentsUnknown: boolean;
}

export function modeUnavailableReason(
  mode: PaymentMode,
  { equalSplit, paidByAmount, paymentsUnknown }: PaidParts,
): string | null {
  const block = paymentModeBlock(mode, { equalSplitInProgress: equalSplit !== null, paidByAmount, paymentsUnknown });
  return block && MODE_BLOCK_TEXT[block];
}

const MODE_CONFIRMATION = {
  equal_split_discarded: {
    title: 'Cifra',
    message: 'Il conto è diviso in parti uguali. Pagando una cifra la divisione si perde.',
  },
};

export function modeChangeConfirmation(
  current: PaymentMode,
  next: PaymentMode,
  equalSplit: EqualSplitState | null,
): { title: string; message: string } | null {
  const confirmation = paymentModeConfirmation(current, next, { equalSplitInProgress: equalSplit !== null });
  return confirmation && MODE_CONFIRMATION[confirmation];
}

type Priced = Pick<WorkOrderItem, 'id' | 'unitPriceCents'>;

interface Due {
  items: readonly Priced[];
  remainingCents: number;
  equalSplit?: EqualSplitBase;
}

const CHARGE_OF: Record<PaymentMode, (values: AmountValues, due: Due) => number> = {
  full: (_values, { remainingCents }) => remainingCents,
  custom: ({ amountInput }, { remainingCents }) => {
    const amount = parseAmountToCents(amountInput, remainingCents);
    return amount.ok ? amount.cents : 0;
  },
  equal_split: (values, due) => {
    const charge = equalSplitCharge(values, due);
    return charge.ok ? charge.amountCents : 0;
  },
  items: ({ items: picks }, { items }) =>
    picks.reduce((sum, { orderItemId, quantity }) => {
      const item = items.find(({ id }) => id === orderItemId);
      return item && quantity > 0 ? sum + item.unitPriceCents * quantity : sum;
    }, 0),
};

/** What the values charge now; 0 while they don't say an amount that can be paid. */
export const amountToCharge = (
  values: AmountValues,
  items: readonly Priced[],
  remainingCents: number,
  equalSplit?: EqualSplitBase,
): number => CHARGE_OF[values.mode](values, { items, remainingCents, equalSplit });

/** The checkout then goes on with the next part instead of closing. */
export const continuesEqualSplit = (mode: PaymentMode, remainingCents: number): boolean =>
  mode === 'equal_split' && remainingCents > 0;

export const continuesAfterCardVerdict = (
  verdict: 'paid' | 'not_paid' | 'pending',
  mode: PaymentMode,
  remainingCents: number,
): boolean => verdict === 'paid' && continuesEqualSplit(mode, remainingCents);
