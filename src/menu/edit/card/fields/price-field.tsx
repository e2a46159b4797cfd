import { useState, type Ref } from 'react';
import { StyleSheet, View, type TextInputInstance } from 'react-native';
import type { SalesChannel } from '../../../../api/schema-enums';
import { otherSideCents, type PriceSide } from '../../../../domain/money/catalogue-price';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Field } from '../../../../ui/kit/forms/field';
import { Row } from '../../../../ui/kit/layout/row';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, fontSize, line, spacing } from '../../../../ui/kit/theme';
import { checkPrice } from '../../rules/checks';
import { priceCentsText, priceLabelOf } from '../../rules/prices';
import type { ItemFields } from '../item-fields';
import { ChoiceTiles } from './choice-tiles';

const SIDES: readonly { value: PriceSide; label: string }[] = [
  { value: 'net', label: 'IVA esclusa' },
  { value: 'gross', label: 'IVA inclusa' },
];
const OTHER_SIDE: Record<PriceSide, string> = { net: 'IVA inclusa', gross: 'IVA esclusa' };

interface PriceFieldProps extends Pick<ItemFields, 'priceText' | 'side' | 'vatPercent'> {
  channel: SalesChannel;
  ref: Ref<TextInputInstance>;
  onChange(price: { priceText: string; side: PriceSide }): void;
  onSubmit(): void;
  /** What the cloud didn't tell, and the price can't be saved without. */
  unread: { what: string; readAgain(): void } | null;
}

export function PriceField({ channel, ref, onSubmit, unread, ...price }: PriceFieldProps) {
  const { priceText, side, vatPercent, onChange } = price;
  const [focused, setFocused] = useState(false);
  const typed = checkPrice(priceText);
  const isWrong = priceText.trim() !== '' && !typed.ok;
  const label = priceLabelOf(channel);
  return (
    <Field label={label} tone="muted" style={styles.field}>
      <View>
        <PosTextInput
          ref={ref}
          accessibilityLabel={label}
          placeholder="0,00"
          keyboardType="decimal-pad"
          returnKeyType="done"
          value={priceText}
          onChangeText={(text) => onChange({ priceText: text, side })}
          onSubmitEditing={onSubmit}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[styles.input, focused && styles.focused, isWrong && styles.wrong]}
        />
        <PosText tone="muted" style={styles.euro}>
          €
        </PosText>
      </View>
      <ChoiceTiles choices={SIDES} chosen={side} onChoose={(next) => onChange({ priceText, side: next })} />
      {unread && (
        <Row center wrap>
          <PosText variant="caption" tone="danger">
            {unread.what}
          </PosText>
          <PosButton label="Riprova" variant="outlined" color="neutral" onPress={unread.readAgain} />
        </Row>
      )}
      {typed.ok && vatPercent !== null && (
        <PosText variant="caption" tone="muted">
          {`${OTHER_SIDE[side]}: € ${priceCentsText(otherSideCents(typed.value, side, vatPercent))}`}
        </PosText>
      )}
    </Field>
  );
}

const styles = StyleSheet.create({
  field: { maxWidth: '100%' },
  input: { minWidth: 3 * MIN_TARGET_DP + spacing.md, textAlign: 'right' },
  euro: {
    position: 'absolute',
    left: spacing.md,
    top: (MIN_TARGET_DP - line(fontSize.body)) / 2,
    pointerEvents: 'none',
  },
  focused: { borderColor: colors.primary },
  wrong: { borderColor: colors.danger },
});
