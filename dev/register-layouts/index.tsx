import { registerRootComponent } from 'expo';
import { useState, useSyncExternalStore, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { prepareSqlite } from '../../src/platform/sqlite/index';
import { RegisterButtonsBox } from '../../src/register/actions/tile/register-buttons-box';
import { SubmitButton } from '../../src/register/kitchen-send/submit-button';
import { RegisterAppearanceProvider } from '../../src/register/appearance/register-appearance';
import { useClearOrder } from '../../src/register/actions/clear-order/use-clear-order';
import { LayoutNarrow } from '../../src/register/layouts/layout-narrow';
import { LayoutWide } from '../../src/register/layouts/layout-wide';
import { RegisterPage } from '../../src/register/screen/register-page';
import { shownOrder } from '../../src/register/screen/shown-order';
import { useRegisterView } from '../../src/register/screen/use-register-view';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { addItem, addOrder } from '../../src/store/orders/order-fixtures';
import { writeActivePermissions } from '../../src/store/catalogue/active-permissions';
import { writeSessionChoice } from '../../src/store/settings/session-choice';
import { useIsWide } from '../../src/ui/kit/screen-class';
import { PosButton } from '../../src/ui/kit/controls/pos-button';
import { PosDialog } from '../../src/ui/kit/surfaces/pos-dialog';
import { Screen } from '../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../src/ui/kit/text/icon-font';
import { PosText } from '../../src/ui/kit/text/pos-text';

const asked = new URLSearchParams(window.location.search);
const HERE = 'trattoria';
const NAMES = [
  'Margherita',
  'Spaghetti alle vongole veraci',
  'Tagliatelle al ragù di cinghiale',
  'Acqua naturale 0,75',
  'Tiramisù della casa',
  'Caffè',
  'Bistecca alla fiorentina (al kg)',
];
const COLORS = [null, '#A33000', '#FFD166', '#118D57', null, '#3D434D'];

function fill(db: LocalDb): void {
  db.exec(
    'DELETE FROM work_order_item; DELETE FROM work_order; DELETE FROM catalog_entity; DELETE FROM outbox_command',
  );
  const rows: [string, string, object][] = [['menu', 'm', { id: 'm', name: 'Sala', slug: 'sala', position: 0 }]];
  rows.push(['cover', 'coperto', { id: 'coperto', name: 'Coperto', priceCents: 250, vatRatePercent: 10 }]);
  const categories = 12;
  const total = Number(asked.get('products') ?? 300);
  const placed = new Map<string, string[]>();
  const categoryIdOf = (i: number) => `c${String(i).padStart(3, '0')}`;
  for (let p = 0; p < total; p++) {
    const id = `p${String(p).padStart(5, '0')}`;
    const categoryId = categoryIdOf(p % categories);
    const position = Math.floor(p / categories);
    placed.set(categoryId, [...(placed.get(categoryId) ?? []), id]);
    rows.push([
      'product',
      id,
      {
        id,
        name: `${NAMES[position % 7]}${position < 7 ? '' : ` ${position}`}`,
        internalName: null,
        slug: id,
        plu: null,
        type: 'standard',
        priceCents: 450 + (p % 40) * 50,
        vatRatePercent: 10,
        askPrice: null,
        askName: false,
        color: COLORS[position % 6],
        placements: [{ categoryId, position }],
        modifierGroups: [],
      },
    ]);
  }
  for (let i = 0; i < categories; i++) {
    const id = categoryIdOf(i);
    rows.push([
      'category',
      id,
      {
        id,
        name: ['Antipasti', 'Primi piatti', 'Pizze', 'Secondi', 'Contorni', 'Dolci', 'Vini rossi'][i % 7],
        slug: id,
        menuIds: ['m'],
        parentCategoryId: null,
        position: i,
        color: COLORS[i % 6],
        productIds: placed.get(id) ?? [],
      },
    ]);
  }
  rows.push(['courseMarker', 'k0', { id: 'k0', name: 'Segue', position: 0 }]);
  db.transaction(() => {
    for (const [kind, id, payload] of rows)
      db.run(`INSERT INTO catalog_entity VALUES (?, ?, ?, ?, '')`, [kind, id, HERE, JSON.stringify(payload)]);
  });
  writeActivePermissions(
    db,
    HERE,
    (asked.get('can') ?? 'order.write,payment.write,order.read,till.counter').split(','),
    '',
  );
  writeSessionChoice(db, { locationId: HERE, terminalId: 't', menuId: 'm', deviceMode: 'till' } as never);
  addOrder(db, 'o', { locationId: HERE, tableId: 't4', status: asked.has('closed') ? 'cancelled' : 'open' } as never);
  const lines = Number(asked.get('lines') ?? 5);
  for (let i = 0; i < lines; i++) {
    if (i === 3) addItem(db, 'o', 'k', { type: 'course', name: 'Secondi', unitPriceCents: 0, sortIndex: i * 10 - 5 });
    addItem(db, 'o', `l${i}`, {
      name: NAMES[i % 7],
      productId: `p${String(i * 12).padStart(5, '0')}`,
      unitPriceCents: 450 + i * 100,
      sortIndex: i * 10,
      status: i < Number(asked.get('fired') ?? 2) ? 'fired' : 'new',
    });
  }
}

const engine = { kick() {}, status: () => ({ online: true }), subscribe: () => () => {} } as never;

function Page({ db }: { db: LocalDb }) {
  const [page] = useState(
    () =>
      new RegisterPage(db, engine, asked.has('draft') ? null : 'o', {
        leave: (to) => console.log('leave', to),
        forgetOrder() {},
        tellDisplay() {},
      }),
  );
  (window as any).page = page;
  const state = useSyncExternalStore(page.subscribe, page.getState);
  const order = shownOrder(page)!;
  const isWide = useIsWide();
  const clear = useClearOrder({
    db,
    orderId: state.snapshot.orderId,
    offReason: page.writeReason,
    approve: (r) => page.approve(r),
    onBlocked: (t) => page.explain('Cestino', t),
    onFailure: console.error,
    onDone: page.changed,
  });
  const view = useRegisterView({
    page,
    state,
    order,
    menu: { id: 'm', name: 'Sala', position: 0, channels: ['dine_in'] },
    online: true,
    clearOrder: clear.ask,
  } as never);
  const onTabChange = useCallback((tab: 'menu' | 'keypad') => page.set({ tab }), [page]);
  if (asked.has('box')) {
    const ids = [
      'card',
      'cash',
      'checkout',
      'prebill',
      'subtotal',
      'modifiers',
      'course',
      'note',
      'search',
      'mode_amount',
      'mode_quantity',
      'mode_percent',
      'mode_discount',
      'covers',
      'invoice',
      'clear_order',
      'scan',
      'send_confirm',
    ] as const;
    const appearance = (buttonStyle: any) => ({
      buttonStyle: { payment: buttonStyle, actions: buttonStyle, modes: buttonStyle },
    });
    return (
      <View style={{ gap: 16, padding: 8 }}>
        <PosText>Tavolo 4</PosText>
        {[undefined, 'filled', 'soft', 'line'].map((look) => (
          <RegisterAppearanceProvider key={String(look)} appearance={look ? appearance(look) : undefined}>
            <RegisterButtonsBox
              buttons={ids.map((id) => ({ id }))}
              actions={view.actions}
              size="small"
              arrangement="row"
              widthDp={Number(asked.get('box')) || 900}
              renderSubmit={(id, button) => <SubmitButton {...view} variant={id} look={button} style={{ flex: 1 }} />}
            />
          </RegisterAppearanceProvider>
        ))}
        <RegisterButtonsBox
          buttons={ids.slice(0, 6).map((id) => ({ id }))}
          actions={view.actions}
          size="large"
          arrangement="grid"
          widthDp={300}
          style={{ width: 300, height: 240 }}
        />
      </View>
    );
  }
  return (
    <>
      <View style={styles.bar}>
        <PosText weight="bold">Tavolo 4 · #12</PosText>
        <PosButton label="Svuota" variant="outlined" color="neutral" onPress={clear.ask} />
      </View>
      {state.failure && <PosText tone="danger">{state.failure}</PosText>}
      {isWide ? <LayoutWide {...view} /> : <LayoutNarrow {...view} tab={state.tab} onTabChange={onTabChange} />}
      {clear.dialog}
      <PosDialog
        visible={state.explained !== null}
        title={state.explained?.title ?? ''}
        text={state.explained?.body}
        actions={<PosButton label="Ho capito" onPress={() => page.set({ explained: null })} />}
      />
    </>
  );
}

function Root() {
  const [db, setDb] = useState<LocalDb | null>(null);
  useState(() => {
    void Promise.all([prepareSqlite(), loadIconFont()]).then(() => {
      const opened = openTillDb('register-layouts.sqlite');
      fill(opened);
      setDb(opened);
    });
  });
  return (
    <SafeAreaProvider>
      <TouchRoot>
        <Screen>{db && <Page db={db} />}</Screen>
      </TouchRoot>
    </SafeAreaProvider>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingHorizontal: 16,
    borderBottomWidth: 1,
    borderColor: '#ddd',
  },
});

registerRootComponent(Root);
