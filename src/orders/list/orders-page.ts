import { messageOf } from '../../domain/message-of';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { readTables } from '../../store/catalogue/readers/places';
import { DiskError } from '../../store/db/disk-error';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { refreshFromServer } from '../../sync/pull/manual-sync';
import { Observed } from '../../platform/observed';
import { archiveCanceledHere, archiveReport, pruneArchivedCanceled } from '../cancel/archive-canceled';
import { cancelOrder } from '../cancel/cancel-order';
import { OrdersInSight } from '../orders-in-sight';
import { countListedOrders, readListedOrders } from './listed-orders';
import { LOCAL_TAB_STATUS, localRow, type LocalTab, type OrderListRow, type OrdersTab } from './order-rows';

export interface OrdersState {
  tab: OrdersTab;
  /** Of the tab, when this till holds them. */
  rows: readonly OrderListRow[];
  counts: Readonly<Record<LocalTab, number>>;
  readAt: Date;
  /** The last thing that didn't work. */
  failure: string | null;
  /** What became of the last archive. */
  report: string | null;
  isArchiving: boolean;
  isRefreshing: boolean;
}

const NOT_ARCHIVED = 'Archiviazione non riuscita: riprova.';
const NEEDS_NETWORK = 'Archiviazione non riuscita: serve la rete. Riprova.';

const DISCARDED_CLOSED = 'Alla cassa c’è un’altra persona: gli ordini scartati si riaprono con la password.';

/** A week has thousands of orders. */
export const LIST_EVERY_MS = 200;

/** The orders that this till holds, by where they stand. */
export class OrdersPage {
  readonly state: Observed<OrdersState>;
  private readonly db: LocalDb;
  private readonly engine: Pick<SyncEngine, 'kick' | 'noteServerReached'>;
  private readonly cloud: GraphqlExecutor;
  private readonly locationId: string;
  private readonly inSight: OrdersInSight;

  constructor(
    db: LocalDb,
    engine: Pick<SyncEngine, 'kick' | 'noteServerReached'>,
    cloud: GraphqlExecutor,
    locationId: string,
  ) {
    this.db = db;
    this.engine = engine;
    this.cloud = cloud;
    this.locationId = locationId;
    this.inSight = new OrdersInSight(db);
    this.state = new Observed<OrdersState>({
      tab: 'open',
      ...this.read('open'),
      failure: null,
      report: null,
      isArchiving: false,
      isRefreshing: false,
    });
  }

  private read = (tab: OrdersTab) => this.inSight.read(() => this.listOf(tab));

  private listOf(tab: OrdersTab): Pick<OrdersState, 'counts' | 'readAt' | 'rows'> {
    const { db, locationId } = this;
    const count = (local: LocalTab) => countListedOrders(db, locationId, LOCAL_TAB_STATUS[local]);
    const tables = readTables(db, locationId);
    const orders = tab === 'discarded' ? [] : readListedOrders(db, locationId, LOCAL_TAB_STATUS[tab]);
    return {
      rows: orders.map((order) => localRow(order, tables, tab === 'open')),
      counts: { open: count('open'), closed: count('closed'), canceled: count('canceled') },
      readAt: houseNow(),
    };
  }

  private readonly readAgain = (): void => this.state.patch(this.read(this.state.get().tab));

  /** The operator looks at the page, until the function that it answers is called. */
  readonly comeToFront = (): (() => void) => this.inSight.follow(this.readAgain, { everyMs: LIST_EVERY_MS });

  readonly showTab = (tab: OrdersTab): void => {
    this.state.patch({ tab, ...this.read(tab), failure: null, report: null });
    if (tab === 'canceled') void this.dropArchived();
  };

  /** What one person opened with their password isn't for whoever takes the till over. */
  readonly closeDiscarded = (): void => {
    if (this.state.get().tab !== 'discarded') return;
    this.showTab('open');
    this.state.patch({ report: DISCARDED_CLOSED });
  };

  private async dropArchived(): Promise<void> {
    try {
      await pruneArchivedCanceled(this.cloud, this.db, this.locationId);
    } catch (error) {
      log.warn('ordini: controllo degli annullati archiviati non riuscito', messageOf(error));
    }
  }

  readonly refresh = async (): Promise<void> => {
    this.state.patch({ isRefreshing: true });
    await refreshFromServer(this.db, this.engine, this.locationId, this.cloud);
    await onceDiskIsWell(this.readAgain);
    this.state.patch({ isRefreshing: false });
  };

  readonly cancel = async ({ id }: { id: string }): Promise<void> => {
    this.state.patch({ failure: null });
    const failure = await cancelOrder(this.db, this.engine, id);
    if (failure !== null) return this.state.patch({ failure });
    await onceDiskIsWell(this.readAgain);
  };

  readonly archive = async (): Promise<void> => {
    if (this.state.get().isArchiving) return;
    this.state.patch({ isArchiving: true, failure: null, report: null });
    const outcome = await this.archiveCanceled();
    await onceDiskIsWell(this.readAgain);
    // Whoever went on to another tab reads there how many orders are left.
    this.state.patch({ isArchiving: false, ...(this.state.get().tab === 'canceled' && outcome) });
  };

  private async archiveCanceled(): Promise<Pick<OrdersState, 'failure'> | Pick<OrdersState, 'report'>> {
    const { cloud, db, locationId } = this;
    try {
      const archived = await archiveCanceledHere(cloud, db, locationId);
      return { report: archiveReport(archived, countListedOrders(db, locationId, LOCAL_TAB_STATUS.canceled)) };
    } catch (error) {
      log.warn('ordini: archiviazione degli annullati non riuscita', messageOf(error));
      return { failure: error instanceof DiskError ? NOT_ARCHIVED : NEEDS_NETWORK };
    }
  }
}
