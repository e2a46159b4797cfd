import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { FlatList, PixelRatio, StyleSheet, View, type FlatListInstance } from 'react-native';
import type { SalesChannel } from '../api/schema-enums';
import { productsOfCategory } from '../store/catalogue/readers/products';
import type { CatalogCategory, CatalogProduct } from '../store/catalogue/records';
import { useMovedRowsShield } from '../ui/kit/double-tap-shield';
import { PosText } from '../ui/kit/text/pos-text';
import { scaledFontSize } from '../ui/kit/text/text-scale';
import { fontSize, spacing } from '../ui/kit/theme';
import type { CategoryNode } from './category-tree';
import { menuRows, type MenuRow } from './menu-rows';
import { SteadyPick } from './steady-pick';
import { smallerNameSize } from './tiles/name-size';
import { ProductTile, TILE_SIDES_DP } from './tiles/product-tile';
import { useZoneTextScale, ZoneText } from './tiles/register-appearance';

interface ProductGridProps {
  node: CategoryNode;
  products: readonly CatalogProduct[];
  columns: number;
  channel: SalesChannel;
  /** Why nothing can be added to the order, whatever the product. */
  offReason: string | undefined;
  onPick(productId: string): void;
  /** A product is held down, in its category. */
  onHold(product: CatalogProduct, section: CatalogCategory): void;
}

/** The products of one category. */
export function ProductGrid({ node, products, columns, channel, offReason, onPick, onHold }: ProductGridProps) {
  const steady = useMemo(() => new SteadyPick(onPick), [onPick]);
  const rows = useMemo(
    () => menuRows(node, columns, channel, ({ id }) => productsOfCategory(products, id), steady.pick, onHold),
    [node, columns, channel, products, steady, onHold],
  );
  useLayoutEffect(() => steady.tilesChanged(), [steady, rows]);
  const shieldOf = useMovedRowsShield(useMemo(() => rows.flatMap((row) => tilesOf(row, columns)), [rows, columns]));

  const [width, setWidth] = useState(Infinity);
  const tileWidth = (width - spacing.sm * (columns + 1)) / columns;
  // On a device that enlarges its texts a line holds less of them.
  const nameWidth = (tileWidth - TILE_SIDES_DP) / PixelRatio.getFontScale();
  const list = useRef<FlatListInstance>(null);
  // A list that has just been made stands at its top, and asking it to go there costs a layout of the whole page.
  const shownId = useRef(node.category.id);
  useLayoutEffect(() => {
    if (shownId.current !== node.category.id) list.current?.scrollToOffset({ offset: 0, animated: false });
    shownId.current = node.category.id;
  }, [node.category.id]);

  return (
    <ZoneText zone="products">
      <View style={styles.fill} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} {...steady.touches}>
        <FlatList
          ref={list}
          data={rows}
          keyExtractor={placeOf}
          renderItem={({ item }) => (
            <Row
              row={item}
              shieldOf={tilesOf(item, columns).some(shieldOf) ? shieldOf : undefined}
              {...{ columns, nameWidth, offReason }}
            />
          )}
          extraData={offReason}
          // Each row more is a part of the time that the register takes to open. The next ones follow at once.
          initialNumToRender={4}
          maxToRenderPerBatch={4}
          updateCellsBatchingPeriod={16}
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

/** What stands in each place of a row. */
const tilesOf = (row: MenuRow, columns: number): string[] =>
  Array.from({ length: columns }, (_, place) => (row.kind === 'title' ? row.title : (row.cells[place]?.key ?? '')));

interface RowProps {
  row: MenuRow;
  columns: number;
  nameWidth: number;
  offReason: string | undefined;
  /** Absent while nothing has moved in the row by itself. */
  shieldOf: ReturnType<typeof useMovedRowsShield> | undefined;
}

const Row = memo(function Row({ row, columns, nameWidth, offReason, shieldOf }: RowProps) {
  const usualSize = scaledFontSize(fontSize.body, useZoneTextScale('products'));
  if (row.kind === 'title') return <PosText weight="medium">{row.title}</PosText>;
  return (
    <View style={styles.row}>
      {Array.from({ length: columns }, (_, place) => {
        const cell = row.cells[place];
        return cell ? (
          <ProductTile
            key={place}
            cell={cell}
            offReason={offReason}
            nameSize={smallerNameSize(cell.name, usualSize, nameWidth)}
            shield={shieldOf?.(cell.key)}
          />
        ) : (
          <View key={place} style={styles.noTile} />
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  rows: { gap: spacing.sm, padding: spacing.sm },
  row: { flexDirection: 'row', gap: spacing.sm },
  /** With the sides of a tile, or it would leave some of its room to those before it. */
  noTile: { flex: 1, paddingHorizontal: TILE_SIDES_DP / 2 },
});
