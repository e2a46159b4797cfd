import { memo, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SalesChannel } from '../api/schema-enums';
import type { PosChannel } from '../store/catalogue/kinds';
import { readCategoriesOfMenu, readMenus } from '../store/catalogue/readers/menus';
import { readProducts } from '../store/catalogue/readers/products';
import type { CatalogMenu } from '../store/catalogue/records';
import type { LocalDb } from '../store/local-db';
import { keypadBlockText } from '../sync/refusals/rule-text';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import { useCatalogVersion } from '../ui/use-catalog-version';
import { CategoryStrip } from './category-strip';
import { buildCategoryTree, shownCategoryTree } from './category-tree';
import { ProductGrid } from './product-grid';

interface MenuPanelProps {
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
export const MenuPanel = memo(function MenuPanel({
  db,
  locationId,
  channel: salesChannel,
  menu,
  columns,
  canWrite,
  onPick,
}: MenuPanelProps) {
  const channel = salesChannel as PosChannel;
  useCatalogVersion();
  const menus = readMenus(db, locationId, channel);
  const categories = menu ? readCategoriesOfMenu(db, locationId, menu.id, channel) : NONE;
  const tree = useMemo(() => {
    const positions = new Map(menus.map(({ id, position }) => [id, position]));
    const all = buildCategoryTree(categories, (menuId) => positions.get(menuId) ?? Number.MAX_SAFE_INTEGER);
    return shownCategoryTree(all, false);
  }, [menus, categories]);

  const [chosenId, choose] = useState<string | null>(null);
  const node = tree.find(({ category }) => category.id === chosenId) ?? tree[0];
  if (!node) return <EmptyMenu menu={menu} hasCategories={categories.length > 0} />;
  return (
    <View style={styles.panel}>
      {tree.length > 1 && <CategoryStrip tree={tree} selectedId={node.category.id} onSelect={choose} />}
      <ProductGrid
        node={node}
        products={readProducts(db, locationId, channel)}
        columns={Math.max(1, Math.floor(columns))}
        offReason={canWrite ? undefined : keypadBlockText('no_write_permission')}
        onPick={onPick}
      />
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

const styles = StyleSheet.create({
  panel: { flex: 1 },
  empty: { flex: 1, padding: spacing.md },
});
