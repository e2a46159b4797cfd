import { callOnce, once, sameUntilAnswered } from '../../api/call-once';
import { GraphqlRequestError, type GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosGiftCardByCodeDocument,
  PosRedeemMealVoucherDocument,
  PosReverseMealVoucherDocument,
} from '../../api/operations/payments/vouchers';
import type { JsonObject } from '../../domain/json';
import { log } from '../../platform/log';
import { siblingId } from '../../sync/cloud-ids/sibling-id';

/** What became of a meal voucher that somebody held in front of the camera. */
export type MealVoucherOutcome =
  | { kind: 'valid'; redemptionId: string; programName: string; position: number | null; ofCount: number | null }
  | { kind: 'used'; usedAt: string | null; terminalName: string | null }
  | { kind: 'expired'; expiresAt: string | null }
  | { kind: 'revoked' | 'other_location' | 'gift_card' | 'unknown' | 'offline' | 'timeout' | 'failed' };

interface VoucherRequest {
  locationId: string;
  code: string;
  terminalId: string | null;
}

/** Uses the voucher up. Every failure is an outcome too. */
export async function redeemMealVoucher(
  executor: GraphqlExecutor,
  { locationId, code: scanned, terminalId }: VoucherRequest,
): Promise<MealVoucherOutcome> {
  const code = scanned.replace(/\s/g, '').toUpperCase();
  // Without it, a guest whose voucher was used up unheard would be told that somebody has eaten on it.
  const { command, answered } = sameUntilAnswered(`${locationId} ${code}`);
  try {
    const input = { code, ...(terminalId !== null && { terminalId }) };
    const { redeemVoucher } = await executor.execute(PosRedeemMealVoucherDocument, { locationId, input }, command);
    answered();
    log.info('buoni: buono pasto riscattato');
    const { id: redemptionId, programName, salePosition: position, saleCount: ofCount } = redeemVoucher;
    return { kind: 'valid', redemptionId, programName, position, ofCount };
  } catch (error) {
    if (!(error instanceof GraphqlRequestError)) return { kind: 'offline' };
    if (error.timedOut) return { kind: 'timeout' };
    if (!error.serverAnswered) return { kind: 'offline' };
    answered();
    const { rule, ...facts } = error.extensions ?? {};
    log.info('buoni: buono pasto rifiutato', rule ?? 'senza regola');
    if (rule !== 'voucher_not_found' && rule !== 'voucher_code_invalid') return refusalOf(rule, facts);
    return { kind: (await isGiftCard(executor, locationId, code)) ? 'gift_card' : 'unknown' };
  }
}

function refusalOf(rule: unknown, facts: JsonObject): MealVoucherOutcome {
  const text = (name: string) => (typeof facts[name] === 'string' && facts[name]) || null;
  switch (rule) {
    case 'voucher_exhausted':
      return { kind: 'used', usedAt: text('usedAt'), terminalName: text('terminalName') };
    case 'voucher_expired':
      return { kind: 'expired', expiresAt: text('expiresAt') };
    case 'voucher_revoked':
      return { kind: 'revoked' };
    case 'voucher_no_agreement':
      return { kind: 'other_location' };
    default:
      return { kind: 'failed' };
  }
}

const isGiftCard = (executor: GraphqlExecutor, locationId: string, code: string): Promise<boolean> =>
  executor.execute(PosGiftCardByCodeDocument, { locationId, code }).then(
    () => true,
    () => false,
  );

/** Makes a voucher good again that was used up by mistake. Fails when it isn't. */
export async function undoMealVoucher(
  executor: GraphqlExecutor,
  redemption: { locationId: string; redemptionId: string },
): Promise<void> {
  // However often somebody presses the button, it is the same undoing: the second would find nothing to undo.
  await callOnce(executor, PosReverseMealVoucherDocument, redemption, once(siblingId(redemption.redemptionId, 1)));
  log.info('buoni: uso del buono annullato');
}
