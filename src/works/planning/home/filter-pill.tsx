import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing, stroke } from '../../../ui/kit/theme';

interface FilterPillProps {
  label: string;
  /** Something is left out of what is shown. */
  active: boolean;
  onPress: () => void;
}

export function FilterPill({ label, active, onPress }: FilterPillProps) {
  const tone = active ? 'onAccent' : 'default';
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected: active }}
      onPress={onPress}
      style={[styles.pill, active && styles.active]}
    >
      <PosText weight="medium" tone={tone} numberOfLines={1}>
        {label}
      </PosText>
      <PosIcon name="chevron-down" tone={tone} />
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    height: MIN_TARGET_DP,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: radius.full,
    backgroundColor: colors.surface,
  },
  active: { borderColor: colors.primary, backgroundColor: colors.primary },
});
