import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, floatRadius, spacing, stroke } from '../../../ui/kit/theme';

interface AlertRowProps extends Pick<ViewProps, 'onLayout'> {
  entry: AlertEntry;
  expanded: boolean;
  onToggle: () => void;
  /** Keeps taps off a row that has just come under the finger by itself. */
  moved: ViewStyle | undefined;
}

export function AlertRow({ entry, expanded, onToggle, moved, onLayout }: AlertRowProps) {
  const { label, icon, severity, detail } = entry;
  return (
    <View onLayout={onLayout} style={[styles.row, moved]}>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityState={{ expanded }}
        onPress={onToggle}
        style={styles.header}
      >
        <PosIcon name={icon} tone={severity} size="title" />
        <PosText weight="medium" style={styles.label}>
          {label}
        </PosText>
        <PosIcon name={expanded ? 'chevron-up' : 'chevron-down'} tone="muted" size="title" />
      </PosPressable>
      {expanded && <View style={styles.body}>{detail}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { borderWidth: stroke.thin, borderColor: colors.hairline, borderRadius: floatRadius.row },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: MIN_TARGET_DP,
    padding: spacing.sm,
    paddingHorizontal: spacing.md,
    borderRadius: floatRadius.row,
  },
  label: { flex: 1 },
  body: {
    alignItems: 'flex-start',
    gap: spacing.md,
    padding: spacing.md,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
  },
});
