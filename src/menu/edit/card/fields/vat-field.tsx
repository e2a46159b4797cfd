import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { CatalogVatRate } from '../../../../store/catalogue/records';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { Field } from '../../../../ui/kit/forms/field';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../../ui/kit/theme';
import { ChoiceTiles } from './choice-tiles';

interface VatFieldProps {
  rates: readonly CatalogVatRate[];
  percent: number | null;
  /** Why the till chose none by itself. */
  notice: string | null;
  onChoose(percent: number): void;
}

export function VatField({ rates, percent, notice, onChoose }: VatFieldProps) {
  const [explained, explain] = useState(false);
  const why = percent === null ? notice : null;
  const toggle = () => explain(!explained);
  return (
    <Field
      label="IVA"
      tone="muted"
      aside={why && <PosIconButton icon="info" label="Perché nessuna IVA è selezionata" onPress={toggle} />}
    >
      {why && explained && (
        <PosPressable onPress={toggle} style={styles.bubble}>
          <PosText variant="caption">{why}</PosText>
        </PosPressable>
      )}
      <ChoiceTiles
        choices={rates.map(({ basisPoints, label }) => ({ value: basisPoints / 100, label }))}
        chosen={percent}
        onChoose={onChoose}
      />
    </Field>
  );
}

const styles = StyleSheet.create({
  bubble: { padding: spacing.sm, borderRadius: shape.tile, backgroundColor: colors.infoSoft },
});
