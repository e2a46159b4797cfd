import { memo, useLayoutEffect, useMemo, useRef } from 'react';
import { FlatList, StyleSheet, View, type FlatListInstance } from 'react-native';
import { ZoneText } from '../register/appearance/register-appearance';
import { productsOfCategory } from '../store/catalogue/readers/products';
import type { CatalogProduct } from '../store/catalogue/records';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import type { CategoryNode } from './category-tree';
import { menuRows, type MenuRow } from './menu-rows';
import { ProductTile } from './product-tile';
import { SteadyPick } from './steady-pick';

export interface ProductGridProps {
  node: CategoryNode;
  products: readonly CatalogProduct[];
  columns: number;
  /** Why nothing can be added to the order, whatever the product. */
  offReason: string | undefined;
  onPick(productId: string): void;
}

/** The products of one category. */
export function ProductGrid({ node, products, columns, offReason, onPick }: ProductGridProps) {
  const steady = useMemo(() => new SteadyPick(onPick), [onPick]);
  const rows = useMemo(
    () => menuRows(node, columns, ({ id }) => productsOfCategory(products, id), steady.pick),
    [node, columns, products, steady],
  );
  useLayoutEffect(() => steady.tilesChanged(), [steady, rows]);

  const list = useRef<FlatListInstance>(null);
  useLayoutEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [node.category.id]);

  return (
    <ZoneText zone="products">
      <View style={styles.fill} {...steady.touches}>
        <FlatList
          ref={list}
          data={rows}
          keyExtractor={placeOf}
          renderItem={({ item }) => <Row row={item} columns={columns} offReason={offReason} />}
          extraData={offReason}
          initialNumToRender={6}
          maxToRenderPerBatch={3}
          windowSize={3}
          bounces={false}
          overScrollMode="never"
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.rows}
        />
      </View>
    </ZoneText>
  );
}

const placeOf = (_row: MenuRow, index: number) => String(index);

interface RowProps {
  row: MenuRow;
  columns: number;
  offReason: string | undefined;
}

const Row = memo(function Row({ row, columns, offReason }: RowProps) {
  if (row.kind === 'title') return <PosText weight="medium">{row.title}</PosText>;
  return (
    <View style={styles.row}>
      {Array.from({ length: columns }, (_, place) => {
        const cell = row.cells[place];
        return cell ? (
          <ProductTile key={place} cell={cell} offReason={offReason} />
        ) : (
          <View key={place} style={styles.fill} />
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  rows: { gap: spacing.sm, padding: spacing.sm },
  row: { flexDirection: 'row', gap: spacing.sm },
});
