import { ScrollView, StyleSheet } from 'react-native';
import type { CatalogVatRate } from '../../store/catalogue/records';
import { Tile } from '../../ui/kit/controls/tile';
import { Field } from '../../ui/kit/forms/field';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';

export interface VatRateChoiceProps {
  rates: readonly CatalogVatRate[];
  /** Basis points. */
  chosen: number;
  onChoose(basisPoints: number): void;
}

export function VatRateChoice({ rates, chosen, onChoose }: VatRateChoiceProps) {
  return (
    <Field label="Aliquota IVA">
      {rates.length === 0 && (
        <PosText variant="caption" tone="muted">
          Le aliquote di questa sede non sono ancora arrivate su questa cassa: la riga parte con quella del listino.
        </PosText>
      )}
      <ScrollView horizontal keyboardShouldPersistTaps="handled" contentContainerStyle={styles.rates}>
        {rates.map(({ basisPoints, label }) => {
          const selected = basisPoints === chosen;
          return (
            <Tile
              key={basisPoints}
              tone={selected ? 'primary' : 'neutral'}
              selected={selected}
              onPress={() => onChoose(basisPoints)}
            >
              <PosText weight={selected ? 'medium' : 'regular'}>{label}</PosText>
            </Tile>
          );
        })}
      </ScrollView>
    </Field>
  );
}

const styles = StyleSheet.create({ rates: { gap: spacing.sm } });
