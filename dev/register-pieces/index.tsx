/*
 * Test page that shows the real register layouts on a local database filled with made-up data.
 * Root prepares the database once, opens the register on it and renders Page, which picks the wide
 * or narrow layout. The query string sets the number of lines and adds discounts, payments, a
 * draft or a start behind the 'Apri' button. Driver scripts reach the page through window.page and
 * window.show, and read its timing from the 'ready' and 'lines' marks.
 */
import { registerRootComponent } from 'expo';
import { useLayoutEffect, useEffect, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { prepareSqlite } from '../../src/platform/sqlite/index';
import { LayoutNarrow } from '../../src/register/layouts/layout-narrow';
import { LayoutWide } from '../../src/register/layouts/layout-wide';
import { openRegister, PRODUCTS } from '../../src/register/screen/register-fixture';
import type { RegisterPage } from '../../src/register/screen/register-page';
import { shownOrder } from '../../src/register/screen/shown-order';
import { useRegisterView } from '../../src/register/screen/use-register-view';
import { replaceCatalog } from '../../src/store/catalogue/catalogue-store';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { addItem, addOrder } from '../../src/store/orders/order-fixtures';
import { queuePayment } from '../../src/store/payments/payment-fixtures';
import { PosButton } from '../../src/ui/kit/controls/pos-button';
import { useIsWide } from '../../src/ui/kit/screen-class';
import { Screen } from '../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../src/ui/kit/text/icon-font';
import { PosText } from '../../src/ui/kit/text/pos-text';

const DISHES = [
  'Margherita',
  'Tagliatelle al ragù di cinghiale',
  'Acqua naturale 0,75',
  'Tiramisù',
  'Spaghetti alle vongole veraci con bottarga',
];
const asked = new URLSearchParams(window.location.search);
/**
 * Without the parameter there are 60 lines; an empty one gives 0 and so just the cover charge.
 */
const count = Number(asked.get('lines') ?? 60);

/**
 * Empties the order tables first, as the database file may hold rows from an earlier load, and
 * then writes the order in one transaction.
 */
function fill(db: LocalDb): void {
  db.exec('DELETE FROM work_order_item; DELETE FROM work_order; DELETE FROM outbox_command; DELETE FROM local_payment');
  addOrder(db, 'order');
  db.transaction(() => {
    addItem(db, 'order', 'cover', { type: 'cover', name: 'Coperto', quantity: 4, unitPriceCents: 250 });
    for (let index = 1; index <= count; index++) {
      const id = `line-${index}`;
      const sortIndex = index * 10;
      if (index % 12 === 0) {
        addItem(db, 'order', id, {
          type: 'course',
          name: index % 24 ? '' : 'Secondi',
          sortIndex,
          unitPriceCents: 0,
          coursePrintedAt: index === 12 ? '2026-03-01T19:05:00Z' : null,
        });
        continue;
      }
      // Runs through 2, 3, 1 as the index grows, so single and multiple quantities are mixed.
      const quantity = 1 + (index % 3);
      addItem(db, 'order', id, {
        name: DISHES[index % 5],
        sortIndex,
        quantity,
        productId: 'pizza',
        unitPriceCents: 800,
        status: index < 8 ? 'fired' : 'new',
        note: index % 9 ? null : 'senza glutine, tavolo allergico',
      });
      if (index % 7 === 0)
        addItem(db, 'order', `${id}-m`, {
          parentId: id,
          name: 'Mozzarella di bufala',
          unitPriceCents: 200,
          quantity,
          sortIndex: 0,
        });
      if (index % 14 === 0)
        addItem(db, 'order', `${id}-n`, { parentId: id, name: 'Ben cotta', unitPriceCents: 0, quantity, sortIndex: 1 });
    }
    if (asked.has('discount')) {
      // 9999 stays above index * 10 for up to 999 lines, which keeps the discounts last in sort
      // order.
      for (const id of ['d1', 'd2'])
        addItem(db, 'order', id, { type: 'discount', name: 'Sconto', unitPriceCents: -500, sortIndex: 9999 });
    }
    if (asked.has('paid')) {
      queuePayment(db, 'p1', {
        mode: 'items',
        items: [
          { orderItemId: `line-${count - 1}`, quantity: 1 },
          { orderItemId: `line-${count - 2}`, quantity: 3 },
        ],
      });
      queuePayment(db, 'p2', { mode: 'equal_split', splitParts: 4, partsCovered: 1, chargedAmountCents: 2000 });
    }
  });
}

/** 5,000 products in 50 categories. */
function fillMenu(db: LocalDb): void {
  const products = Array.from({ length: 5000 }, (_, index) => {
    // Product 0 takes the id 'pizza', which the order's dish lines refer to. Others are named by
    // dish and number: 123 becomes 'Tiramisù 123' in category c23, and 50 becomes 'Margherita 50'
    // in c0, next to 'Pizza'.
    const payload = {
      ...PRODUCTS[0]!,
      id: index === 0 ? 'pizza' : `p${index}`,
      name: index === 0 ? 'Pizza' : `${DISHES[index % 5]} ${index}`,
      placements: [{ categoryId: `c${index % 50}`, position: index }],
    };
    return { id: payload.id, payload: payload as never };
  });
  replaceCatalog(db, 'product', 'trattoria', products, '');
  const categories = Array.from({ length: 50 }, (_, index) => {
    const id = `c${index}`;
    // Uses the same modulo as the placements above, giving 100 products per category. Change both
    // together, or products and categories will disagree about membership.
    const productIds = products.filter((_p, at) => at % 50 === index).map((product) => product.id);
    return {
      id,
      payload: {
        id,
        name: `Categoria ${index}`,
        slug: id,
        menuIds: ['menu'],
        parentCategoryId: null,
        position: index,
        color: null,
        productIds,
      } as never,
    };
  });
  replaceCatalog(db, 'category', 'trattoria', categories, '');
  replaceCatalog(
    db,
    'menu',
    'trattoria',
    [{ id: 'menu', payload: { id: 'menu', name: 'Menu', position: 0 } as never }],
    '',
  );
}

function Page({ page }: { page: RegisterPage }) {
  // Marks the end of the first paint: the frame callback runs before painting and the timeout
  // after it. The empty list means one mark per mounting, so each reopening adds a new entry.
  useLayoutEffect(() => void requestAnimationFrame(() => setTimeout(() => performance.mark('lines'))), []);
  // Whatever comeToFront returns becomes the effect's cleanup, run when the page changes or
  // unmounts.
  useEffect(() => page.comeToFront(), [page]);
  const state = useSyncExternalStore(page.subscribe, page.getState);
  const order = shownOrder(page)!;
  const wide = useIsWide();
  const view = useRegisterView({ page, state, order, online: true, clearOrder: () => {} });
  // The failure text has the test id 'said', which d2 and d3 read after a split or a drag.
  return (
    <View style={{ flex: 1, paddingTop: 60 }}>
      {state.failure && <PosText testID="said">{state.failure}</PosText>}
      {wide ? (
        <LayoutWide {...view} />
      ) : (
        <LayoutNarrow {...view} tab={state.tab} onTabChange={(tab) => page.set({ tab })} />
      )}
    </View>
  );
}

function Root() {
  const [page, setPage] = useState<RegisterPage | null>(null);
  const [isOpen, setOpen] = useState(!asked.has('wait'));
  // Assigned again on every render, so scripts see the current page, which is null until the
  // database is ready. show(true) sets the 'ready' mark before the state change, so the time to
  // 'lines' covers the whole render.
  Object.assign(window, {
    page,
    show: (on: boolean) => {
      performance.mark('ready');
      setOpen(on);
    },
  });
  // The state initialiser is used to start loading once, on the first render; its value is
  // ignored. The order matters: SQLite must be prepared before the database opens, and the order
  // must exist before the register opens on it. The menu is filled after that, so readMenu has to
  // load it again. setPage comes last, so nothing renders on half-filled data.
  useState(() => {
    void Promise.all([prepareSqlite(), loadIconFont()]).then(() => {
      const db = openTillDb('pieces.sqlite');
      fill(db);
      const { page: opened } = openRegister(asked.has('draft') ? null : 'order', db);
      fillMenu(db);
      opened.readMenu();
      setPage(opened);
    });
  });
  // Nothing shows inside the screen until the page exists; after that isOpen chooses between the
  // order and the 'Apri' button. Closing unmounts Page but keeps the register, so reopening
  // measures rendering without loading.
  return (
    <SafeAreaProvider>
      <TouchRoot>
        <Screen>
          {page && (isOpen ? <Page page={page} /> : <PosButton label="Apri" onPress={() => setOpen(true)} />)}
        </Screen>
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(Root);
