import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';

interface SelectFieldProps {
  /** Null shows the placeholder. */
  value: string | null;
  placeholder?: string;
  onPress: () => void;
  disabled?: boolean;
  accessibilityLabel: string;
}

/** What was chosen. A tap opens the choice. */
export function SelectField({
  value,
  placeholder = '',
  onPress,
  disabled = false,
  accessibilityLabel,
}: SelectFieldProps) {
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      disabled={disabled}
      onPress={onPress}
      style={styles.box}
    >
      <PosText tone={value === null ? 'muted' : 'default'} numberOfLines={1} style={styles.value}>
        {value ?? placeholder}
      </PosText>
      <PosIcon name="chevron-down" tone="muted" />
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: MIN_TARGET_DP,
    paddingHorizontal: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.field,
    backgroundColor: colors.surface,
  },
  value: { flex: 1 },
});
