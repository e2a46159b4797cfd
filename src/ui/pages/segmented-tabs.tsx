import { ScrollView, StyleSheet } from 'react-native';
import { PosPressable } from '../kit/controls/pos-pressable';
import { useIsPhone } from '../kit/screen-class';
import { MIN_TARGET_DP } from '../kit/sizes';
import { PosText } from '../kit/text/pos-text';
import { colors, fontSize, line, shape, spacing, stroke } from '../kit/theme';

export interface Tab {
  id: string;
  label: string;
  count?: number;
}

interface SegmentedTabsProps {
  tabs: readonly Tab[];
  value: string;
  /** Called for the selected tab too. */
  onChange: (id: string) => void;
  /** Stretches over the whole width. */
  fill?: boolean;
}

export function SegmentedTabs({ tabs, value, onChange, fill = false }: SegmentedTabsProps) {
  const compact = useIsPhone() || fill;
  return (
    <ScrollView
      horizontal
      accessibilityRole="tablist"
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={[styles.scroller, fill && styles.wide]}
      contentContainerStyle={[styles.track, fill && styles.filled]}
    >
      {tabs.map(({ id, label, count }) => {
        const selected = id === value;
        return (
          <PosPressable
            key={id}
            accessibilityRole="tab"
            accessibilityLabel={count === undefined ? label : `${label} ${count}`}
            accessibilityState={{ selected }}
            onPress={() => onChange(id)}
            style={[styles.segment, compact && styles.compact, fill && styles.share, selected && styles.selected]}
          >
            <PosText
              weight={selected ? 'medium' : 'regular'}
              numberOfLines={1}
              style={compact ? styles.compactLabel : undefined}
            >
              {label}
              {count !== undefined && (
                <PosText tone="muted" style={compact ? styles.compactLabel : undefined}>{` ${count}`}</PosText>
              )}
            </PosText>
          </PosPressable>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  scroller: { flexGrow: 0, flexShrink: 1 },
  wide: { width: '100%' },
  track: { borderRadius: shape.tile, backgroundColor: colors.surfaceSoft },
  filled: { minWidth: '100%' },
  segment: {
    minHeight: MIN_TARGET_DP,
    paddingHorizontal: spacing.md,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: stroke.thin,
    borderColor: 'transparent',
    borderRadius: shape.tile,
  },
  compact: { paddingHorizontal: spacing.sm },
  // Of the room that the labels leave: in a quarter of a phone «Settimana» would be cut.
  share: { flexGrow: 1 },
  selected: { borderColor: colors.hairline, backgroundColor: colors.surface },
  compactLabel: { fontSize: fontSize.small, lineHeight: line(fontSize.small) },
});
