import { Records } from '../records';

/** A meal voucher; the id is its code. */
export interface VoucherRecord {
  readonly id: string;
  readonly programName: string;
  /** Which of how many that were sold together. */
  readonly salePosition: number | null;
  readonly saleCount: number | null;
  readonly locationIds: readonly string[];
  readonly expiresAt: string | null;
  readonly revoked: boolean;
  readonly redemption: {
    readonly id: string;
    readonly usedAt: string;
    readonly terminalName: string | null;
  } | null;
}

/** The id is the card's code. */
export interface GiftCardRecord {
  readonly id: string;
  readonly locationIds: readonly string[];
  readonly balanceCents: number;
  readonly expiresAt: string;
  readonly revoked: boolean;
}

/** What somebody shows to eat at the firm's expense, once a day; the id is the code. */
export interface PresenceCodeRecord {
  readonly id: string;
  readonly locationIds: readonly string[];
  readonly usedOn: string | null;
}

export const voucherRecords = () => ({
  presenceCodes: new Records<PresenceCodeRecord>(),
  vouchers: new Records<VoucherRecord>(),
  giftCards: new Records<GiftCardRecord>(),
});
