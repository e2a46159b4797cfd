import { StyleSheet, View } from 'react-native';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { Tile } from '../../../../ui/kit/controls/tile';
import { Field } from '../../../../ui/kit/forms/field';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import type { FieldProps } from './field-props';

/** How many options a dish takes from the group. */
export function SelectRange({ draft, offReason, change }: FieldProps) {
  const { minSelect, maxSelect } = draft;
  const isOpenEnded = maxSelect === null;
  const setMost = (most: number | null) => change((before) => ({ ...before, maxSelect: most }));
  return (
    <Field label="Scelte" tone="muted">
      <View style={styles.row}>
        <Stepper
          caption="Minimo"
          value={minSelect}
          onStep={(by) => change((before) => ({ ...before, minSelect: Math.max(0, before.minSelect + by) }))}
        />
        {isOpenEnded ? (
          <View style={styles.stepper}>
            <PosText variant="caption" tone="muted">
              Massimo
            </PosText>
            <PosText style={styles.endless}>senza limite</PosText>
          </View>
        ) : (
          <Stepper
            caption="Massimo"
            value={maxSelect}
            onStep={(by) => change((before) => ({ ...before, maxSelect: Math.max(1, (before.maxSelect ?? 1) + by) }))}
          />
        )}
        <Tile
          tone={isOpenEnded ? 'primary' : 'neutral'}
          selected={isOpenEnded}
          disabledReason={offReason}
          reasonHidden
          onPress={() => setMost(isOpenEnded ? Math.max(1, minSelect) : null)}
        >
          <PosText>Senza limite</PosText>
        </Tile>
      </View>
    </Field>
  );
}

interface StepperProps {
  caption: string;
  value: number;
  onStep(by: 1 | -1): void;
}

const Stepper = ({ caption, value, onStep }: StepperProps) => (
  <View style={styles.stepper}>
    <PosText variant="caption" tone="muted">
      {caption}
    </PosText>
    <View style={styles.steps}>
      <PosIconButton icon="minus" label={`${caption}: meno`} tone="default" onPress={() => onStep(-1)} />
      <PosText weight="bold" style={styles.value}>
        {value}
      </PosText>
      <PosIconButton icon="plus" label={`${caption}: più`} tone="default" onPress={() => onStep(1)} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: spacing.md },
  stepper: { alignItems: 'center' },
  steps: { flexDirection: 'row', alignItems: 'center' },
  value: { minWidth: 24, textAlign: 'center', fontVariant: ['tabular-nums'] },
  // As high as the buttons beside it.
  endless: { height: MIN_TARGET_DP, lineHeight: MIN_TARGET_DP },
});
