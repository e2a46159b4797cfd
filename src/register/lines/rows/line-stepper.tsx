import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import type { RowHost } from './row-host';

interface LineStepperProps {
  id: string;
  name: string;
  quantity: number;
  list: RowHost;
}

/** It comes up under the finger that has just selected the line: the second half of a double tap was not meant for it. */
const SETTLING_MS = 350;

/** One piece more, one less, or one apart. */
export function LineStepper({ id, name, quantity, list }: LineStepperProps) {
  const [settledAt] = useState(() => Date.now() + SETTLING_MS);
  const whenSettled = (act: () => void) => () => {
    if (Date.now() >= settledAt) act();
  };
  const isLast = quantity === 1;
  return (
    <View style={styles.stepper}>
      <PosIconButton
        label={isLast ? `Togli ${name}` : 'Un pezzo in meno'}
        icon={isLast ? 'trash-2' : 'minus'}
        tone={isLast ? 'danger' : 'default'}
        onPress={whenSettled(() => list.step(id, -1))}
      />
      <PosText weight="bold" style={styles.quantity}>
        {quantity}
      </PosText>
      <PosIconButton
        label="Un pezzo in più"
        icon="plus"
        tone="default"
        onPress={whenSettled(() => list.step(id, 1))}
      />
      {list.canSplit(id) && (
        <PosIconButton
          label="Separa una"
          icon="split"
          tone="default"
          onPress={whenSettled(() => list.split(id))}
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
