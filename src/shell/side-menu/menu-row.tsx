import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { MenuVoice } from '../../accounts/access/side-menu-voices';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, floatRadius, spacing } from '../../ui/kit/theme';

interface MenuRowProps {
  voice: MenuVoice;
  label: string;
  /** Where the operator is now. */
  active: boolean;
  /** Why the row is off. */
  reason: string | null;
  onPress: (voice: MenuVoice) => void;
}

/** Memoised: the menu is read again whenever it opens, and few of its rows have changed. */
export const MenuRow = memo(function MenuRow({ voice, label, active, reason, onPress }: MenuRowProps) {
  const look = reason ? LOOKS.off : active ? LOOKS.active : LOOKS.idle;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityHint={reason ?? undefined}
      accessibilityState={{ selected: active }}
      disabled={reason !== null}
      onPress={() => onPress(voice)}
      style={[styles.row, active && styles.active]}
    >
      <PosIcon name={voice.glyph} size="title" tone={look.icon} />
      <View style={styles.texts}>
        <PosText numberOfLines={1} weight={active ? 'bold' : 'medium'} style={look.label}>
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
});

const LOOKS = {
  active: { icon: 'menuActive', label: { color: colors.menuActiveText } },
  idle: { icon: 'menuText', label: { color: colors.menuText } },
  off: { icon: 'disabled', label: { color: colors.settled } },
} as const;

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
});
