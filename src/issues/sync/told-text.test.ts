import { beforeEach, expect, it, vi } from 'vitest';
import { RemoveOrderItemDocument } from '../../api/operations/orders/orders';
import { troubleText } from '../../domain/troubles/trouble';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { removeItemsAbsentFrom } from '../../store/orders/work-order-item';
import { doUpdateItemQuantity } from '../../sync/gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../../sync/gestures/lines/remove-item';
import { doCloseOverpaidOrder } from '../../sync/gestures/order/order-life';
import { openEvening } from '../../sync/send/refusals/evening-fixture';
import { roundHeads, sendAll } from '../../sync/send/send-passes';
import { openTillWithCloud, type TillWithCloud } from '../../sync/send/till-fixture';
import { collectIssues } from '../collect-issues';
import { outcomeTroubles } from './outcome-troubles';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

const told = (db: LocalDb) => outcomeTroubles(db).map((trouble) => troubleText(trouble).replace(/\d\d:\d\d/, 'HH:MM'));

it('says what has become of a gesture that the cloud refused', async () => {
  const evening = await openEvening();
  const { db, state, octopus } = evening;
  state.products.put({ ...state.products.get('tiramisu')!, status: 'disabled' });
  await evening.elsewhere(RemoveOrderItemDocument, { id: octopus });
  doUpdateItemQuantity(db, octopus, 2);
  evening.finish();
  await evening.drain();
  expect(told(db)).toEqual([
    "Ordine #1: Polpo e patate, HH:MM: Questa riga è stata tolta dall'ordine su un altro dispositivo. Vale quello che c’è su Brimel.",
    'Ordine #1: Tiramisù, HH:MM: Questo prodotto non ha un prezzo per la sala. È sul conto come voce libera, al prezzo che il cliente ha visto. In cucina non è uscito nessun foglio.',
  ]);
});

it('names the dishes that came too late for a bill, also once the order was read again without it', async () => {
  const { db, state, orderId, pizza, octopus, add, drain } = await openEvening();
  const menu = [{ id: 'tiramisu', payload: { id: 'tiramisu', name: 'Tiramisù' } as never }];
  replaceCatalog(db, 'product', 'porto', menu, new Date().toISOString());
  state.orders.put({ ...state.orders.get(orderId)!, status: 'closed' });
  doUpdateItemQuantity(db, octopus, 3);
  add(orderId, 'tiramisu');
  await drain();
  removeItemsAbsentFrom(db, orderId, [pizza, octopus]);
  expect(told(db)).toEqual([
    'Ordine #1: 2 Polpo e patate, 1 Tiramisù, €34,00: su nessun conto. In cucina non è uscito nessun foglio.',
  ]);
  expect(collectIssues(db).flatMap(({ params }) => params)).toContainEqual({ key: 'item', value: 'Tiramisù' });
});

it('sends whoever gave money back to the till that had closed the same bill before', async () => {
  const { db, state, orderId, octopus, take, drain } = await openEvening();
  take(orderId, 2150);
  await drain();
  doRemoveOrderItem(db, { orderId, itemId: octopus });
  doCloseOverpaidOrder(db, orderId, 1400);
  state.orders.put({ ...state.orders.get(orderId)!, status: 'closed' });
  await drain();
  expect(told(db)).toContainEqual(
    expect.stringMatching(/mancano €14,00\. Al cliente sono tornati €14,00, .*Chiedi là se li ha ridati anche lei/),
  );
});

const TABLE = 'porto-tavolo-4';

it.each([
  [
    'was joined with another',
    ({ cloud: { state } }: TillWithCloud) =>
      void state.tables.put({ ...state.tables.get(TABLE)!, coveredById: 'porto-tavolo-5' }),
  ],
  ['still has the bill of others', (till: TillWithCloud) => void till.open(TABLE)],
])('says where to find an order whose table %s', async (_what, takeTable) => {
  const till = openTillWithCloud();
  const send = async () => {
    while (roundHeads(till.db).length > 0) await sendAll(till.sender, till.db);
  };
  takeTable(till);
  await send();
  const orderId = till.open(TABLE);
  await send();
  expect(readOrder(till.db, orderId)).toMatchObject({ status: 'open', tableId: null });
  expect(told(till.db)).toEqual([expect.stringMatching(/^Ordine #\d: .*Trovi l’ordine «Al banco»/)]);
});
