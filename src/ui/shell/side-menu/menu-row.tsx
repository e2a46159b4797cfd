import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../kit/sizes';
import type { IconName } from '../../kit/text/icon-glyphs';
import { PosIcon } from '../../kit/text/pos-icon';
import { PosText } from '../../kit/text/pos-text';
import { colors, floatRadius, spacing } from '../../kit/theme';

export interface MenuRowProps {
  label: string;
  icon: IconName;
  /** Where the operator is now. */
  active: boolean;
  /** A row without one is off. */
  onPress?: () => void;
  reason?: string | null;
}

export function MenuRow({ label, icon, active, onPress, reason }: MenuRowProps) {
  const off = onPress === undefined;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityHint={reason ?? undefined}
      accessibilityState={{ selected: active }}
      disabled={off}
      onPress={onPress}
      style={[styles.row, active && styles.active]}
    >
      <PosIcon name={icon} size="title" tone={off ? 'disabled' : active ? 'menuActive' : 'menuText'} />
      <View style={styles.texts}>
        <PosText
          numberOfLines={1}
          weight={active ? 'bold' : 'medium'}
          tone={off ? 'disabled' : 'default'}
          style={!off && (active ? styles.activeLabel : styles.label)}
        >
          {label}
        </PosText>
        {reason ? (
          <PosText numberOfLines={2} variant="caption" tone="muted">
            {reason}
          </PosText>
        ) : null}
      </View>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: MIN_TARGET_DP,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.xs,
    borderRadius: floatRadius.row,
  },
  active: { backgroundColor: colors.menuActive },
  texts: { flex: 1 },
  label: { color: colors.menuText },
  activeLabel: { color: colors.menuActiveText },
});
