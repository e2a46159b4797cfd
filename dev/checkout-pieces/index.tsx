/*
 * Mounts the real checkout dialogs over a local database with one invented order, so that they can
 * be tried without the rest of the till. The query string picks the scene: number of lines,
 * customers, discount, offline, missing printer and so on. Root prepares the database and the
 * printing stubs, then hands the database to Page, whose buttons open the dialogs in their
 * different modes. The dialogs write to that same database, and Page reads its state line afresh
 * from it on each render.
 */
import { registerRootComponent } from 'expo';
import { useReducer, useState } from 'react';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SubtotalDialog } from '../../src/checkout/amount/subtotal-dialog';
import { Checkout } from '../../src/checkout/dialog/checkout';
import { readBill } from '../../src/checkout/dialog/bill';
import { CheckoutDialog } from '../../src/checkout/dialog/checkout-dialog';
import { setCheckoutPrinting } from '../../src/checkout/services/checkout-printing';
import { createCheckoutServices } from '../../src/checkout/services/checkout-services';
import { prepareSqlite } from '../../src/platform/sqlite/index';
import type { CheckoutOpened } from '../../src/register/screen/register-dialog';
import { writeActivePermissions } from '../../src/store/catalogue/active-permissions';
import { replaceCatalog } from '../../src/store/catalogue/catalogue-store';
import { emptyCustomerFields } from '../../src/store/customers/customer-fields';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { addItem, addOrder } from './fixtures';
import { orderTotals } from '../../src/store/orders/order-totals';
import { readOrder } from '../../src/store/orders/work-order';
import { remainingCentsOf } from '../../src/store/payments/collected-money';
import { writeSessionChoice } from '../../src/store/settings/session-choice';
import { PosButton } from '../../src/ui/kit/controls/pos-button';
import { Screen } from '../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../src/ui/kit/text/icon-font';
import { PosText } from '../../src/ui/kit/text/pos-text';

const asked = new URLSearchParams(window.location.search);
const HERE = 'trattoria';
/**
 * Without a lines parameter the order has 6 lines, besides the cover and the added toppings.
 */
const count = Number(asked.get('lines') ?? 6);
const NAMES = [
  'Margherita',
  'Spaghetti alle vongole veraci con bottarga',
  'Acqua naturale 0,75',
  'Tiramisù',
  'Bistecca alla fiorentina',
];

/**
 * Empties the tables before filling them, so that a reload starts from the same bill even when the
 * named database has kept its rows. The scene depends on the query string alone.
 */
function fill(db: LocalDb): void {
  db.exec(
    'DELETE FROM work_order_item; DELETE FROM work_order; DELETE FROM catalog_entity; DELETE FROM outbox_command; DELETE FROM local_payment',
  );
  addOrder(db, 'o', { people: 4, customerId: asked.get('customer') });
  addItem(db, 'o', 'cover', { type: 'cover', name: 'Coperto', quantity: 4, unitPriceCents: 250, sortIndex: -1 });
  // Names, quantities and prices follow from the index, so a given count yields the same bill each
  // time. For i = 5 the line is Margherita again, quantity 1 + 2 = 3, at 450 + 750 = 1200 cents,
  // with sortIndex 50.
  for (let i = 0; i < count; i++) {
    addItem(db, 'o', `l${i}`, {
      name: NAMES[i % 5],
      quantity: 1 + (i % 3),
      unitPriceCents: 450 + i * 150,
      sortIndex: i * 10,
    });
    // Each fifth line, beginning with the first, gets a child item, so that lines with additions
    // are covered too; with 6 lines these are l0 and l5.
    if (i % 5 === 0)
      addItem(db, 'o', `m${i}`, {
        name: 'Mozzarella di bufala',
        parentId: `l${i}`,
        unitPriceCents: 200,
        quantity: 1,
        sortIndex: 1,
      });
  }
  // The discount is an item with a negative price. Its sortIndex stays above those of the dishes
  // up to 1000 lines, where the last one has 9990.
  if (asked.has('discount'))
    addItem(db, 'o', 'd', { type: 'discount', name: 'Sconto', unitPriceCents: -500, sortIndex: 9999 });
  // Replaces all records of one kind at this location, so each kind must be put in a single call;
  // a second call for the same kind would not add to the first.
  const put = (kind: never, ...records: object[]) =>
    replaceCatalog(db, kind, HERE, records.map((payload: any) => ({ id: payload.id, payload })) as never, '');
  if (!asked.has('noprovider')) put('receiptProvider' as never, { id: 'x', receiptProvider: 'acube_smart_receipt' });
  // The card terminal below is stored in either case; only with pos in the query does this till
  // point to it.
  put('terminal' as never, { id: 't', name: 'Cassa', posId: asked.has('pos') ? 'pos' : null });
  put('cardTerminal' as never, { id: 'pos', name: 'Banco', enabled: true, ip: '1.1.1.1', port: 1, tid: '1' });
  // The given facts are spread last, so they win over the empty fields and over the kind: lite
  // replaces fiscal that way.
  const who = (id: string, facts: object) => ({ ...emptyCustomerFields(), kind: 'fiscal', id, ...facts });
  // Three customers with differing sets of fields come first, then as many generated ones as the
  // query asks for, 80 by default. Number 7 gets the VAT number IT10000000007, so the numbers
  // differ but keep their length.
  const customers = [
    who('rossi', {
      companyName: 'Rossi Impianti S.r.l.',
      vatNumber: 'IT01234567890',
      legalStreet: 'Via Garibaldi',
      legalHouseNumber: '12',
      legalPostalCode: '16124',
      legalCity: 'Genova',
      legalProvince: 'GE',
      sdiRecipientCode: 'ABC1234',
    }),
    who('bianchi', { firstName: 'Maria', lastName: 'Bianchi Rossetti', fiscalCode: 'BNCMRA80A41D969X' }),
    who('lite', { kind: 'lite', nickname: 'Il rosso del porto' }),
    ...Array.from({ length: Number(asked.get('customers') ?? 80) }, (_, i) =>
      who(`c${i}`, {
        companyName: `Trattoria Numero ${i}`,
        vatNumber: `IT${String(10000000000 + i)}`,
        legalCity: 'Savona',
        legalStreet: 'Via',
        legalPostalCode: '17100',
      }),
    ),
  ];
  put('customer' as never, ...customers);
  writeActivePermissions(db, HERE, ['order.write', 'payment.write', 'customer.write'] as never, '');
  writeSessionChoice(db, { locationId: HERE, terminalId: 't', menuId: 'm' });
}

