import { onCloudReturn } from '../../api/cloud-line';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { pendingCount } from '../../sync/outbox/queue/outbox-queries';
import { refreshFromServer } from '../../sync/pull/manual-sync';
import { Observed } from '../../platform/observed';
import { cancelOrder } from '../cancel/cancel-order';
import { COUNTER_COVERS, createOrderFor } from '../create-order-for';
import { LIST_EVERY_MS } from '../list/orders-page';
import { OrdersInSight } from '../orders-in-sight';
import { awaitsKitchen } from './kitchen-time';
import { readChannelOrders, type AwayChannel, type ChannelOrderRow } from './read-channel-orders';
import { readFulfillment, type FulfillmentStates } from './read-fulfillment';
import { sendNow } from './send-now';

export interface ChannelOrdersState {
  rows: readonly ChannelOrderRow[];
  /** When the rows were read. */
  now: Date;
  /** How far the orders are, as the cloud last said. */
  progress: FulfillmentStates | 'error' | 'loading';
  /** The last thing that the operator has to know. */
  notice: string | null;
  isRefreshing: boolean;
}

type Engine = Pick<SyncEngine, 'kick' | 'noteServerReached' | 'status' | 'subscribe'>;

const inKitchen = ({ rows, now }: Pick<ChannelOrdersState, 'now' | 'rows'>): string =>
  rows.flatMap((row) => (awaitsKitchen(row, now) ? [] : row.id)).join();

/** The open orders of a channel whose orders leave the house. */
export class ChannelOrdersPage {
  readonly state: Observed<ChannelOrdersState>;
  private readonly db: LocalDb;
  private readonly engine: Engine;
  private readonly cloud: GraphqlExecutor;
  private readonly locationId: string;
  private readonly channel: AwayChannel;
  /** Grows with every question about the progress: only the last one's answer counts, while somebody looks. */
  private asked = 0;
  /** Two taps may both come before the register is drawn, and must make one order. */
  private isLeaving = false;
  private readonly inSight: OrdersInSight;
  /** The orders that the kitchen had when the cloud was asked about the progress. */
  private askedAbout = '';

  constructor(db: LocalDb, engine: Engine, cloud: GraphqlExecutor, locationId: string, channel: AwayChannel) {
    this.db = db;
    this.engine = engine;
    this.cloud = cloud;
    this.locationId = locationId;
    this.channel = channel;
    this.inSight = new OrdersInSight(db);
    this.state = new Observed<ChannelOrdersState>({
      ...this.read(),
      progress: 'loading',
      notice: null,
      isRefreshing: false,
    });
  }

  private read(): Pick<ChannelOrdersState, 'now' | 'rows'> {
    const rows = this.inSight.read(() => readChannelOrders(this.db, this.locationId, this.channel));
    return { rows, now: houseNow() };
  }

  private readonly readAgain = (): void => {
    this.state.patch(this.read());
    this.followKitchen();
  };

  /** An order that has just been sent is in preparation as soon as the cloud has heard of it. */
  private readonly followKitchen = (): void => {
    const isNews = inKitchen(this.state.get()) !== this.askedAbout;
    if (isNews && this.engine.status().online && pendingCount(this.db) === 0) void this.readProgress();
  };

  /** The operator looks at the page, until the function that it answers is called. */
  readonly comeToFront = (): (() => void) => {
    this.isLeaving = false;
    void this.readProgress();
    const onTick = () => {
      if (this.engine.status().online) void this.readProgress();
    };
    const stops = [
      this.inSight.follow(this.readAgain, { everyMs: LIST_EVERY_MS, onTick }),
      onCloudReturn(() => void this.readProgress()),
      this.engine.subscribe(this.followKitchen),
    ];
    return () => {
      this.asked += 1;
      for (const stop of stops) stop();
    };
  };

  readonly readProgress = async (): Promise<void> => {
    const question = ++this.asked;
    if (this.state.get().progress === 'error') this.state.patch({ progress: 'loading' });
    let progress: ChannelOrdersState['progress'];
    try {
      if (pendingCount(this.db) === 0) this.askedAbout = inKitchen(this.state.get());
      progress = await readFulfillment(this.cloud, this.locationId, this.channel);
    } catch (error) {
      log.warn('asporto/domicilio: stato di evasione non letto', messageOf(error));
      progress = 'error';
    }
    if (question === this.asked) this.state.patch({ progress });
  };

  readonly refresh = async (): Promise<void> => {
    this.state.patch({ isRefreshing: true });
    void this.readProgress();
    await refreshFromServer(this.db, this.engine, this.locationId, this.cloud);
    await onceDiskIsWell(this.readAgain);
    this.state.patch({ isRefreshing: false });
  };

  readonly tell = (notice: string | null): void => this.state.patch({ notice });

  /** Answers the id of a new order, or null when there is none. */
  readonly openNew = (): string | null => {
    const { db, locationId, channel } = this;
    if (this.isLeaving) return null;
    try {
      const orderId = createOrderFor(db, { locationId, tableId: null, people: COUNTER_COVERS, channel });
      this.isLeaving = true;
      this.tell(null);
      this.engine.kick();
      return orderId;
    } catch (error) {
      log.error('asporto/domicilio: ordine non aperto', error);
      this.tell('Non è stato possibile: riprova.');
      return null;
    }
  };

  readonly cancel = async ({ id }: { id: string }): Promise<void> => {
    this.tell(null);
    const failure = await cancelOrder(this.db, this.engine, id);
    if (failure !== null) return this.tell(failure);
    await onceDiskIsWell(this.readAgain);
  };

  readonly sendNow = ({ id }: { id: string }): void => {
    this.tell(sendNow(this.db, id));
    this.engine.kick();
    this.readAgain();
  };
}
