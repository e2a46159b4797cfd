import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { Field } from '../../../../ui/kit/forms/field';
import { Row } from '../../../../ui/kit/layout/row';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { colors, radius } from '../../../../ui/kit/theme';
import { CATALOG_COLORS } from '../../rules/checks';

interface ColorFieldProps {
  color: string | null;
  onChoose(color: string): void;
}

export const ColorField = ({ color, onChoose }: ColorFieldProps) => (
  <Field label="Colore" tone="muted">
    <Row wrap>
      {CATALOG_COLORS.map((swatch) => {
        const selected = color?.toUpperCase() === swatch;
        return (
          <PosPressable
            key={swatch}
            accessibilityRole="button"
            accessibilityLabel={`Colore ${swatch}`}
            accessibilityState={{ selected }}
            onPress={() => onChoose(swatch)}
            style={[styles.swatch, { backgroundColor: swatch }, selected && styles.selected]}
          />
        );
      })}
    </Row>
  </Field>
);

const styles = StyleSheet.create({
  swatch: {
    width: MIN_TARGET_DP,
    height: MIN_TARGET_DP,
    borderWidth: 4,
    borderColor: colors.surface,
    borderRadius: radius.full,
  },
  selected: { borderColor: colors.ink },
});
