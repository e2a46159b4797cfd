import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { BackHandler, StyleSheet, View } from 'react-native';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { productsOfCategory } from '../../../store/catalogue/readers/products';
import type { CatalogCategory, CatalogMenu, CatalogProduct } from '../../../store/catalogue/records';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, floatShadow, radius, spacing } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import type { CategoryNode } from '../../category-tree';
import { catalogEditCapabilities } from '../access/edit-capabilities';
import { catalogEditSigner } from '../access/edit-signer';
import type { CatalogEditTarget } from '../access/edit-target';
import { ModifiersTab } from '../modifiers/modifiers-tab';
import { CategoryRow } from './category-row';
import { EditBar } from './edit-bar';
import { useMenuEdit, type MenuEditSession } from './menu-edit-session';
import { ProductSections, type EditedSection } from './product-sections';
import { saveCategoryOrder, saveProductOrder } from './save-order';
import { useLeavingRegister } from './use-leaving-register';
import { useReordering } from './use-reordering';
import { useUnsavedGuard } from './use-unsaved-guard';

interface EditPanelProps {
  menu: Pick<CatalogMenu, 'id' | 'name'> | null;
  session: MenuEditSession;
  online: boolean;
  /** With the empty ones. */
  tree: readonly CategoryNode[];
  /** The category in front. */
  node: CategoryNode | undefined;
  onShow(categoryId: string): void;
  products: readonly CatalogProduct[];
  columns: number;
  hasHint: boolean;
}

/** The menu while it is being changed: a tap opens a card, and nothing is sold. */
export function EditPanel(props: EditPanelProps) {
  const { locationId } = useTill();
  const { menu, session, online, tree, node, onShow, products, columns, hasHint } = props;
  const { target, section, resyncing } = useMenuEdit(session);
  // Whoever takes over the till brings rights of their own, and the approval given to the last one is over.
  const { active } = useTillAccounts();
  const capabilities = useStored(
    (db) => catalogEditCapabilities(db, locationId),
    [locationId, active?.userId, catalogEditSigner()],
  );
  const mayStay = capabilities.enterEditMode;
  useEffect(() => {
    if (mayStay) return;
    session.end();
    session.tell(NO_RIGHT);
  }, [mayStay, session]);

  const [guard, unsavedDialog] = useUnsavedGuard();
  const leave = () => guard(session.end);
  useBackButton(leave);
  useLeavingRegister(guard, session.end);
  const select = (next: CatalogEditTarget) => guard(() => session.select(next));

  const { asDropped, isSaving, save } = useReordering({ session, online });

  const openCategory = (category: CatalogCategory) => {
    if (!capabilities.editCategory || !menu?.name) return;
    guard(() => {
      onShow(category.id);
      session.select({ kind: 'category-edit', category, menuId: menu.id, menuName: menu.name });
    });
  };
  const pressCategory = (category: CatalogCategory) => {
    if (category.id === node?.category.id) return openCategory(category);
    guard(() => {
      onShow(category.id);
      session.select(null);
    });
  };

  return (
    <View style={styles.panel}>
      <EditBar
        section={section}
        hasHint={hasHint}
        onSection={(next) => guard(() => session.setSection(next))}
        onEnd={leave}
      />
      {section === 'modifiers' ? (
        <ModifiersTab
          online={online}
          selectedGroupId={target?.kind === 'modifier-group' ? target.draft.id : null}
          onSelect={select}
        />
      ) : (
        <>
          <CategoryRow
            categories={asDropped(
              menu?.id,
              tree.map(({ category }) => category),
            )}
            selectedId={node?.category.id ?? null}
            canDrag={capabilities.reorderCategories && !isSaving}
            onPress={pressCategory}
            onLongPress={openCategory}
            onSort={(order) => {
              if (menu) void save(menu.id, order, () => saveCategoryOrder({ locationId, menuId: menu.id }, order));
            }}
            onCreate={
              capabilities.createCategory && menu
                ? () => select({ kind: 'category-create', menuId: menu.id })
                : undefined
            }
          />
          {node && (
            <ProductSections
              key={node.category.id}
              sections={sectionsOf(node, (id) => asDropped(id, productsOfCategory(products, id)))}
              columns={columns}
              selected={
                target?.kind === 'product-edit' ? { productId: target.product.id, categoryId: target.categoryId } : null
              }
              hasGrips={capabilities.reorderProducts}
              canDrag={capabilities.reorderProducts && !isSaving}
              pressed={session.pressedProduct}
              onPressedShown={session.pressedIsShown}
              onPress={
                capabilities.editProduct
                  ? (product, { id, name }) =>
                      select({ kind: 'product-edit', product, categoryId: id, categoryName: name })
                  : undefined
              }
              onCreate={({ id, name }) => select({ kind: 'product-create', categoryId: id, categoryName: name })}
              onSort={({ id }, order) =>
                void save(id, order, () => saveProductOrder({ locationId, categoryId: id }, order))
              }
            />
          )}
        </>
      )}
      {resyncing && <Updating />}
      {unsavedDialog}
    </View>
  );
}

const NO_RIGHT = { title: 'Modifica del menu', message: 'Chi è al lavoro adesso non può cambiare il menu.' };

const sectionsOf = (
  { category, children }: CategoryNode,
  productsOf: (categoryId: string) => readonly CatalogProduct[],
): EditedSection[] =>
  [category, ...children].map((section) => ({
    title: section === category ? null : section.name,
    category: section,
    products: productsOf(section.id),
  }));

function useBackButton(onBack: () => void): void {
  const latest = useRef(onBack);
  useLayoutEffect(() => {
    latest.current = onBack;
  });
  // Under another page it isn't the menu that somebody wants to leave.
  useFocusEffect(
    useCallback(() => {
      const listener = BackHandler.addEventListener('hardwareBackPress', () => {
        latest.current();
        return true;
      });
      return () => listener.remove();
    }, []),
  );
}

const Updating = () => (
  <View style={styles.updating}>
    <PosIcon name="refresh-cw" tone="muted" />
    <PosText variant="caption" tone="muted">
      Aggiornamento del menu…
    </PosText>
  </View>
);

const styles = StyleSheet.create({
  panel: { flex: 1 },
  updating: {
    position: 'absolute',
    right: spacing.sm,
    bottom: spacing.sm,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.xs,
    borderRadius: radius.full,
    backgroundColor: colors.surface,
    pointerEvents: 'none',
    ...floatShadow.bar,
  },
});
