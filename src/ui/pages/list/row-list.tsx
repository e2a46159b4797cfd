import { memo, useEffect, useEffectEvent, useState, type ReactElement } from 'react';
import { RefreshControl, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { LIST_LEAD_DP } from '../../kit/sizes';
import { colors, shape, spacing } from '../../kit/theme';
import { useListRowHeight } from './list-row-height';

export interface RowListProps<Item> {
  data: readonly Item[];
  keyExtractor: (item: Item) => string;
  /** Answers a `ListRow`. */
  renderRow: (item: Item, index: number) => ReactElement;
  /** Whatever the rows depend on besides their item. */
  extraData?: unknown;
  foot?: ReactElement;
  /** Less than a screen is left below. */
  onEndReached?: () => void;
  refreshing?: boolean;
  onRefresh?: () => void;
}

export function RowList<Item>({ data, renderRow, extraData, foot, onEndReached, refreshing = false, onRefresh }: RowListProps<Item>) {
  const rowHeight = useListRowHeight();
  const perScreen = Math.ceil(useWindowDimensions().height / rowHeight);
  const [{ top, down }, setPlace] = useState({ top: 0, down: true });

  // Most of the rows that nobody sees yet lie where the thumb is heading.
  const views = Math.min(data.length, Math.ceil(1.5 * perScreen) + 1);
  const first = Math.max(0, Math.min(down ? top - 1 : top + 1 + perScreen - views, data.length - views));

  return (
    <View style={styles.list}>
      <View style={StyleSheet.absoluteFill}>
        {Array.from({ length: perScreen }, (_, index) => (
          <View key={index} style={[styles.ghost, { height: rowHeight }]}><View style={styles.ghostLead} /></View>
        ))}
      </View>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={1}
        onScroll={({ nativeEvent }) => {
          const now = Math.floor(nativeEvent.contentOffset.y / rowHeight);
          setPlace((before) => (now === before.top ? before : { top: now, down: now > before.top }));
        }}
        refreshControl={
          onRefresh && <RefreshControl colors={[colors.primary]} refreshing={refreshing} onRefresh={onRefresh} />
        }
        contentContainerStyle={styles.content}
      >
        <View style={{ height: data.length * rowHeight }}>
          {data.slice(first, first + views).map((item, place) => (
            <RowView key={(first + place) % views} index={first + place} {...{ item, rowHeight, renderRow, extraData }} />
          ))}
        </View>
        <View style={styles.rest}>{foot}</View>
      </ScrollView>
    </View>
  );
}

type RowViewProps = {
  item: unknown;
  index: number;
  rowHeight: number;
  renderRow: (item: never, index: number) => ReactElement;
  extraData: unknown;
};

const RowView = memo(
  function RowView({ item, index, rowHeight, renderRow }: RowViewProps) {
    return <View style={[styles.row, { top: index * rowHeight, height: rowHeight }]}>{renderRow(item as never, index)}</View>;
  },
  (before, now) =>
    before.item === now.item &&
    before.index === now.index &&
    before.rowHeight === now.rowHeight &&
    before.extraData === now.extraData,
);

const styles = StyleSheet.create({
  list: { flex: 1 },
  row: { position: 'absolute', left: 0, right: 0 },
  content: { flexGrow: 1 },
  rest: { flexGrow: 1, backgroundColor: colors.surface },
  ghost: { justifyContent: 'center', paddingHorizontal: spacing.md },
  ghostLead: { width: LIST_LEAD_DP, height: LIST_LEAD_DP, borderRadius: shape.tile, backgroundColor: colors.surfaceSoft },
});
