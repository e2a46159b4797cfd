import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import { PieceStepper } from '../piece-stepper';
import type { RowHost } from './row-host';

interface LineStepperProps {
  id: string;
  name: string;
  quantity: number;
  list: RowHost;
  style: StyleProp<ViewStyle>;
}

/** One piece more, one less, or one apart. */
export const LineStepper = ({ id, name, quantity, list, style }: LineStepperProps) => (
  <View style={[styles.stepper, style]}>
    <PieceStepper name={name} quantity={quantity} onStep={(by) => list.step(id, by)} />
    {list.canSplit(id) && (
      <PosIconButton
        label="Separa una"
        icon="split"
        tone="default"
        onPress={() => list.split(id)}
        style={styles.split}
      />
    )}
  </View>
);

const styles = StyleSheet.create({
  stepper: { flexDirection: 'row', alignItems: 'center' },
  split: { marginLeft: spacing.sm, borderWidth: stroke.thin, borderColor: colors.border },
});
