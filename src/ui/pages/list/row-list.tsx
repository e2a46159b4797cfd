import type { ReactElement } from 'react';
import { FlatList, RefreshControl } from 'react-native';
import { colors } from '../../kit/theme';

export interface RowListProps<Item> {
  data: readonly Item[];
  keyExtractor: (item: Item) => string;
  renderRow: (item: Item, index: number) => ReactElement;
  /** Whatever the rows depend on besides their item. */
  extraData?: unknown;
  foot?: ReactElement;
  onEndReached?: () => void;
  refreshing?: boolean;
  onRefresh?: () => void;
}

export function RowList<Item>({ data, keyExtractor, renderRow, extraData, foot, onEndReached, refreshing = false, onRefresh }: RowListProps<Item>) {
  return (
    <FlatList
      data={data as Item[]}
      keyExtractor={keyExtractor}
      renderItem={({ item, index }) => renderRow(item, index)}
      extraData={extraData}
      ListFooterComponent={foot}
      keyboardShouldPersistTaps="handled"
      onEndReached={onEndReached}
      refreshControl={
        onRefresh && <RefreshControl colors={[colors.primary]} refreshing={refreshing} onRefresh={onRefresh} />
      }
    />
  );
}
