import { useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View, type ViewInstance } from 'react-native';
import { chooseAlertPill, type AlertEntry, type ChosenAlert } from '../../../ui/alerts/alert-entry';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, fontSize, line, radius, spacing } from '../../../ui/kit/theme';
import { AlertPanel } from './alert-panel';
import { expandedRow } from './expanded-row';
import type { Rectangle } from './panel-place';

/** In a narrower window the label would leave no room for the title of the page. */
const LABEL_MIN_WINDOW_DP = 700;

const LOOK = {
  warning: { fill: colors.warningSoft, ink: colors.warningDeep, tone: 'warningDeep' },
  danger: { fill: colors.alertWash, ink: colors.alertText, tone: 'alertText' },
} as const satisfies Record<AlertEntry['severity'], object>;

/** Everything that needs the operator's eye, in one place of the app bar; nothing while all is well. */
export function AlertPill({ entries }: { entries: readonly AlertEntry[] }) {
  const { width: windowWidth } = useWindowDimensions();
  const [anchor, setAnchor] = useState<Rectangle | null>(null);
  const [lastExpanded, setExpandedId] = useState<string | null>(null);
  const expandedId = anchor ? expandedRow(entries, lastExpanded) : lastExpanded;
  if (expandedId !== lastExpanded) setExpandedId(expandedId);
  const pill = useRef<ViewInstance>(null);

  const chosen = chooseAlertPill(entries);
  // An empty panel would stand between the next tap and the page.
  if (!chosen && anchor) setAnchor(null);
  if (!chosen) return null;
  const open = () => pill.current?.measureInWindow((x, y, width, height) => setAnchor({ x, y, width, height }));
  return (
    <>
      <View ref={pill} collapsable={false} style={{ maxWidth: windowWidth / 2 }}>
        <Pill {...chosen} compact={windowWidth < LABEL_MIN_WINDOW_DP} onPress={open} />
      </View>
      {anchor && (
        <AlertPanel
          entries={entries}
          anchor={anchor}
          expandedId={expandedId}
          onExpand={setExpandedId}
          onClose={() => setAnchor(null)}
        />
      )}
    </>
  );
}

function Pill({ lead, extra, compact, onPress }: ChosenAlert & { compact: boolean; onPress: () => void }) {
  const { fill, ink, tone } = LOOK[lead.severity];
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={`Avvisi: ${lead.label}${extra > 0 ? `, più altri ${extra}` : ''}`}
      onPress={onPress}
      hitSlop={spacing.xs}
      style={[styles.pill, { backgroundColor: fill }]}
    >
      <PosIcon name={lead.icon} tone={tone} size="title" />
      {!compact && (
        <PosText weight="bold" numberOfLines={1} style={[styles.label, { color: ink }]}>
          {lead.label}
        </PosText>
      )}
      {extra > 0 ? (
        <View style={[styles.badge, { backgroundColor: ink }]}>
          <PosText tone="onAccent" weight="bold" style={styles.count}>{`+${extra}`}</PosText>
        </View>
      ) : (
        !compact && <PosIcon name="chevron-down" tone={tone} size="title" />
      )}
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    height: MIN_TARGET_DP - 2 * spacing.xs,
    paddingHorizontal: spacing.md,
    borderRadius: radius.full,
  },
  label: { flexShrink: 1, fontSize: fontSize.small, lineHeight: line(fontSize.small) },
  badge: {
    minWidth: 24,
    height: 24,
    paddingHorizontal: spacing.xs,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
  },
  count: { fontSize: fontSize.badge, lineHeight: line(fontSize.badge) },
});
