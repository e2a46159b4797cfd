import { registerRootComponent } from 'expo';
import { useReducer, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { MenuPanel } from '../../src/menu/menu-panel';
import { productPick } from '../../src/menu/product-pick';
import { prepareSqlite } from '../../src/platform/sqlite/index';
import { RegisterAppearanceProvider } from '../../src/register/appearance/register-appearance';
import { CourseActionsDialog } from '../../src/register/courses/course-actions-dialog';
import { CourseDialog } from '../../src/register/courses/course-dialog';
import { buildCourseEntries, toCourseEntryLine } from '../../src/register/courses/course-entries';
import { CoursesColumn } from '../../src/register/courses/courses-column';
import { useCourseActionsTarget } from '../../src/register/courses/use-course-actions-target';
import { ModifierDialog } from '../../src/register/modifiers/modifier-dialog';
import type { ModifierTarget } from '../../src/register/modifiers/modifier-target';
import { readCourseMarkers } from '../../src/store/catalogue/readers/menus';
import { readProducts } from '../../src/store/catalogue/readers/products';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { addItem, addOrder } from '../../src/store/orders/order-fixtures';
import { readItem, readItems } from '../../src/store/orders/work-order-item';
import { doAddCourse } from '../../src/sync/gestures/courses/add-course';
import { doAddOrderItem } from '../../src/sync/gestures/lines/add-item';
import { doUpdateItemQuantity } from '../../src/sync/gestures/lines/item-quantity';
import { PosButton } from '../../src/ui/kit/controls/pos-button';
import { useIsWide } from '../../src/ui/kit/screen-class';
import { Screen } from '../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../src/ui/kit/text/icon-font';
import { PosText } from '../../src/ui/kit/text/pos-text';

const asked = new URLSearchParams(window.location.search);
const HERE = 'trattoria';
const NAMES = [
  'Margherita',
  'Spaghetti alle vongole veraci con bottarga di muggine',
  'Tagliatelle al ragù di cinghiale',
  'Acqua naturale 0,75',
  'Tiramisù della casa',
  'Caffè',
  'Bistecca alla fiorentina (al kg)',
];
const COLORS = [null, '#A33000', '#FFD166', '#118D57', null, '#3D434D'];

const option = (id: string, name: string, priceCents = 0, role: string | null = null) => ({
  id,
  productId: `p-${id}`,
  name,
  priceCents,
  vatRatePercent: 10,
  role,
});
const group = (id: string, name: string, given: object, options: object[]) => ({
  id,
  name,
  kind: 'standard',
  minSelect: 0,
  maxSelect: null,
  pricingMode: 'add',
  options,
  ...given,
});
const ingredient = (name: string, price: number, roles = ['add', 'remove']) =>
  group(
    name,
    name,
    { kind: 'ingredient' },
    roles.map((role) =>
      option(`${name}-${role}`, role === 'add' ? `Extra ${name}` : `Senza ${name}`, role === 'add' ? price : 0, role),
    ),
  );
const GROUPS = [
  group('cottura', 'Cottura', { minSelect: 1, maxSelect: 1 }, [
    option('sangue', 'Al sangue'),
    option('media', 'Media'),
    option('ben', 'Ben cotta'),
    option('meno', 'Senza contorno, meno di tutto', -5000),
  ]),
  group(
    'salse',
    'Salse e aggiunte',
    { maxSelect: 3 },
    ['Maionese', 'Pomodòro', 'Crème fraîche', 'Salsa verde alle erbe del giardino'].map((n, i) =>
      option(`s${i}`, n, i * 50),
    ),
  ),
  ingredient('Mozzarella di bufala', 250),
  ingredient('Cipolla', 0, ['remove']),
  ingredient('Prosciutto crudo di Parma', 300, ['add']),
];
const many = Number(asked.get('options') ?? 0);
if (many)
  GROUPS.push(
    group(
      'tanti',
      'Ingredienti a scelta',
      {},
      Array.from({ length: many }, (_, i) => option(`m${i}`, `${NAMES[i % 7]} ${i}`, i * 10)),
    ),
  );

function fill(db: LocalDb): void {
  db.exec(
    'DELETE FROM work_order_item; DELETE FROM work_order; DELETE FROM catalog_entity; DELETE FROM outbox_command',
  );
  addOrder(db, 'o');
  const categories = Number(asked.get('categories') ?? 20);
  const products = Number(asked.get('products') ?? 5000);
  const rows: [string, string, object][] = [['menu', 'm', { id: 'm', name: 'Sala', slug: 'sala', position: 0 }]];
  const placed = new Map<string, string[]>();
  const categoryIdOf = (i: number) => `c${String(i).padStart(3, '0')}`;
  for (let p = 0; p < products; p++) {
    const id = `p${String(p).padStart(5, '0')}`;
    const categoryId = categoryIdOf(p % categories);
    const position = Math.floor(p / categories);
    placed.set(categoryId, [...(placed.get(categoryId) ?? []), id]);
    const kind = position % 11;
    const priceCents = kind === 3 || kind === 7 ? null : 450 + (p % 40) * 50;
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
        priceCents,
        vatRatePercent: priceCents && 10,
        askPrice: kind === 7 ? { vatRatePercent: 10 } : null,
        askName: false,
        color: COLORS[position % 6],
        placements: [{ categoryId, position }],
        modifierGroups: kind === 2 ? GROUPS : [],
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
        parentCategoryId: i === 1 ? categoryIdOf(0) : null,
        position: i,
        color: COLORS[i % 6],
        productIds: placed.get(id) ?? [],
      },
    ]);
  }
  for (const [i, name] of ['Antipasti', 'Primi', 'Secondi', 'Dolci'].entries())
    if (asked.get('courses') !== '0') rows.push(['courseMarker', `k${i}`, { id: `k${i}`, name, position: i }]);
  db.transaction(() => {
    for (const [kind, id, payload] of rows)
      db.run(`INSERT INTO catalog_entity VALUES (?, ?, ?, ?, '')`, [kind, id, HERE, JSON.stringify(payload)]);
  });
  const lines = Number(asked.get('lines') ?? 5);
  for (let i = 0; i < lines; i++)
    addItem(db, 'o', `l${i}`, {
      name: NAMES[i % 7],
      productId: 'p00040',
      sortIndex: i,
      status: i < 2 ? 'fired' : 'new',
    });
}

