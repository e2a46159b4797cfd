import { callOnce, sameUntilAnswered } from '../../api/call-once';
import { serverAnswered, type GraphqlCallOptions, type GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosApplyCouponDocument,
  PosRedeemRewardDocument,
  type ApplyCouponInput,
  type RedeemRewardInput,
} from '../../api/operations/payments/loyalty';
import type { ServerOrder } from '../../api/operations/orders/orders';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { tillInstant } from '../../store/till-time';
import { pullOrder } from '../../sync/pull/pull-orders';
import { applyOrderSnapshots } from '../../sync/snapshots/apply-order-snapshots';
import { toSnapshot } from '../../sync/snapshots/to-snapshot';

/** Where an order is that the cloud gives a discount on. */
export interface DiscountedOrder {
  db: LocalDb;
  executor: GraphqlExecutor;
  /** The order was written anew. */
  onChanged(): void;
}

export const redeemReward = (on: DiscountedOrder, input: RedeemRewardInput): Promise<void> =>
  discount(on, input, async (as) => (await callOnce(on.executor, PosRedeemRewardDocument, { input }, as)).redeemReward);

export const applyCoupon = (on: DiscountedOrder, input: ApplyCouponInput): Promise<void> =>
  discount(on, input, async (as) => (await callOnce(on.executor, PosApplyCouponDocument, { input }, as)).applyCoupon);

type Ask = (as: GraphqlCallOptions) => Promise<ServerOrder>;

const underWay = new Map<string, Promise<void>>();

/** Whoever opens the window again while the cloud still works on a discount wants that one, not a second. */
function discount(on: DiscountedOrder, input: ApplyCouponInput | RedeemRewardInput, ask: Ask): Promise<void> {
  const what = JSON.stringify(input);
  const given = underWay.get(what) ?? give(on, input, what, ask).finally(() => underWay.delete(what));
  underWay.set(what, given);
  return given;
}

/** Fails when the cloud didn't say yes. It may have given the discount all the same, so the order is then read again. */
async function give(
  { db, executor, onChanged }: DiscountedOrder,
  { locationId, orderId }: Pick<ApplyCouponInput, 'locationId' | 'orderId'>,
  what: string,
  ask: Ask,
): Promise<void> {
  const askedAt = tillInstant(db);
  const readAgain = () => pullOrder(executor, db, locationId, orderId);
  // Asked for again, it is the same discount, and costs no more points.
  const { command, isAskedAgain, answered } = sameUntilAnswered(what);
  let order: ServerOrder;
  try {
    order = await ask(command);
  } catch (error) {
    if (serverAnswered(error)) answered();
    else await write(readAgain);
    throw error;
  }
  answered();
  // The answer to the first time would come again, with the order as it was then.
  await write(isAskedAgain ? readAgain : () => applyOrderSnapshots(db, [toSnapshot(order, askedAt)]));

  async function write(take: () => unknown): Promise<void> {
    try {
      await onceDiskIsWell(take);
      onChanged();
    } catch (error) {
      log.warn('fidelity: ordine della risposta non scritto', error);
    }
  }
}
