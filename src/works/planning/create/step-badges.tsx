import { StyleSheet, View } from 'react-native';
import { STEP_BADGE_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../../ui/kit/theme';
import { STEP_LABEL } from './model/steps';
import type { CreateStep } from './model/steps';

/** How far the wizard has come. */
export function StepBadges({ steps, step }: { steps: readonly CreateStep[]; step: CreateStep }) {
  const current = steps.indexOf(step);
  return (
    <View style={styles.row}>
      {steps.map((name, index) => (
        <View key={name} style={styles.step}>
          <View style={[styles.badge, index === current && styles.current, index < current && styles.passed]}>
            {index < current ? (
              <PosIcon name="check" tone="onAccent" />
            ) : (
              <PosText variant="caption" weight="bold" tone={index === current ? 'onAccent' : 'muted'}>
                {index + 1}
              </PosText>
            )}
          </View>
          <PosText
            variant="caption"
            weight={index === current ? 'bold' : 'regular'}
            tone={index === current ? 'default' : 'muted'}
            numberOfLines={1}
            maxFontSizeMultiplier={1.2}
          >
            {STEP_LABEL[name]}
          </PosText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', width: '100%', maxWidth: 640, alignSelf: 'center', padding: spacing.md },
  step: { flex: 1, alignItems: 'center', gap: spacing.xs },
  badge: {
    width: STEP_BADGE_DP,
    height: STEP_BADGE_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.surfaceSoft,
  },
  current: { backgroundColor: colors.primary },
  passed: { backgroundColor: colors.success },
});
