import type { GraphqlExecutor, OperationDocument } from '../../src/api/graphql-executor';
import type { JsonObject } from '../../src/domain/json';
import { replaceCatalog } from '../../src/store/catalogue/catalogue-store';
import { readProducts } from '../../src/store/catalogue/readers/products';
import { findCustomerByPhone } from '../../src/store/customers/search/contact-search';
import { customerListView } from '../../src/store/customers/search/customer-search';
import { migrate } from '../../src/store/db/migrate';
import { openNativeDb } from '../../src/store/db/open';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb, SqlValue } from '../../src/store/local-db';
import { readOrder } from '../../src/store/orders/work-order';
import { readItems, removeItemsAbsentFrom } from '../../src/store/orders/work-order-item';
import { doAddOrderItem } from '../../src/sync/gestures/lines/add-item';
import { doSetOrderNote } from '../../src/sync/gestures/lines/notes';
import { doCreateOrder } from '../../src/sync/gestures/order/order-life';
import { nextSendable } from '../../src/sync/outbox/queue/next-sendable';
import type { CommandSender } from '../../src/sync/send/command-sender';
import { sendAll } from '../../src/sync/send/send-passes';
import { applyOrderSnapshot } from '../../src/sync/snapshots/apply-order-snapshots';
import { localOrderSnapshot } from '../../src/sync/snapshots/local-order-snapshot';
import { afterAWrite, type HotPath } from './compare';
import { LOCATION } from './large-till';

const PANSOTI = { name: 'Pansoti', unitPriceCents: 1200, vatRateBasisPoints: 1000, quantity: 1 };
const CHOICE = { unitPriceCents: 100, vatRateBasisPoints: 1000 };
const CHOICES = ['olive', 'capperi'].map((name) => ({ ...CHOICE, optionId: name, productId: name, name }));

const openOrder = (db: LocalDb) =>
  doCreateOrder(db, { locationId: LOCATION, tableId: null, channel: 'dine_in', people: 0 });

const settleQueue = (db: LocalDb) => db.run(`UPDATE outbox_command SET state = 'done' WHERE state = 'pending'`);

/** A long table: 60 lines, and nothing of it left to send. */
export function openLargestOrder(db: LocalDb): string {
  const orderId = openOrder(db);
  for (const { id: productId } of readProducts(db, LOCATION).slice(0, 60)) {
    doAddOrderItem(db, { orderId, productId, ...PANSOTI });
  }
  settleQueue(db);
  return orderId;
}

/** What a finger waits for. */
export function readingPaths(db: LocalDb, orderId: string): HotPath[] {
  const written = afterAWrite(db);
  const lines = readItems(db, orderId).map(({ id }) => id);
  const productId = readProducts(db, LOCATION)[0]!.id;
  return [
    {
      name: 'leggere un conto di 60 righe',
      path: () => [readOrder(written, orderId), readItems(written, orderId)],
      bare: () => [
        db.all('SELECT * FROM work_order WHERE id = ?', [orderId]),
        db.all('SELECT * FROM work_order_item WHERE order_id = ? ORDER BY sort_index, id', [orderId]),
      ],
    },
    {
      name: 'leggere i prodotti, dalla seconda volta',
      path: () => readProducts(written, LOCATION),
      bare: () =>
        db.all(`SELECT payload FROM catalog_entity WHERE kind = 'product' AND location_id = ? ORDER BY id`, [LOCATION]),
    },
    {
      name: 'cercare un cliente per nome',
      path: () => customerListView(written, LOCATION, 'fontana 19'),
      bare: () =>
        db.all(
          `SELECT payload FROM catalog_entity
            WHERE kind = 'customer' AND location_id = ? AND payload ->> '$.lastName' LIKE '%fontana 19%' LIMIT 61`,
          [LOCATION],
        ),
    },
    {
      name: 'trovare chi telefona',
      path: () => findCustomerByPhone(written, LOCATION, '333 0012345'),
      bare: () =>
        db.all(
          `SELECT payload FROM catalog_entity
            WHERE kind = 'contact' AND location_id = ? AND payload ->> '$.phone' = '+393330012345'`,
          [LOCATION],
        ),
    },
    {
      name: 'aggiungere un piatto con due varianti e rileggere il conto',
      path: (till) => {
        doAddOrderItem(till, { orderId, productId, ...PANSOTI, modifiers: CHOICES });
        return [readOrder(till, orderId), readItems(till, orderId)];
      },
      after: () => {
        removeItemsAbsentFrom(db, orderId, lines);
        db.run('DELETE FROM outbox_command WHERE order_id = ? AND state = ?', [orderId, 'pending']);
      },
    },
  ];
}

