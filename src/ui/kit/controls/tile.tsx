import type { ReactNode } from 'react';
import { StyleSheet, type StyleProp, type ViewProps, type ViewStyle } from 'react-native';
import { MIN_TARGET_DP } from '../sizes';
import { PosText } from '../text/pos-text';
import { colors, radius, shape as corners, spacing, stroke } from '../theme';
import { PosPressable } from './pos-pressable';

export type TileTone = 'neutral' | 'primary' | 'danger' | 'success' | 'info';
export type TileVariant = 'outlined' | 'soft';

export type TileProps = {
  onPress?: () => void;
  onLongPress?: () => void;
  tone?: TileTone;
  shape?: 'rounded' | 'pill';
  variant?: TileVariant;
  selected?: boolean;
  /** Why the tile is off, in a short sentence. Any text turns it off, an empty one too. */
  disabledReason?: string | null;
  /** Keeps the reason from being printed under the content. */
  reasonHidden?: boolean;
  /** Takes the taps of a tile that is off, and with them the telling of the reason. */
  onDisabledPress?: () => void;
  accessibilityLabel?: string;
  onLayout?: ViewProps['onLayout'];
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

export function Tile({
  onPress,
  onLongPress,
  tone = 'neutral',
  shape = 'rounded',
  variant = 'outlined',
  selected = false,
  disabledReason,
  reasonHidden = false,
  onDisabledPress,
  accessibilityLabel,
  onLayout,
  style,
  children,
}: TileProps) {
  const off = disabledReason != null;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected, disabled: off }}
      accessibilityHint={(onDisabledPress && disabledReason) ?? undefined}
      onPress={off ? onDisabledPress : onPress}
      onLongPress={off ? undefined : onLongPress}
      onLayout={onLayout}
      hitSlop={HALF_GAP_DP}
      style={[
        styles.tile,
        shape === 'pill' && styles.pill,
        LOOKS[variant][off ? 'off' : tone],
        selected && variant === 'outlined' && (off ? styles.selectedOff : styles.selected),
        style,
      ]}
    >
      {children}
      {disabledReason && !reasonHidden && !onDisabledPress && (
        <PosText variant="caption" tone="muted" style={styles.reason}>
          {disabledReason}
        </PosText>
      )}
    </PosPressable>
  );
}

/** Between tiles that stand in rows nothing is out of reach, also where a low screen makes them small. */
const HALF_GAP_DP = spacing.sm / 2;

const SELECTED_PADDING = spacing.sm - (stroke.thick - stroke.thin);

const styles = StyleSheet.create({
  tile: {
    minWidth: MIN_TARGET_DP,
    minHeight: MIN_TARGET_DP,
    padding: spacing.sm,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: stroke.thin,
    borderRadius: corners.tile,
  },
  pill: { borderRadius: radius.full },
  // The thicker edge takes its room from the padding, or a tap would push whatever stands around the tile.
  selected: { borderWidth: stroke.thick, padding: SELECTED_PADDING, borderColor: colors.primary },
  selectedOff: { borderWidth: stroke.thick, padding: SELECTED_PADDING },
  reason: { marginTop: spacing.xs, textAlign: 'center' },
});

const LOOKS = {
  outlined: StyleSheet.create({
    neutral: { backgroundColor: colors.surface, borderColor: colors.border },
    primary: { backgroundColor: colors.primarySoft, borderColor: colors.primary },
    danger: { backgroundColor: colors.dangerSoft, borderColor: colors.danger },
    success: { backgroundColor: colors.successSoft, borderColor: colors.success },
    info: { backgroundColor: colors.infoSoft, borderColor: colors.info },
    off: { backgroundColor: colors.surface, borderColor: colors.border },
  }),
  soft: StyleSheet.create({
    neutral: { backgroundColor: colors.surfaceSoft, borderColor: 'transparent' },
    primary: { backgroundColor: colors.primarySoft, borderColor: 'transparent' },
    danger: { backgroundColor: colors.dangerSoft, borderColor: 'transparent' },
    success: { backgroundColor: colors.successSoft, borderColor: 'transparent' },
    info: { backgroundColor: colors.infoSoft, borderColor: 'transparent' },
    off: { backgroundColor: colors.surfaceSoft, borderColor: 'transparent' },
  }),
};
