import { beforeEach, expect, it, vi } from 'vitest';
import { RemoveOrderItemDocument } from '../../api/operations/orders/orders';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { readOrder } from '../../store/orders/work-order';
import { removeItemsAbsentFrom } from '../../store/orders/work-order-item';
import { doUpdateItemQuantity } from '../../sync/gestures/lines/item-quantity';
import { recentlyTold } from '../../sync/outbox/queue/refusal-memories';
import { openEvening } from '../../sync/send/refusals/evening-fixture';
import { roundHeads, sendAll } from '../../sync/send/send-passes';
import { openTillWithCloud, type TillWithCloud } from '../../sync/send/till-fixture';
import { collectIssues } from '../collect-issues';
import { noteLines, readRecentNotes } from './recent-notes';
import { toldText } from './told-text';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

it('says what has become of a gesture that the cloud refused', async () => {
  const evening = await openEvening();
  const { db, state, octopus } = evening;
  state.products.put({ ...state.products.get('tiramisu')!, status: 'disabled' });
  await evening.elsewhere(RemoveOrderItemDocument, { id: octopus });
  doUpdateItemQuantity(db, octopus, 2);
  evening.finish();
  await evening.drain();
  expect(recentlyTold(db).map((told) => toldText(db, told).replace(/\d\d:\d\d/, 'HH:MM'))).toEqual([
    "Polpo e patate, ordine #1, HH:MM: Questa riga è stata tolta dall'ordine su un altro dispositivo. Vale quello che c’è su Brimel.",
    'Tiramisù, ordine #1, HH:MM: Questo prodotto non ha un prezzo per la sala. È sul conto come voce libera, al prezzo che il cliente ha visto. In cucina non è uscito nessun foglio.',
  ]);
});

it('names the dish that came too late for a bill, also once the order was read again without it', async () => {
  const { db, state, orderId, pizza, octopus, add, drain } = await openEvening();
  const menu = [{ id: 'tiramisu', payload: { id: 'tiramisu', name: 'Tiramisù' } as never }];
  replaceCatalog(db, 'product', 'porto', menu, new Date().toISOString());
  state.orders.put({ ...state.orders.get(orderId)!, status: 'closed' });
  add(orderId, 'tiramisu');
  await drain();
  removeItemsAbsentFrom(db, orderId, [pizza, octopus]);
  expect(noteLines(db, 'porto', readRecentNotes(db, false)).map(({ text }) => text)).toEqual([
    'Ordine #1 chiuso altrove: Tiramisù non è stato aggiunto. In cucina non è uscito nessun foglio.',
  ]);
  const [issue] = collectIssues(db);
  expect(issue!.params).toContainEqual({ key: 'item', value: 'Tiramisù' });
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
  expect(noteLines(till.db, 'porto', readRecentNotes(till.db, false))).toEqual([
    { text: expect.stringMatching(/^ordine #\d, .*Trovi l’ordine «Al banco»/), tone: 'danger' },
  ]);
});
