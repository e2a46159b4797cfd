import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  type LayoutRectangle,
  type ScrollViewInstance,
} from 'react-native';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { AlertPanelCloseProvider } from '../../../ui/alerts/close-alert-panel';
import { useMovedRowsShield } from '../../../ui/kit/double-tap-shield';
import { Cued, type ScrollPlace } from '../../../ui/kit/surfaces/cued-scroll';
import { Popover } from '../../../ui/kit/surfaces/popover';
import { spacing } from '../../../ui/kit/theme';
import { useFrontRoute } from '../../../ui/navigation/front-route';
import { AlertRow } from './alert-row';
import { panelPlace, type Rectangle } from './panel-place';

interface AlertPanelProps {
  entries: readonly AlertEntry[];
  anchor: Rectangle;
  expandedId: string | null;
  onExpand: (id: string | null) => void;
  onClose: () => void;
}

export function AlertPanel({ entries, anchor, expandedId, onExpand, onClose }: AlertPanelProps) {
  const place = panelPlace(anchor, useWindowDimensions());
  const { locked } = useTillAccounts();
  useCloseOnLeave(onClose);
  const shieldOf = useMovedRowsShield(entries.map(({ id }) => id));
  const scroll = useRef<ScrollViewInstance>(null);
  const justOpened = useRef<string | null>(null);
  /** What somebody opens at the edge would open out of sight. */
  const show = (id: string, { y, height }: LayoutRectangle, { offset, room }: ScrollPlace) => {
    if (justOpened.current !== id) return;
    justOpened.current = null;
    const showsEnd = y + height + spacing.md - room;
    scroll.current?.scrollTo({ y: Math.min(y - spacing.md, Math.max(offset, showsEnd)) });
  };
  return (
    <Popover
      // Its buttons settle money: a till that locks itself keeps them from whoever passes by.
      visible={!locked}
      label="Avvisi"
      closeLabel="Chiudi gli avvisi"
      onClose={onClose}
      style={place}
    >
      <Cued style={styles.list}>
        {(heard, seen) => (
          <ScrollView ref={scroll} contentContainerStyle={styles.rows} {...heard}>
            <AlertPanelCloseProvider value={onClose}>
              {entries.map((entry) => {
                const expanded = entry.id === expandedId;
                return (
                  <AlertRow
                    key={entry.id}
                    entry={entry}
                    expanded={expanded}
                    moved={shieldOf(entry.id)}
                    onLayout={({ nativeEvent }) => show(entry.id, nativeEvent.layout, seen)}
                    onToggle={() => {
                      justOpened.current = expanded ? null : entry.id;
                      onExpand(expanded ? null : entry.id);
                    }}
                  />
                );
              })}
            </AlertPanelCloseProvider>
          </ScrollView>
        )}
      </Cued>
    </Popover>
  );
}

/** An incoming call may bring another page to the front. */
function useCloseOnLeave(onClose: () => void): void {
  const front = useFrontRoute();
  const [openedOn] = useState(front);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (front !== openedOn) close();
  }, [front, openedOn]);
}

const styles = StyleSheet.create({
  list: { flexShrink: 1 },
  rows: { gap: spacing.sm, padding: spacing.md },
});
