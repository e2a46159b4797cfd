import { memo, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { PosDigitPad, type DigitKey } from '../../ui/kit/controls/pos-digit-pad';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { useIsLow, useIsPhone } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import type { AmountStepProps } from './amount-step';
import { amountTextAfterKey } from './amount-text';

/** Its twelve keys stay as they are while the amount grows. */
const Pad = memo(PosDigitPad);

/** An amount that the guest names, typed on the pad or on a keyboard that is plugged in. */
export function TypedAmount({ view, onEdit }: AmountStepProps) {
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  const onKey = useCallback(
    (key: DigitKey) => onEdit(({ amountInput }) => ({ amountInput: amountTextAfterKey(amountInput, key) })),
    [onEdit],
  );
  return (
    <View style={isPhone ? styles.stack : styles.columns}>
      <View style={[styles.field, !isPhone && styles.half]}>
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
      <Pad compact={isPhone || isLow} onKey={onKey} style={!isPhone && styles.half} />
    </View>
  );
}

const styles = StyleSheet.create({
  // All of the pad has to show on the smallest handheld, and on a low screen too.
  stack: { gap: spacing.sm },
  columns: { flexDirection: 'row', gap: spacing.md },
  half: { flex: 1 },
  field: { gap: spacing.xs },
});
