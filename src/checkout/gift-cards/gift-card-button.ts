import { formatCents } from '../../domain/money/cents';
import type { CheckoutView } from '../dialog/checkout-view';
import type { GiftCardLookup } from './gift-card-lookup';

export interface GiftCardButton {
  /** What the card pays; null while it can't. */
  payCents: number | null;
  label: string;
  reason: string | null;
}

type Facts = Pick<CheckoutView, 'amountCents' | 'amountReason' | 'giftCard'> & {
  outlook: Pick<CheckoutView['outlook'], 'blocked'>;
};

/** What the checkout's button says while a gift card is to pay, and the first reason for which it is off. */
export function giftCardButton(
  { amountCents, amountReason, giftCard, outlook }: Facts,
  lookup: GiftCardLookup,
): GiftCardButton {
  const isUsable = lookup.status === 'found' && lookup.unusable === null;
  const payCents = isUsable ? Math.min(lookup.balanceCents, amountCents) : null;
  return {
    payCents,
    label: payCents === null ? 'Paga' : `Paga ${formatCents(payCents)}`,
    reason: giftCard?.offReason ?? outlook.blocked ?? amountReason ?? cardReason(lookup),
  };
}

function cardReason(lookup: GiftCardLookup): string | null {
  if (lookup.status === 'idle') return 'Scrivi il codice della gift card.';
  if (lookup.status === 'loading') return 'Sto leggendo la gift card…';
  return lookup.status === 'failed' ? lookup.reason : lookup.unusable;
}
