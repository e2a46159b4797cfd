import { StyleSheet, View } from 'react-native';
import { StepBadge } from '../../../ui/kit/surfaces/step-badge';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { STEP_LABEL, type CreateStep } from './model/steps';

/** How far the wizard has come. */
export function StepBadges({ steps, step }: { steps: readonly CreateStep[]; step: CreateStep }) {
  const current = steps.indexOf(step);
  return (
    <View style={styles.row}>
      {steps.map((name, index) => (
        <View key={name} style={styles.step}>
          <StepBadge color={colorOf(index - current)}>
            {index < current ? (
              <PosIcon name="check" tone="onAccent" />
            ) : (
              <PosText variant="caption" weight="bold" tone={index === current ? 'onAccent' : 'muted'}>
                {index + 1}
              </PosText>
            )}
          </StepBadge>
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

const colorOf = (stepsAhead: number): string =>
  stepsAhead === 0 ? colors.primary : stepsAhead < 0 ? colors.success : colors.surfaceSoft;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', width: '100%', maxWidth: 640, alignSelf: 'center', padding: spacing.md },
  step: { flex: 1, alignItems: 'center', gap: spacing.xs },
});
