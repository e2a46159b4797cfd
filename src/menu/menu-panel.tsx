import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { FlatList, StyleSheet, View, type FlatListInstance } from 'react-native';
import type { SalesChannel } from '../api/schema-enums';
import { ZoneText } from '../register/appearance/register-appearance';
import type { PosChannel } from '../store/catalogue/kinds';
import { readCategoriesOfMenu, readMenus } from '../store/catalogue/readers/menus';
import { readProductsOfCategory } from '../store/catalogue/readers/products';
import type { CatalogMenu } from '../store/catalogue/records';
import type { LocalDb } from '../store/local-db';
import { keypadBlockText } from '../sync/refusals/rule-text';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import { useCatalogVersion } from '../ui/shell/home/use-catalog-version';
import { CategoryStrip } from './category-strip';
import { buildCategoryTree, shownCategoryTree, type CategoryNode } from './category-tree';
import { menuRows, type MenuRow } from './menu-rows';
import { ProductTile } from './product-tile';

export interface MenuPanelProps {
  db: LocalDb;
  locationId: string;
  channel: SalesChannel;
  /** The menu that this till sells from. */
  menu: Pick<CatalogMenu, 'id' | 'name'> | null;
  /** Products side by side. */
  columns: number;
  /** Whether the operator may add to the order. */
  canWrite: boolean;
  onPick(productId: string): void;
}

/** What the till sells: the categories of its menu, and under them the products of one. */
export const MenuPanel = memo(function MenuPanel({ menu, ...panel }: MenuPanelProps) {
  const { db, locationId } = panel;
  const channel = panel.channel as PosChannel;
  useCatalogVersion();
  const menus = readMenus(db, locationId, channel);
  const categories = menu ? readCategoriesOfMenu(db, locationId, menu.id, channel) : NONE;
  const tree = useMemo(() => {
    const positions = new Map(menus.map(({ id, position }) => [id, position]));
    const all = buildCategoryTree(categories, (menuId) => positions.get(menuId) ?? Number.MAX_SAFE_INTEGER);
    return shownCategoryTree(all, false);
  }, [menus, categories]);

  const [chosenId, choose] = useState<string | null>(null);
  const selected = tree.find(({ category }) => category.id === chosenId) ?? tree[0];
  if (!selected) return <EmptyMenu menu={menu} hasCategories={categories.length > 0} />;
  return (
    <View style={styles.panel}>
      {tree.length > 1 && <CategoryStrip tree={tree} selectedId={selected.category.id} onSelect={choose} />}
      <ProductGrid {...panel} channel={channel} node={selected} />
    </View>
  );
});

const NONE: readonly never[] = [];

const NO_MENU = 'Questa cassa non ha un menu scelto: riapri la scelta della cassa dal menu di navigazione.';

function EmptyMenu({ menu, hasCategories }: { menu: MenuPanelProps['menu']; hasCategories: boolean }) {
  const text = !menu
    ? NO_MENU
    : hasCategories
      ? `«${menu.name}» non ha ancora prodotti su questo canale.`
      : `«${menu.name}» non ha categorie su questo canale. Il Catalogo si scarica quando si sceglie la cassa, con la rete accesa.`;
  return (
    <View style={styles.empty}>
      <PosText tone="muted">{text}</PosText>
    </View>
  );
}

type ProductGridProps = Omit<MenuPanelProps, 'menu' | 'channel'> & { channel: PosChannel; node: CategoryNode };

function ProductGrid({ db, locationId, channel, columns, canWrite, onPick, node }: ProductGridProps) {
  const list = useRef<FlatListInstance>(null);
  const categoryId = node.category.id;
  useLayoutEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [categoryId]);
  const rows = useMemo(
    () => menuRows(node, columns, ({ id }) => readProductsOfCategory(db, locationId, id, channel), onPick),
    [db, locationId, channel, columns, onPick, node],
  );
  const offReason = canWrite ? undefined : keypadBlockText('no_write_permission');
  return (
    <ZoneText zone="products">
      <FlatList
        ref={list}
        data={rows}
        keyExtractor={(row) => row.key}
        renderItem={({ item }) => <Row row={item} columns={columns} offReason={offReason} />}
        extraData={offReason}
        initialNumToRender={6}
        windowSize={5}
        bounces={false}
        overScrollMode="never"
        keyboardShouldPersistTaps="handled"
        style={styles.panel}
        contentContainerStyle={styles.rows}
      />
    </ZoneText>
  );
}

const Row = memo(function Row({ row, columns, offReason }: { row: MenuRow; columns: number; offReason?: string }) {
  if (row.kind === 'title') return <PosText weight="medium">{row.title}</PosText>;
  return (
    <View style={styles.row}>
      {row.cells.map((cell) => (
        <ProductTile key={cell.key} cell={cell} offReason={offReason} />
      ))}
      {Array.from({ length: Math.floor(columns) - row.cells.length }, (_, place) => (
        <View key={place} style={styles.panel} />
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  panel: { flex: 1 },
  empty: { flex: 1, padding: spacing.md },
  rows: { gap: spacing.sm, padding: spacing.sm },
  row: { flexDirection: 'row', gap: spacing.sm },
});
