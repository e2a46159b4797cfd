import { memo, useCallback, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SalesChannel } from '../api/schema-enums';
import type { PosChannel } from '../store/catalogue/kinds';
import { readCategoriesOfMenu, readMenus } from '../store/catalogue/readers/menus';
import { readProducts } from '../store/catalogue/readers/products';
import type { CatalogCategory, CatalogMenu, CatalogProduct } from '../store/catalogue/records';
import { keypadBlockText } from '../sync/refusals/rule-text';
import { useObserved } from '../ui/kit/observed';
import { useTill } from '../ui/navigation/till';
import { useStored } from '../ui/use-stored';
import { CategoryStrip } from './category-strip';
import { buildCategoryTree, shownCategoryTree } from './category-tree';
import { catalogEditCapabilities } from './edit/access/edit-capabilities';
import type { CatalogEditTarget } from './edit/access/edit-target';
import { EditNotice } from './edit/mode/edit-notice';
import { EditPanel } from './edit/mode/edit-panel';
import { useMenuEdit, type MenuEditSession } from './edit/mode/menu-edit-session';
import { startMenuEdit } from './edit/mode/start-menu-edit';
import { EmptyMenu } from './empty-menu';
import { ProductGrid } from './product-grid';

interface MenuPanelProps {
  channel: SalesChannel;
  /** The menu that this till sells from. */
  menu: Pick<CatalogMenu, 'id' | 'name'> | null;
  /** Products side by side. */
  columns: number;
  /** Whether the operator may add to the order. */
  canWrite: boolean;
  online: boolean;
  session: MenuEditSession;
  /** A phone has no room for long explanations. */
  narrow?: boolean;
  onPick(productId: string): void;
}

/** What the till sells: the categories of its menu, and under them the products of one. */
export const MenuPanel = memo(function MenuPanel(props: MenuPanelProps) {
  const { menu, canWrite, online, session, narrow = false, onPick } = props;
  const channel = props.channel as PosChannel;
  const columns = Math.max(1, Math.floor(props.columns));
  const { locationId } = useTill();
  const { editing } = useMenuEdit(session);
  const menuId = menu?.id ?? null;
  const { menus, categories, products, mayCreate } = useStored(
    (db) => ({
      menus: readMenus(db, locationId, channel),
      categories: menuId === null ? NONE : readCategoriesOfMenu(db, locationId, menuId, channel),
      products: readProducts(db, locationId, channel),
      mayCreate: catalogEditCapabilities(db, locationId).createCategory,
    }),
    [locationId, channel, menuId],
  );
  const tree = useMemo(() => {
    const positions = new Map(menus.map(({ id, position }) => [id, position]));
    const all = buildCategoryTree(categories, (menuId) => positions.get(menuId) ?? Number.MAX_SAFE_INTEGER);
    return shownCategoryTree(all, editing);
  }, [menus, categories, editing]);

  const chosenId = useObserved(session.category);
  const choose = session.category.set;
  const node = tree.find(({ category }) => category.id === chosenId) ?? tree[0];
  useEffect(() => session.show(), [session]);
  const { edit, editProduct, editCategory } = useEditing(props, (pressed) => {
    // Where nothing is hidden, another category may come first.
    choose(pressed ?? node?.category.id ?? null);
  });

  return (
    <>
      {editing ? (
        <EditPanel {...{ menu, session, online, tree, node, products, columns }} onShow={choose} hasHint={!narrow} />
      ) : node ? (
        <View style={styles.panel}>
          {tree.length > 1 && (
            <CategoryStrip tree={tree} selectedId={node.category.id} onSelect={choose} onHold={editCategory} />
          )}
          <ProductGrid
            node={node}
            products={products}
            columns={columns}
            channel={channel}
            offReason={canWrite ? undefined : keypadBlockText('no_write_permission')}
            onPick={onPick}
            onHold={editProduct}
          />
        </View>
      ) : (
        <EmptyMenu
          menu={menu}
          hasCategories={categories.length > 0}
          onEdit={menu && (categories.length > 0 || mayCreate) ? () => edit(null) : undefined}
        />
      )}
      <EditNotice session={session} />
    </>
  );
});

const NONE: readonly never[] = [];

/** What is held down leads to its card, where the menu may be changed. The functions stay the same, for the tiles' sake. */
function useEditing(props: MenuPanelProps, keepInFront: (categoryId: string | null) => void) {
  const { db, locationId } = useTill();
  const latest = useRef({ facts: { ...props, db, locationId }, keepInFront });
  useLayoutEffect(() => {
    latest.current = { facts: { ...props, db, locationId }, keepInFront };
  });
  const edit = useCallback((target: CatalogEditTarget | null, categoryId: string | null = null) => {
    latest.current.keepInFront(categoryId);
    void startMenuEdit(latest.current.facts, target);
  }, []);
  const editProduct = useCallback(
    (product: CatalogProduct, { id, name }: CatalogCategory) =>
      edit({ kind: 'product-edit', product, categoryId: id, categoryName: name }),
    [edit],
  );
  const editCategory = useCallback(
    (category: CatalogCategory) => {
      const { menu } = latest.current.facts;
      const target = menu?.name
        ? { kind: 'category-edit' as const, category, menuId: menu.id, menuName: menu.name }
        : null;
      edit(target, category.id);
    },
    [edit],
  );
  return { edit, editProduct, editCategory };
}

const styles = StyleSheet.create({ panel: { flex: 1 } });