const MENU = { id: 'm', name: 'Sala' };

function Page({ db }: { db: LocalDb }) {
  const [, redraw] = useReducer((n: number) => n + 1, 0);
  const [said, say] = useState('');
  const [target, open] = useState<ModifierTarget | null>(null);
  const [courseOpen, openCourses] = useState(false);
  const [activeId, activate] = useState<string | null>(null);
  const [entryKey, showActions] = useState<string | null>(null);
  const isWide = useIsWide();
  const [pick] = useState(() => (productId: string) => {
    const product = readProducts(db, HERE).find(({ id }) => id === productId)!;
    const picked = productPick(product);
    performance.mark('tap');
    if (picked.kind !== 'add') return say(`${picked.kind} ${product.name}`);
    if (picked.modifiers) {
      return open({
        mode: 'new',
        product,
        lineName: product.name,
        unitPriceCents: picked.unitPriceCents,
        vatRateBasisPoints: picked.vatRateBasisPoints,
        orderId: 'o',
        line: { quantity: 1, unitPriceCents: null },
      });
    }
    doAddOrderItem(db, {
      orderId: 'o',
      productId,
      name: product.name,
      unitPriceCents: picked.unitPriceCents,
      vatRateBasisPoints: 1000,
      quantity: 1,
    });
    redraw();
  });
  const items = readItems(db, 'o');
  const lines = items.map(toCourseEntryLine);
  const configured = readCourseMarkers(db, HERE);
  const { entries } = buildCourseEntries({ configured, lines, activeId });
  const actions = useCourseActionsTarget({ db, orderId: 'o', entries, lines, configured, entryKey });
  const existing = readItem(db, 'l0');
  const appearance = asked.get('style')
    ? {
        tileStyle: { products: asked.get('style') as 'filled', categories: asked.get('style') as 'filled' },
        textSize: { general: (asked.get('scale') ?? 'M') as 'M' },
      }
    : undefined;
  const openExisting = () => {
    const product = readProducts(db, HERE).find(({ modifierGroups }) => modifierGroups.length > 0)!;
    open({
      mode: 'existing',
      product,
      lineName: existing!.name,
      unitPriceCents: 1500,
      orderId: 'o',
      itemId: 'l0',
      note: 'ben calda',
      fired: true,
      current: [],
    });
  };
  const courses = (
    <CoursesColumn
      variant={isWide ? 'column' : 'strip'}
      entries={entries}
      activeId={activeId}
      onPressEntry={(entry) => {
        if (entry.state === 'present')
          return activate(activeId === entry.markers.at(-1)! ? null : entry.markers.at(-1)!);
        activate(
          doAddCourse(db, 'o', entry.productId === null ? null : { productId: entry.productId, name: entry.name }),
        );
      }}
      onPressMarker={(id) => activate(activeId === id ? null : id)}
      onLongPressEntry={({ key }) => showActions(key)}
    />
  );
  return (
    <View style={styles.page}>
      <View style={styles.bar}>
        <PosButton label="Segue" onPress={() => openCourses(true)} />
        <PosButton label="Riga" onPress={openExisting} />
        <PosText testID="count">{items.length}</PosText>
        <PosText testID="said" numberOfLines={1}>
          {said}
        </PosText>
      </View>
      {!isWide && asked.get('show') === 'courses' && <View>{courses}</View>}
      <View style={styles.body}>
        {isWide && <View style={styles.side}>{courses}</View>}
        <RegisterAppearanceProvider appearance={appearance}>
          <MenuPanel
            db={db}
            locationId={HERE}
            channel="dine_in"
            menu={asked.has('nomenu') ? null : MENU}
            columns={Number(asked.get('columns') ?? (isWide ? 4 : 3))}
            canWrite={!asked.has('locked')}
            onPick={pick}
          />
        </RegisterAppearanceProvider>
      </View>
      <ModifierDialog
        target={target}
        canWrite={!asked.has('locked')}
        narrow={!isWide}
        onDismiss={() => open(null)}
        onConfirm={(choice) => {
          say(JSON.stringify(choice));
          (window as unknown as { confirmed: number }).confirmed =
            ((window as unknown as { confirmed: number }).confirmed ?? 0) + 1;
          open(null);
        }}
        lineControls={
          target?.mode === 'existing' && existing
            ? {
                quantity: existing.quantity,
                canStep: true,
                canSplit: existing.quantity > 1,
                onStep: (by) => {
                  doUpdateItemQuantity(db, 'l0', Math.max(1, readItem(db, 'l0')!.quantity + by));
                  redraw();
                },
                onSplit: (carry) => open({ ...target, fired: false, itemId: 'l1', carry }),
              }
            : null
        }
      />
      <CourseDialog
        db={db}
        orderId="o"
        visible={courseOpen}
        canWrite={!asked.has('locked')}
        onDismiss={() => openCourses(false)}
        onChanged={redraw}
        onSendCourse={(id) => say(`manda ${id}`)}
      />
      <CourseActionsDialog
        target={actions?.target ?? null}
        onAddAnother={() => say('altro')}
        onSendLast={() => say('vai')}
        onRemoveLast={() => say('elimina')}
        onDismiss={() => showActions(null)}
      />
    </View>
  );
}

function Root() {
  const [db, setDb] = useState<LocalDb | null>(null);
  const [isOpen, setOpen] = useState(!asked.has('wait'));
  useState(() => {
    void Promise.all([prepareSqlite(), loadIconFont()]).then(() => {
      const opened = openTillDb('menu-pieces.sqlite');
      fill(opened);
      readProducts(opened, HERE);
      setDb(opened);
    });
  });
  return (
    <SafeAreaProvider>
      <TouchRoot>
        <Screen>{db && (isOpen ? <Page db={db} /> : <PosButton label="Apri" onPress={() => setOpen(true)} />)}</Screen>
      </TouchRoot>
    </SafeAreaProvider>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  bar: { flexDirection: 'row', gap: 8, alignItems: 'center' },
  body: { flex: 1, flexDirection: 'row' },
  side: { width: 160 },
});

registerRootComponent(Root);
