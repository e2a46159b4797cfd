import { useEffect, useMemo, useReducer, useState } from 'react';
import { executeGraphql } from '../../api/execute-graphql';
import { PosAvailableRewardsDocument, PosCustomerLoyaltyDocument } from '../../api/operations/payments/loyalty';
import { log } from '../../platform/log';
import { useTill } from '../../ui/navigation/till';

export interface RewardOffer {
  id: string;
  name: string;
  pointsCost: number;
  /** On this order, as the cloud sees it. */
  affordable: boolean;
}

/** The points of an order's customer, and what they buy. */
export interface CustomerLoyalty {
  /** Null until it is known. */
  balance: number | null;
  rewards: readonly RewardOffer[];
  refresh(): void;
  /** The same after an answer that was lost: nothing is offered until it is known what is left. */
  startOver(): void;
}

interface LoyaltyOf {
  orderId: string;
  customerId: string | null;
  enabled: boolean;
  online: boolean;
  rewardsEnabled: boolean;
}

const UNKNOWN = { balance: null, rewards: [] };

export function useCustomerLoyalty(of: LoyaltyOf): CustomerLoyalty {
  const { locationId } = useTill();
  const { orderId, customerId, enabled, online, rewardsEnabled } = of;
  const [times, refresh] = useReducer((count: number) => count + 1, 0);
  const whose = `${customerId} ${orderId}`;
  const [known, setKnown] = useState<{ whose: string } & Pick<CustomerLoyalty, 'balance' | 'rewards'>>({
    ...UNKNOWN,
    whose,
  });
  if (known.whose !== whose) setKnown({ ...UNKNOWN, whose });

  useEffect(() => {
    if (!enabled || !online || customerId === null) return;
    return untilDropped(
      executeGraphql(PosCustomerLoyaltyDocument, { locationId, customerId }),
      ({ customerLoyalty }) => setKnown((held) => ({ ...held, balance: customerLoyalty?.balance ?? null })),
      'fidelity: saldo punti non letto',
    );
  }, [enabled, online, locationId, customerId, whose, times]);

  useEffect(() => {
    if (!enabled || !rewardsEnabled || customerId === null || orderId === '') return;
    return untilDropped(
      executeGraphql(PosAvailableRewardsDocument, { locationId, orderId }),
      ({ availableRewards }) => {
        const rewards = availableRewards.map(({ affordable, reward }) => ({ ...reward, affordable }));
        setKnown((held) => ({ ...held, rewards }));
      },
      'fidelity: premi non letti',
    );
  }, [enabled, rewardsEnabled, locationId, orderId, customerId, times]);

  const { balance, rewards } = known;
  return useMemo(() => {
    const startOver = () => {
      setKnown((held) => ({ ...held, rewards: [] }));
      refresh();
    };
    return { balance, rewards, refresh, startOver };
  }, [balance, rewards]);
}

/** Takes the answer, unless the answered function was called before. */
function untilDropped<Data>(asked: Promise<Data>, take: (answer: Data) => void, failure: string): () => void {
  let isWanted = true;
  asked.then(
    (answer) => isWanted && take(answer),
    (error) => log.warn(failure, error),
  );
  return () => void (isWanted = false);
}