/** What goes on behind the finger, and must not be felt. */
export function backgroundPaths(db: LocalDb, orderId: string): HotPath[] {
  const snapshot = localOrderSnapshot(db, orderId, new Date().toISOString())!;
  const products = readProducts(db, LOCATION).map((payload) => ({ id: payload.id, payload }));
  let news = 0;
  return [
    {
      name: 'applicare un conto dal cloud in cui è cambiata una riga',
      path: (till) => {
        const at = new Date(Date.now() + (news += 1) * 1000).toISOString();
        const [first, ...others] = snapshot.items;
        const items = [{ ...first!, note: `nota ${news}` }, ...others];
        return applyOrderSnapshot(till, { ...snapshot, items, updatedAt: at, askedAt: at });
      },
    },
    {
      name: 'riscrivere un menu in cui è cambiato un prodotto',
      runs: 15,
      path: (till) => {
        const [first, ...others] = products;
        const changed = { ...first!, payload: { ...first!.payload, name: `Pansoti ${(news += 1)}` } };
        replaceCatalog(till, 'product', LOCATION, [changed, ...others], new Date().toISOString());
      },
      bare: () =>
        db.run(
          `INSERT INTO catalog_entity (kind, location_id, id, payload, synced_at)
            SELECT 'product', ?, value ->> '$.id', value, ''
            FROM json_each(?) AS wanted
            WHERE NOT EXISTS (
              SELECT 1 FROM catalog_entity
                WHERE kind = 'product' AND location_id = ? AND id = wanted.value ->> '$.id' AND payload = wanted.value
            )
            ON CONFLICT (kind, location_id, id) DO UPDATE SET payload = excluded.payload`,
          [LOCATION, JSON.stringify(products.map(({ payload }) => payload)), LOCATION],
        ),
    },
  ];
}

/** The queue of a till whose network has been gone since lunch, and its way out when it comes back. */
export async function queuePaths(db: LocalDb, cloud: GraphqlExecutor): Promise<HotPath[]> {
  const orders = Array.from({ length: 100 }, () => openOrder(db));
  const answers = new Map<unknown, unknown>();
  const promptCloud: CommandSender = {
    async execute<Data, Variables>(document: OperationDocument<Data, Variables>, variables?: Variables) {
      const { id, orderId } = (variables as { input: JsonObject }).input;
      if (orderId !== undefined) return { setOrderNote: answers.get(orderId) } as Data;
      const answer = await cloud.execute(document, variables);
      answers.set(id, (answer as JsonObject).createOrder);
      return answer;
    },
  };
  await sendAll(promptCloud, db);
  for (let note = 0; note < 50; note += 1) for (const order of orders) doSetOrderNote(db, order, `nota ${note}`);
  const from = db.all<{ seq: number }>(`SELECT min(seq) AS seq FROM outbox_command WHERE state = 'pending'`)[0]!.seq;

  const queued = `state IN ('pending', 'sending')`;
  return [
    {
      name: 'trovare i prossimi comandi da spedire fra 5.000',
      path: () => nextSendable(db),
      bare: () =>
        db.all(`SELECT * FROM outbox_command
          WHERE seq IN (SELECT min(seq) FROM outbox_command WHERE ${queued} GROUP BY order_id)`),
    },
    {
      name: 'spedire 1.000 comandi a un cloud che risponde subito',
      runs: 5,
      path: async (till) => {
        for (let pass = 0; pass < 10; pass += 1) await sendAll(promptCloud, till);
      },
      after: () => db.run(`UPDATE outbox_command SET state = 'pending' WHERE seq >= ?`, [from]),
    },
  ];
}

export function firstStart(folder: string): HotPath[] {
  let files = 0;
  const newFile = () => openNativeDb(`first-${(files += 1)}.sqlite`, folder);
  const recorder = newFile();
  const statements: [sql: string, params?: readonly SqlValue[]][] = [];
  const heard = (sql: string, params?: readonly SqlValue[]) => {
    statements.push([sql, params]);
    return recorder.run(sql, params);
  };
  migrate({ ...recorder, exec: heard, run: heard });
  recorder.close();
  return [
    {
      name: 'aprire la cassa per la prima volta su un dispositivo',
      runs: 15,
      path: () => openTillDb(`first-${(files += 1)}.sqlite`, folder).close(),
      bare: () => {
        const db = newFile();
        db.transaction(() => {
          for (const statement of statements) db.run(...statement);
        });
        db.close();
      },
    },
  ];
}
