import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';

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
    <Row gap="xs" center>
      <PosButton icon="minus" label={minusLabel} disabledReason={minusReason} onPress={onMinus} {...look} />
      <PosText variant="title" weight="bold" accessibilityLiveRegion="polite" style={styles.value}>
        {value}
      </PosText>
      <PosButton icon="plus" label={plusLabel} disabledReason={plusReason} onPress={onPlus} {...look} />
    </Row>
  );
}

const styles = StyleSheet.create({
  value: { minWidth: 28, textAlign: 'center', fontVariant: ['tabular-nums'] },
});
