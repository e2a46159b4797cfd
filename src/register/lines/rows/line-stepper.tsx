import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import type { RowHost } from './row-host';

interface LineStepperProps {
  id: string;
  name: string;
  quantity: number;
  list: RowHost;
  style: StyleProp<ViewStyle>;
}

/** One piece more, one less, or one apart. */
export function LineStepper({ id, name, quantity, list, style }: LineStepperProps) {
  const isLast = quantity === 1;
  return (
    <View style={[styles.stepper, style]}>
      <PosIconButton
        label={isLast ? `Togli ${name}` : 'Un pezzo in meno'}
        icon={isLast ? 'trash-2' : 'minus'}
        tone={isLast ? 'danger' : 'default'}
        onPress={() => list.step(id, -1)}
      />
      <PosText weight="bold" style={styles.quantity}>
        {quantity}
      </PosText>
      <PosIconButton label="Un pezzo in più" icon="plus" tone="default" onPress={() => list.step(id, 1)} />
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
}

const styles = StyleSheet.create({
  stepper: { flexDirection: 'row', alignItems: 'center' },
  quantity: { minWidth: 20, textAlign: 'center', fontVariant: ['tabular-nums'] },
  split: { marginLeft: spacing.sm, borderWidth: stroke.thin, borderColor: colors.border },
});
