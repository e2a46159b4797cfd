import { graphqlExecutor } from '../../api/execute-graphql';
import { serverAnswered } from '../../api/graphql-executor';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Tile } from '../../ui/kit/controls/tile';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { UNSEEN_MS } from '../../ui/kit/own-tap';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, opacity, spacing, stroke } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { redeemReward, type DiscountedOrder } from './cloud-discounts';
import { loyaltyErrorText } from './loyalty-error-text';
import type { CustomerLoyalty, RewardOffer } from './use-customer-loyalty';

export interface PointsBlockProps extends Pick<DiscountedOrder, 'onChanged'> {
  loyalty: CustomerLoyalty;
  /** Why no reward can be used now. */
  offReason: string | null;
  orderId: string;
}

/** What the customer has collected, and what it buys on this order. */
export function PointsBlock({ loyalty, offReason, orderId, onChanged }: PointsBlockProps) {
  const { db, locationId } = useTill();
  const [errorText, setErrorText] = useState<string | null>(null);
  const [isBusy, run] = useOneAtATime(UNSEEN_MS);
  const { balance, rewards } = loyalty;
  const redeem = ({ id: rewardId }: RewardOffer) =>
    run(async () => {
      setErrorText(null);
      try {
        await redeemReward({ db, executor: graphqlExecutor, onChanged }, { locationId, orderId, rewardId });
        loyalty.refresh();
      } catch (error) {
        if (!serverAnswered(error)) loyalty.startOver();
        setErrorText(loyaltyErrorText(error));
      }
    });
  const first = rewards.find(({ affordable }) => affordable);
  // Each costs the customer points, and comes up once the cloud has answered.
  const shieldOf = useMovedRowsShield(rewards.map(({ id }) => id));
  return (
    <Stack>
      <View style={styles.row}>
        <PosText style={styles.what}>Punti</PosText>
        <PosText variant="title" weight="bold">
          {balance ?? '—'}
        </PosText>
      </View>
      {offReason !== null && (
        <PosText variant="caption" tone="muted">
          {offReason}
        </PosText>
      )}
      {rewards.map((reward) => (
        <View
          key={reward.id}
          style={[styles.row, styles.reward, !reward.affordable && styles.dimmed, shieldOf(reward.id)]}
        >
          <PosText weight="medium" tone={reward.affordable ? 'default' : 'muted'} style={styles.what}>
            {reward.name}
            <PosText tone="muted">{` · ${reward.pointsCost} punti`}</PosText>
          </PosText>
          {!reward.affordable && <Missing points={reward.pointsCost - (balance ?? Infinity)} />}
          {reward.affordable && offReason === null && (
            <Use isFirst={reward === first} isBusy={isBusy} onPress={() => void redeem(reward)} />
          )}
        </View>
      ))}
      {errorText !== null && (
        <PosText tone="danger" accessibilityRole="alert">
          {errorText}
        </PosText>
      )}
    </Stack>
  );
}

const Missing = ({ points }: { points: number }) =>
  points > 0 && (
    <PosText variant="caption" tone="muted">
      {`mancano ${points}`}
    </PosText>
  );

interface UseProps {
  isFirst: boolean;
  isBusy: boolean;
  onPress: () => void;
}

function Use({ isFirst, isBusy, onPress }: UseProps) {
  const disabledReason = isBusy ? 'Sto usando il premio…' : null;
  if (isFirst) return <PosButton label="Usa" disabledReason={disabledReason} onPress={onPress} />;
  return (
    <Tile tone="primary" disabledReason={disabledReason} reasonHidden onPress={onPress}>
      <PosText weight="medium" tone="primary">
        Usa
      </PosText>
    </Tile>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  reward: { paddingTop: spacing.sm, borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  dimmed: { opacity: opacity.dimmed },
  what: { flex: 1 },
});
