import { useEffect, useState } from 'react';
import { executeGraphql } from '../../api/execute-graphql';
import { PosGiftCardByCodeDocument, type ServerGiftCard } from '../../api/operations/payments/vouchers';
import type { GiftCardStatus } from '../../api/schema-enums';
import { compactCode } from '../../printers/copies/voucher-code';
import type { CheckoutState } from '../dialog/checkout-state';
import { loyaltyErrorText } from '../loyalty/loyalty-error-text';

/** What is known of the gift card whose code was typed. */
export type GiftCardLookup =
  | { status: 'idle' }
  | { status: 'loading' }
  | { status: 'found'; balanceCents: number; expiresAt: string; unusable: string | null }
  | { status: 'failed'; reason: string };

const CODE_LENGTH = 12;

const UNUSABLE: Partial<Record<GiftCardStatus, string>> = {
  expired: 'Questa gift card è scaduta.',
  revoked: 'Questa gift card è stata revocata.',
  empty: 'Questa gift card non ha più credito.',
};

export function foundGiftCard({ balanceCents, expiresAt, status, validHere }: ServerGiftCard): GiftCardLookup {
  const elsewhere = validHere ? null : 'Questa gift card vale in un’altra sede.';
  return { status: 'found', balanceCents, expiresAt, unusable: UNUSABLE[status] ?? elsewhere };
}

/** Reads the card once its code is whole, however it was typed, and again after a payment that failed. */
export function useGiftCardLookup(
  locationId: string,
  { code: typed, failures }: CheckoutState['giftCard'],
  enabled: boolean,
): GiftCardLookup {
  const code = compactCode(typed);
  const isAsked = enabled && code.length === CODE_LENGTH;
  const [found, setFound] = useState<GiftCardLookup | null>(null);
  useEffect(() => {
    if (!isAsked) return;
    let isWanted = true;
    executeGraphql(PosGiftCardByCodeDocument, { locationId, code }).then(
      ({ giftCardByCode }) => isWanted && setFound(foundGiftCard(giftCardByCode)),
      (error) => isWanted && setFound({ status: 'failed', reason: loyaltyErrorText(error) }),
    );
    return () => {
      isWanted = false;
      setFound(null);
    };
  }, [isAsked, locationId, code, failures]);
  return isAsked ? (found ?? { status: 'loading' }) : { status: 'idle' };
}