/**
 * Holds which dialog is open and nothing about the order itself. Amounts, status and payment count
 * come from the database during render, so a change there shows only after something causes
 * another render.
 */
function Page({ db }: { db: LocalDb }) {
  // The counter's value is never read; raising it is what makes Page render and query the database
  // again after onChanged.
  const [, redraw] = useReducer((n: number) => n + 1, 0);
  const [opened, open] = useState<CheckoutOpened | null>(null);
  const [subtotal, showSubtotal] = useState(false);
  const [said, say] = useState('');
  // Built in the initializer so that one set of services lasts as long as Page does, instead of a
  // new one on each render.
  const [services] = useState(() => createCheckoutServices({ db, locationId: HERE, online: !asked.has('offline') }));
  // Puts the database and a few handles on window for scripts that drive the page from outside;
  // s4.ts calls timeView this way.
  Object.assign(window, {
    db,
    redraw,
    say,
    // Measures a Checkout of its own with empty callbacks, so the dialog on the screen is not
    // involved. It answers the mean milliseconds for building the view and for reading the bill.
    timeView: () => {
      const c = new Checkout(
        { orderId: 'o', quick: null },
        { db, locationId: HERE, services, onClose() {}, onChanged() {}, onPrebillDiscard() {} },
      );
      const time = (f: () => void) => {
        // One run before the clock starts keeps first-call costs out of the mean of the 50 that
        // follow.
        f();
        const t = performance.now();
        for (let i = 0; i < 50; i++) f();
        return (performance.now() - t) / 50;
      };
      return { view: time(() => c.view()), bill: time(() => readBill(db, 'o')) };
    },
  });
  const { totalCents } = orderTotals(db, 'o');
  // Returns a press handler rather than opening at once, which is why onCollect below has to call
  // the result itself. The given facts override the plain order with no quick method.
  const ask = (facts: Partial<CheckoutOpened>) => () => open({ orderId: 'o', quick: null, ...facts });
  return (
    <View style={{ padding: 16, gap: 8 }}>
      <PosText testID="state">{`totale ${totalCents} resta ${remainingCentsOf(db, 'o', totalCents)} ${readOrder(db, 'o')?.status} pagamenti ${db.all('SELECT 1 FROM local_payment').length} ${said}`}</PosText>
      <PosButton label="Cassa" onPress={ask({})} />
      <PosButton label="Contanti" onPress={ask({ quick: 'cash' })} />
      <PosButton label="Carta" onPress={ask({ quick: 'card' })} />
      <PosButton label="Fattura" onPress={ask({ invoice: { customerId: null } })} />
      <PosButton label="Subtotale" onPress={() => showSubtotal(true)} />
      {subtotal && (
        <SubtotalDialog
          dueCents={remainingCentsOf(db, 'o', totalCents)}
          partial={false}
          blockedReason={asked.get('blocked')}
          onCollect={() => (showSubtotal(false), ask({ quick: 'cash' })())}
          onDismiss={() => showSubtotal(false)}
        />
      )}
      <CheckoutDialog
        db={db}
        locationId={HERE}
        services={services}
        opened={opened}
        prebillMode={(asked.get('prebill') as never) ?? undefined}
        onPrebillDiscard={(signer) => say(`scarta ${signer}`)}
        onClose={() => open(null)}
        onChanged={redraw}
      />
    </View>
  );
}

function Root() {
  const [db, setDb] = useState<LocalDb | null>(null);
  // The state initializer is used to start the preparation once, during the first render; its
  // value is not kept. Until the promise resolves db is null and the screen stays empty.
  useState(() => {
    void Promise.all([prepareSqlite(), loadIconFont()]).then(() => {
      const opened = openTillDb('checkout-pieces.sqlite');
      fill(opened);
      const queued = { status: 'queued', printerId: 'p' } as const;
      const skipped = { status: 'skipped', reason: 'la stampante non risponde' } as const;
      // Set before setDb, because that call lets Page render and a checkout could then ask for
      // printing. With noprinter in the query, copies are reported as skipped while receipts still
      // count as queued.
      setCheckoutPrinting({
        emitReceipt: () => queued,
        printCopy: () => (asked.has('noprinter') ? skipped : queued),
        copyRoute: () => ({ ok: true, departmentId: 'd', printerId: 'p', copies: 1 }),
        noteSkippedPreBill() {},
      });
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
registerRootComponent(Root);
