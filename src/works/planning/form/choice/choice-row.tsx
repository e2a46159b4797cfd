import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../../ui/kit/theme';

interface ChoiceRowProps {
  title: string;
  hint?: string | null;
  onPress: () => void;
}

/** One of the things that a dialog lets choose. */
export const ChoiceRow = ({ title, hint, onPress }: ChoiceRowProps) => (
  <PosPressable accessibilityRole="button" accessibilityLabel={title} onPress={onPress} style={styles.row}>
    <PosText weight="medium">{title}</PosText>
    {hint && (
      <PosText variant="caption" tone="muted">
        {hint}
      </PosText>
    )}
  </PosPressable>
);

const styles = StyleSheet.create({
  row: {
    minHeight: MIN_TARGET_DP,
    justifyContent: 'center',
    paddingVertical: spacing.sm,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairline,
  },
});
