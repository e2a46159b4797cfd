/*
 * Looks a gift card up by its code and reckons its status from the record and the given time.
 */
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { GiftCardRecord } from './records';

export const refuseCard = (rule: string) => refusal('GIFT_CARD_INVALID', rule);

export function giftCardWith({ state }: CloudContext, code: string): GiftCardRecord {
  const card = state.giftCards.get(code);
  if (!card) throw refuseCard('gift_card_not_found');
  return card;
}

/**
 * Revoked goes before expired, and expired before empty; at the very instant of expiresAt a card
 * has expired.
 */
export function statusOf({ revoked, expiresAt, balanceCents }: GiftCardRecord, now: number) {
  if (revoked) return 'revoked';
  if (Date.parse(expiresAt) <= now) return 'expired';
  return balanceCents > 0 ? 'active' : 'empty';
}
