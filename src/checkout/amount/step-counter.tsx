import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';

export interface StepCounterProps {
  value: number;
  onMinus(): void;
  onPlus(): void;
  minusLabel: string;
  plusLabel: string;
  /** Why it goes no lower. */
  minusReason?: string | null;
  /** Why it goes no higher. */
  plusReason?: string | null;
}

export function StepCounter({
  value,
  onMinus,
  onPlus,
  minusLabel,
  plusLabel,
  minusReason,
  plusReason,
}: StepCounterProps) {
  const look = { variant: 'outlined', color: 'neutral' } as const;
  return (
    <View style={styles.counter}>
      <PosButton icon="minus" label={minusLabel} disabledReason={minusReason} onPress={onMinus} {...look} />
      <PosText variant="title" weight="bold" accessibilityLiveRegion="polite" style={styles.value}>
        {value}
      </PosText>
      <PosButton icon="plus" label={plusLabel} disabledReason={plusReason} onPress={onPlus} {...look} />
    </View>
  );
}

const styles = StyleSheet.create({
  counter: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  value: { minWidth: 28, textAlign: 'center', fontVariant: ['tabular-nums'] },
});
