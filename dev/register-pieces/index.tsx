import { registerRootComponent } from 'expo';
import { useEffect, useReducer, useState, type ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { prepareSqlite } from '../../src/platform/sqlite/index';
import { OrderLines } from '../../src/register/lines/order-lines';
import { createSelectionStore } from '../../src/register/selection/selection-store';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { addItem, addOrder } from '../../src/store/orders/order-fixtures';
import { readItem } from '../../src/store/orders/work-order-item';
import { doAddOrderItem } from '../../src/sync/gestures/lines/add-item';
import { doUpdateItemQuantity } from '../../src/sync/gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../../src/sync/gestures/lines/remove-item';
import { doReorderOrderItems } from '../../src/sync/gestures/lines/reorder-items';
import { PosButton } from '../../src/ui/kit/controls/pos-button';
import { Screen } from '../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../src/ui/kit/text/icon-font';
import { PosText } from '../../src/ui/kit/text/pos-text';
import { TextScale } from '../../src/ui/kit/text/text-scale';

const DISHES = ['Margherita', 'Tagliatelle al ragù di cinghiale', 'Acqua naturale 0,75', 'Tiramisù', 'Spaghetti alle vongole veraci con bottarga'];
const asked = new URLSearchParams(window.location.search);
const count = Number(asked.get('lines') ?? 60);

function fill(db: LocalDb): void {
  db.exec('DELETE FROM work_order_item; DELETE FROM work_order');
  addOrder(db, 'o');
  addItem(db, 'o', 'cover', { type: 'cover', name: 'Coperto', quantity: 4, unitPriceCents: 250 });
  for (let index = 1; index <= count; index++) {
    const id = `line-${index}`;
    const sortIndex = index * 10;
    if (index % 12 === 0) {
      addItem(db, 'o', id, { type: 'course', name: index % 24 ? '' : 'Secondi', sortIndex, unitPriceCents: 0, coursePrintedAt: index === 12 ? '2026-03-01T19:05:00Z' : null });
      continue;
    }
    const quantity = 1 + (index % 3);
    addItem(db, 'o', id, { name: DISHES[index % 5], sortIndex, quantity, productId: 'p', status: index < 8 ? 'fired' : 'new', note: index % 9 ? null : 'senza glutine, tavolo allergico' });
    if (index % 7 === 0) addItem(db, 'o', `${id}-m`, { parentId: id, name: 'Mozzarella di bufala', unitPriceCents: 200, quantity, sortIndex: 0 });
    if (index % 14 === 0) addItem(db, 'o', `${id}-n`, { parentId: id, name: 'Ben cotta', unitPriceCents: 0, quantity, sortIndex: 1 });
  }
  if (asked.has('discount')) {
    for (const id of ['d1', 'd2']) addItem(db, 'o', id, { type: 'discount', name: 'Sconto', unitPriceCents: -500, sortIndex: 9999 });
  }
}

function Page({ db, close }: { db: LocalDb; close: () => void }): ReactElement {
  useEffect(() => void requestAnimationFrame(() => setTimeout(() => performance.mark('lines'))), []);
  const [, redraw] = useReducer((n: number) => n + 1, 0);
  const [selection] = useState(createSelectionStore);
  const [said, say] = useState('');
  const [active, setActive] = useState<string | null>(asked.get('course'));
  const add = () => {
    doAddOrderItem(db, { orderId: 'o', productId: 'p', name: 'Caffè', unitPriceCents: 120, vatRateBasisPoints: 1000, quantity: 1 });
    redraw();
  };
  return (
    <View style={styles.page}>
      <View style={[styles.column, { width: Number(asked.get('width') ?? 286) }]}>
        <TextScale scale={Number(asked.get('scale') ?? 1)}>
          <OrderLines
            db={db}
            orderId="o"
            selection={selection}
            activeCourseId={active}
            onToggle={(ids) => void selection.toggle(ids)}
            onBlocked={say}
            onReorder={asked.has('fixed') ? undefined : (ids) => {
              const moved = doReorderOrderItems(db, 'o', ids);
              say(`moved ${moved}`);
              redraw();
              return moved;
            }}
            onStep={(itemId, by) => {
              const quantity = readItem(db, itemId)!.quantity + by;
              if (quantity > 0) doUpdateItemQuantity(db, itemId, quantity);
              else doRemoveOrderItem(db, { orderId: 'o', itemId });
              redraw();
            }}
            onSplit={(id) => say(`split ${id}`)}
            canSplit={(line) => line.quantity > 1}
          />
        </TextScale>
      </View>
      <View style={styles.side}>
        <PosButton label="Caffè" onPress={add} />
        <PosButton label="Chiudi" onPress={close} />
        <PosButton label="Corso" onPress={() => setActive(active ? null : 'line-12')} />
        <PosText testID="said">{said}</PosText>
      </View>
    </View>
  );
}

function Root() {
  const [db, setDb] = useState<LocalDb | null>(null);
  const [isOpen, setOpen] = useState(!asked.has('wait'));
  useState(() => {
    void Promise.all([prepareSqlite(), loadIconFont()]).then(() => {
      const opened = openTillDb('pieces.sqlite');
      fill(opened);
      performance.mark('ready');
      setDb(opened);
    });
  });
  return (
    <SafeAreaProvider>
      <TouchRoot>
        <Screen>{db && (isOpen ? <Page db={db} close={() => setOpen(false)} /> : <PosButton label="Apri" onPress={() => { performance.mark('ready'); setOpen(true); }} />)}</Screen>
      </TouchRoot>
    </SafeAreaProvider>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, flexDirection: 'row' },
  column: { height: '60%', borderRightWidth: 1, borderColor: '#ccc' },
  side: { flex: 1, padding: 8, gap: 8 },
});

registerRootComponent(Root);
