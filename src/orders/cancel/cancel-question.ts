import type { LocalDb } from '../../store/local-db';
import { resolveOrderId } from '../../store/orders/work-order';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { hasUnsettledCharge } from '../../store/payments/unsettled-charge';
import { askedAgain as changedSince } from '../../ui/asked-again';
import { figuresOfOrder } from '../floor/order-figures';
import { isInKitchen } from '../on-sheet';

export interface CancelTarget {
  id: string;
  /** What the page that asks calls the order. */
  title: string;
}

interface Bill {
  totalCents: number;
  collectedCents: number;
  /** A card may have paid for it too. */
  isCardUnclear: boolean;
  /** Somebody in the kitchen cooks for it. */
  isInKitchen: boolean;
}

export function billOf(db: LocalDb, askedId: string): Bill {
  // The cloud may have given the order its own id by now.
  const orderId = resolveOrderId(db, askedId) ?? askedId;
  return {
    totalCents: figuresOfOrder(db, orderId).totalCents,
    collectedCents: collectedCentsOf(db, orderId),
    isCardUnclear: hasUnsettledCharge(db, orderId),
    isInKitchen: isInKitchen(db, orderId),
  };
}

/** Why an order can't be canceled, or undefined. */
export function cancelBlock({ collectedCents, isCardUnclear }: Bill): string | undefined {
  if (collectedCents > 0) return 'c’è già un incasso: l’ordine si chiude, non si annulla';
  return isCardUnclear ? 'una carta può averlo pagato: prima di’ com’è andata dall’avviso sulla carta' : undefined;
}

/** Whether an order is to be canceled, as it was when somebody was asked. */
export interface CancelQuestion extends Bill {
  target: CancelTarget;
  /** It was asked before, about another bill. */
  isAgain: boolean;
}

export const cancelQuestion = (db: LocalDb, target: CancelTarget, isAgain = false): CancelQuestion => ({
  target,
  ...billOf(db, target.id),
  isAgain,
});

/** The question to be asked in place of one whose bill has changed since; null when its answer counts. */
export const askedAgain = (db: LocalDb, asked: CancelQuestion): CancelQuestion | null =>
  changedSince({ ...asked, isAgain: true }, cancelQuestion(db, asked.target, true));
