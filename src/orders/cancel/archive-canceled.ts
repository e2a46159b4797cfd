import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosArchiveCanceledOrdersDocument,
  PosArchivedCanceledOrdersDocument,
  type ArchivedOrdersPage,
} from '../../api/operations/orders/past-orders';
import { OrderStatus } from '../../api/schema-enums';
import { counted } from '../../domain/counted';
import { DAY_MS } from '../../domain/time/time-zone';
import type { LocalDb } from '../../store/local-db';
import { removeArchivedCanceledOrders } from '../../store/orders/order-removal';
import { readOrdersByStatus } from '../../store/orders/work-order';

const PAGE_SIZE = 100;
const MAX_PAGES = 20;

const canceledHere = (db: LocalDb, locationId: string) => readOrdersByStatus(db, locationId, OrderStatus.Canceled);

/** Has the cloud archive the canceled orders of this till, and answers how many of them have left it. */
export async function archiveCanceledHere(cloud: GraphqlExecutor, db: LocalDb, locationId: string): Promise<number> {
  const orderIds = canceledHere(db, locationId).map(({ id }) => id);
  if (orderIds.length === 0) return 0;
  await cloud.execute(PosArchiveCanceledOrdersDocument, { input: { locationId, orderIds } });
  return pruneArchivedCanceled(cloud, db, locationId);
}

/** Takes away the canceled orders that the cloud has archived, whoever asked it to, and answers how many. */
export async function pruneArchivedCanceled(cloud: GraphqlExecutor, db: LocalDb, locationId: string): Promise<number> {
  const orders = canceledHere(db, locationId);
  if (orders.length === 0) return 0;
  const oldestMs = Math.min(...orders.map(({ createdAt }) => Date.parse(createdAt) || 0));
  const archived = await archivedAmong(cloud, locationId, new Set(orders.map(({ id }) => id)), oldestMs);
  return removeArchivedCanceledOrders(db, archived);
}

/** Which of the orders the cloud lists as archived. It lists the newest first, and years of them. */
export async function archivedAmong(
  cloud: GraphqlExecutor,
  locationId: string,
  wanted: ReadonlySet<string>,
  oldestMs: number,
): Promise<string[]> {
  const found = new Set<string>();
  let after: string | null = null;
  for (let page = 0; page < MAX_PAGES; page += 1) {
    const variables = { locationId, first: PAGE_SIZE, after };
    const answer: { ordersByLocation: ArchivedOrdersPage } = await cloud.execute(
      PosArchivedCanceledOrdersDocument,
      variables,
    );
    const { nodes, hasMore, endCursor } = answer.ordersByLocation;
    for (const { id } of nodes) if (wanted.has(id)) found.add(id);
    // The clock of the till that made an order may have been a little off.
    const isPast = Date.parse(nodes.at(-1)?.createdAt ?? '') < oldestMs - DAY_MS;
    if (found.size === wanted.size || !hasMore || isPast || endCursor === null) break;
    after = endCursor;
  }
  return [...found];
}

/** What the operator reads after an archive. */
export function archiveReport(archived: number, left: number): string {
  const done =
    archived === 0 ? 'Nessun ordine archiviato.' : `${counted(archived, 'ordine archiviato', 'ordini archiviati')}.`;
  if (left === 0) return done;
  return `${done} ${counted(left, 'resta', 'restano')} qui: l’annullo non è ancora arrivato al server, riprova tra poco.`;
}
