import { memo, useState, type ReactElement } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { colors } from '../../kit/theme';
import { useListRowHeight } from './list-row-height';

export interface RowListProps<Item> {
  data: readonly Item[];
  keyExtractor: (item: Item) => string;
  /** Answers a `ListRow`. */
  renderRow: (item: Item, index: number) => ReactElement;
  /** Whatever the rows depend on besides their item. */
  extraData?: unknown;
  foot?: ReactElement;
  onEndReached?: () => void;
  refreshing?: boolean;
  onRefresh?: () => void;
}

export function RowList<Item>({ data, renderRow, extraData, foot, refreshing = false, onRefresh }: RowListProps<Item>) {
  const rowHeight = useListRowHeight();
  const [height, setHeight] = useState(0);
  const [{ top, down }, setPlace] = useState({ top: 0, down: true });

  const perScreen = Math.ceil(height / rowHeight) + 1;
  const views = Math.min(data.length, 2 * perScreen);
  const first = Math.max(0, Math.min(down ? top - 1 : top + 1 + perScreen - views, data.length - views));
  const rows = Array.from({ length: views }, (_, index) => first + index);

  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={1}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      onScroll={({ nativeEvent }) => {
        const now = Math.floor(nativeEvent.contentOffset.y / rowHeight);
        setPlace((before) => (now === before.top ? before : { top: now, down: now > before.top }));
      }}
      refreshControl={
        onRefresh && <RefreshControl colors={[colors.primary]} refreshing={refreshing} onRefresh={onRefresh} />
      }
    >
      <View style={{ height: data.length * rowHeight }}>
        {rows.map((index) => (
          <RowView key={index % views} {...{ item: data[index]!, index, rowHeight, renderRow, extraData }} />
        ))}
      </View>
      {foot}
    </ScrollView>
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

const styles = StyleSheet.create({ row: { position: 'absolute', left: 0, right: 0 } });
