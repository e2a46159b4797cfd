import { executeGraphql } from '../../api/execute-graphql';
import { PosGiftCardByCodeDocument, type ServerGiftCard } from '../../api/operations/payments/vouchers';
import type { GiftCardStatus } from '../../api/schema-enums';
import { compactCode } from '../../printers/copies/voucher-code';
import { useTill } from '../../ui/navigation/till';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';
import type { CheckoutState } from '../dialog/checkout-state';
import { loyaltyErrorText, UNUSABLE_GIFT_CARD } from '../loyalty/loyalty-error-text';

/** What is known of the gift card whose code was typed. */
export type GiftCardLookup =
  | { status: 'idle' }
  | { status: 'loading' }
  | { status: 'found'; balanceCents: number; expiresAt: string; unusable: string | null }
  | { status: 'failed'; reason: string };

const CODE_LENGTH = 12;

const UNUSABLE: Partial<Record<GiftCardStatus, string>> = UNUSABLE_GIFT_CARD;

function foundGiftCard({ balanceCents, expiresAt, status, validHere }: ServerGiftCard): GiftCardLookup {
  const elsewhere = validHere ? null : UNUSABLE_GIFT_CARD.elsewhere;
  return { status: 'found', balanceCents, expiresAt, unusable: UNUSABLE[status] ?? elsewhere };
}

/** Reads the card once its code is whole, however it was typed, and again after a payment that failed. */
export function useGiftCardLookup(
  { code: typed, failures }: CheckoutState['giftCard'],
  enabled: boolean,
): GiftCardLookup {
  const { locationId } = useTill();
  const code = compactCode(typed);
  const key = enabled && code.length === CODE_LENGTH ? [locationId, code, failures].join() : null;
  const { state } = useRemoteQuery(key, () => executeGraphql(PosGiftCardByCodeDocument, { locationId, code }));
  if (key === null) return { status: 'idle' };
  if (state.status === 'error') return { status: 'failed', reason: loyaltyErrorText(state.error) };
  return state.status === 'ready' ? foundGiftCard(state.data.giftCardByCode) : state;
}
