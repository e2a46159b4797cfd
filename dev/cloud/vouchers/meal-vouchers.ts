/*
 * Redeems a meal voucher once and takes redemptions back. The redemption field is the whole state:
 * null means unused, and redeemVoucher fills it only after its checks have passed.
 * reverseRedemption empties it again, so the same code can then be redeemed anew.
 */
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { VoucherRecord } from './records';

interface Redeem {
  locationId: string;
  input: { code: string; terminalId?: string | null };
}

const refuse = (rule: string, facts?: Record<string, unknown>) => refusal('VOUCHER_INVALID', rule, facts);

/**
 * Takes only records that carry a redemption; with null it throws.
 */
export const redemptionView = ({ redemption, programName, salePosition, saleCount }: VoucherRecord) => ({
  id: redemption!.id,
  programName,
  salePosition,
  saleCount,
});

export function redeemVoucher({ locationId, input }: Redeem, context: CloudContext): VoucherRecord {
  const { state, clock, nextInstant } = context;
  const voucher = state.vouchers.get(input.code);
  if (!voucher) throw refuse('voucher_not_found');
  const { redemption, expiresAt } = voucher;
  if (voucher.revoked) throw refuse('voucher_revoked');
  // Comes before the expiry check, so that a voucher used in time and expired since still tells
  // when and where it was used.
  if (redemption) {
    throw refuse('voucher_exhausted', { usedAt: redemption.usedAt, terminalName: redemption.terminalName });
  }
  if (expiresAt && Date.parse(expiresAt) <= clock.now()) throw refuse('voucher_expired', { expiresAt });
  if (!voucher.locationIds.includes(locationId)) throw refuse('voucher_no_agreement');
  const terminalName = state.terminals.get(input.terminalId)?.name ?? null;
  return state.vouchers.put({
    ...voucher,
    redemption: { id: clock.newId(), usedAt: nextInstant(), terminalName },
  });
}

export function reverseRedemption({ redemptionId }: { redemptionId: string }, { state }: CloudContext): VoucherRecord {
  const voucher = [...state.vouchers].find(({ redemption }) => redemption?.id === redemptionId);
  if (!voucher) throw refuse('voucher_redemption_not_found');
  state.vouchers.put({ ...voucher, redemption: null });
  // The record from before the change, because redemptionView still needs the redemption just
  // removed.
  return voucher;
}
