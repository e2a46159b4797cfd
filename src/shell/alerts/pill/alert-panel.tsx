import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { AlertPanelCloseProvider } from '../../../ui/alerts/close-alert-panel';
import { useMovedRowsShield } from '../../../ui/kit/double-tap-shield';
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
  return (
    <Popover
      // Its buttons settle money: a till that locks itself keeps them from whoever passes by.
      visible={!locked}
      label="Avvisi"
      closeLabel="Chiudi gli avvisi"
      onClose={onClose}
      style={place}
    >
      <ScrollView contentContainerStyle={styles.rows}>
        <AlertPanelCloseProvider value={onClose}>
          {entries.map((entry) => {
            const expanded = entry.id === expandedId;
            return (
              <AlertRow
                key={entry.id}
                entry={entry}
                expanded={expanded}
                moved={shieldOf(entry.id)}
                onToggle={() => onExpand(expanded ? null : entry.id)}
              />
            );
          })}
        </AlertPanelCloseProvider>
      </ScrollView>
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

const styles = StyleSheet.create({ rows: { gap: spacing.sm, padding: spacing.md } });
