import { StyleSheet, View } from 'react-native';
import { STEP_BADGE_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';

interface StepTitleProps {
  step: number;
  title: string;
  note?: string;
}

export const StepTitle = ({ step, title, note }: StepTitleProps) => (
  <View style={styles.head}>
    <View style={styles.badge}>
      <PosText variant="caption" weight="bold" tone="primary">
        {step}
      </PosText>
    </View>
    <PosText accessibilityRole="header" weight="bold">
      {title}
    </PosText>
    {note ? (
      <PosText variant="caption" tone="muted" style={styles.note}>
        {note}
      </PosText>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
  badge: {
    width: STEP_BADGE_DP,
    height: STEP_BADGE_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.primaryWash,
  },
  note: { flexShrink: 1 },
});
