import { StyleSheet, View } from 'react-native';
import { amountTextAfterKey } from '../../checkout/amount/amount-text';
import { PosDigitPad } from '../../ui/kit/controls/pos-digit-pad';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';

export interface PriceFieldProps {
  autoFocus: boolean;
  value: string;
  onEdit(edit: (before: string) => string): void;
}

export const PriceField = ({ autoFocus, value, onEdit }: PriceFieldProps) => (
  <View style={styles.field}>
    <PosText variant="caption">Prezzo (€)</PosText>
    <PosTextInput
      accessibilityLabel="Prezzo (€)"
      placeholder="0,00"
      autoFocus={autoFocus}
      // The pad takes the soft keyboard's place.
      inputMode="none"
      value={value}
      onChangeText={(text) => onEdit(() => text)}
    />
  </View>
);

export const PricePad = ({ onEdit }: Pick<PriceFieldProps, 'onEdit'>) => (
  <PosDigitPad compact={useIsPhone()} onKey={(key) => onEdit((before) => amountTextAfterKey(before, key))} />
);

const styles = StyleSheet.create({ field: { gap: spacing.xs } });
