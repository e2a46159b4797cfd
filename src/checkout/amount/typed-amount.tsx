import { memo, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { PosDigitPad, type DigitKey } from '../../ui/kit/controls/pos-digit-pad';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import type { AmountStepProps } from './amount-step';
import { amountTextAfterKey } from './amount-text';

/** Its twelve keys stay as they are while the amount grows. */
const Pad = memo(PosDigitPad);

/** An amount that the guest names, typed on the pad or on a keyboard that is plugged in. */
export function TypedAmount({ view, onEdit }: AmountStepProps) {
  const isPhone = useIsPhone();
  const onKey = useCallback(
    (key: DigitKey) => onEdit(({ amountInput }) => ({ amountInput: amountTextAfterKey(amountInput, key) })),
    [onEdit],
  );
  return (
    <View style={[styles.typed, isPhone && styles.dense]}>
      <View style={styles.field}>
        {!isPhone && <PosText variant="caption">Cifra (€)</PosText>}
        <PosTextInput
          accessibilityLabel="Cifra (€)"
          placeholder="0,00"
          autoFocus
          // The pad takes the soft keyboard's place.
          inputMode="none"
          value={view.values.amountInput}
          onChangeText={(amountInput) => onEdit(() => ({ amountInput }))}
        />
        <PosText variant="caption">
          {`Al massimo ${formatCents(view.bill.remainingCents)}: è quello che resta su questo ordine.`}
        </PosText>
      </View>
      <Pad compact={isPhone} onKey={onKey} />
    </View>
  );
}

const styles = StyleSheet.create({
  typed: { gap: spacing.md },
  // All of the pad has to show on the smallest handheld.
  dense: { gap: spacing.sm },
  field: { gap: spacing.xs },
});
