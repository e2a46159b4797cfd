import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { colors, radius, spacing } from '../../../../ui/kit/theme';
import { CATALOG_COLORS } from '../../rules/checks';
import { Field } from './field';

interface ColorFieldProps {
  color: string | null;
  onChoose(color: string): void;
}

export const ColorField = ({ color, onChoose }: ColorFieldProps) => (
  <Field caption="Colore">
    <View style={styles.swatches}>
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
    </View>
  </Field>
);

const styles = StyleSheet.create({
  swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  swatch: {
    width: MIN_TARGET_DP,
    height: MIN_TARGET_DP,
    borderWidth: 4,
    borderColor: colors.surface,
    borderRadius: radius.full,
  },
  selected: { borderColor: colors.ink },
});
