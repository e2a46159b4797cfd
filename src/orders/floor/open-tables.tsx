import { memo } from 'react';
import { FlatList, StyleSheet, View, type ViewStyle } from 'react-native';
import { counted } from '../../domain/counted';
import { joined } from '../../domain/joined';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing, stroke } from '../../ui/kit/theme';
import type { CancelTarget } from '../cancel/cancel-question';
import { elapsedText } from '../elapsed-text';
import type { FloorData } from './floor-data';
import { openTableRows, type OpenTableRow } from './open-table-rows';

export interface OpenTablesProps {
  floor: FloorData;
  onOpen: (orderId: string) => void;
  /** Asks whether the order is to be canceled. */
  onLongPress?: (target: CancelTarget) => void;
}

/** The orders that sit on tables, the longest open one first. */
export function OpenTables({ floor, onOpen, onLongPress }: OpenTablesProps) {
  const rows = openTableRows(floor);
  const shieldOf = useMovedRowsShield(rows.map(({ orderId }) => orderId));
  const dueCents = rows.reduce((sum, { remainingCents }) => sum + remainingCents, 0);
  return (
    <View style={styles.column}>
      <View style={styles.head}>
        <PosText weight="bold">Tavoli aperti</PosText>
        <PosText tone="muted">{`${rows.length} · ${formatEuro(dueCents)}`}</PosText>
      </View>
      <FlatList
        data={rows}
        keyExtractor={({ orderId }) => orderId}
        renderItem={({ item: { openedAt, ...row } }) => (
          <Row
            {...row}
            openFor={elapsedText(openedAt, floor.readAt)}
            shield={shieldOf(row.orderId)}
            onOpen={onOpen}
            onLongPress={onLongPress}
          />
        )}
        initialNumToRender={12}
        windowSize={3}
        ListEmptyComponent={
          <PosText variant="caption" tone="muted" style={styles.nothing}>
            Nessun tavolo aperto.
          </PosText>
        }
      />
    </View>
  );
}

interface RowProps extends Omit<OpenTableRow, 'openedAt'>, Pick<OpenTablesProps, 'onOpen' | 'onLongPress'> {
  openFor: string | null;
  shield: ViewStyle | undefined;
}

/** Drawn again only for what it shows. */
const Row = memo(function Row({ orderId, tableName, tone, people, openFor, onOpen, onLongPress, ...row }: RowProps) {
  const covers = people > 0 && counted(people, 'coperto', 'coperti');
  return (
    <PosPressable
      accessibilityRole="button"
      onPress={() => onOpen(orderId)}
      onLongPress={onLongPress && (() => onLongPress({ id: orderId, title: tableName }))}
      style={[styles.row, row.shield]}
    >
      <View style={[styles.dot, tone === 'paying' && styles.paying]} />
      <View style={styles.table}>
        <PosText weight="medium" numberOfLines={1}>
          {tableName}
        </PosText>
        <PosText variant="caption" tone="muted" numberOfLines={1}>
          {joined(' · ', covers, openFor)}
        </PosText>
      </View>
      <PosText weight="medium">{formatEuro(row.remainingCents)}</PosText>
    </PosPressable>
  );
});

const DOT_DP = 10;

const styles = StyleSheet.create({
  column: { flex: 1 },
  head: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.sm, padding: spacing.md },
  nothing: { paddingHorizontal: spacing.md },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: MIN_TARGET_DP,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairlineSoft,
  },
  dot: { width: DOT_DP, height: DOT_DP, borderRadius: radius.full, backgroundColor: colors.primary },
  paying: { backgroundColor: colors.tableBilling },
  table: { flex: 1 },
});
