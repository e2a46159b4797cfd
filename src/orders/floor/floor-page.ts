import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { Observed } from '../../platform/observed';
import { cancelOrder } from '../cancel/cancel-order';
import type { CancelTarget } from '../cancel/cancel-question';
import { OrdersInSight } from '../orders-in-sight';
import { readFloorData, type FloorData } from './floor-data';
import { rememberedFloor, rememberFloor, rememberFloorOfTable } from './remembered-floor';
import { NOT_OPENED_TEXT, openOrderAt, seatGuests, TABLE_GONE_TEXT } from './seat-guests';
import { changeStructure, type StructureGesture } from './structure/structure-gesture';

/** What the operator is being asked, one question at a time. */
export type FloorDialog =
  | { kind: 'counter' }
  /** Guests are about to sit down: how many? */
  | { kind: 'covers'; table: { id: string; name: string } }
  /** Which part of the split table? */
  | { kind: 'parts'; parentId: string }
  /** What is to be done with the table? */
  | { kind: 'card' | 'join' | 'split'; tableId: string }
  | { kind: 'cancel'; target: CancelTarget }
  | { kind: 'reservations' };

export interface FloorState {
  floor: FloorData;
  /** The tab that was asked for; it may be gone. */
  tabId: string | null;
  dialog: FloorDialog | null;
  /** The room itself is being changed. */
  busy: boolean;
  /** The last thing that didn't work. */
  failure: string | null;
}

/**
 * The dining room as this till knows it, and what a tap on it does. A tap acts on what is stored now, and not on what was
 * last drawn.
 */
export class FloorPage {
  readonly state: Observed<FloorState>;
  private readonly db: LocalDb;
  private readonly engine: Pick<SyncEngine, 'kick'>;
  private readonly locationId: string;
  private readonly showRegister: (orderId: string | null) => void;
  private readonly cloud: GraphqlExecutor;
  private readonly inSight: OrdersInSight;

  constructor(
    db: LocalDb,
    engine: Pick<SyncEngine, 'kick'>,
    locationId: string,
    showRegister: (orderId: string | null) => void,
    cloud = graphqlExecutor,
  ) {
    this.db = db;
    this.engine = engine;
    this.locationId = locationId;
    this.showRegister = showRegister;
    this.cloud = cloud;
    this.inSight = new OrdersInSight(db);
    this.state = new Observed<FloorState>({
      floor: this.read(),
      tabId: rememberedFloor(),
      dialog: null,
      busy: false,
      failure: null,
    });
  }

  private read = () => this.inSight.read(() => readFloorData(this.db, this.locationId));

  private refresh = (): void => {
    const floor = this.read();
    const { dialog, busy, failure } = this.state.get();
    if (isInRoom(dialog, floor)) return this.state.patch({ floor });
    // Whoever changes the room themselves knows where the table went.
    this.state.patch({ floor, dialog: null, failure: busy ? failure : TABLE_GONE_TEXT });
  };

  /** The operator looks at the floor, until the function that it answers is called. */
  readonly comeToFront = (): (() => void) => {
    const tabId = rememberedFloor();
    if (tabId !== this.state.get().tabId) this.state.patch({ tabId });
    return this.inSight.follow(this.refresh);
  };

  readonly showTab = (tabId: string): void => {
    rememberFloor(tabId);
    this.state.patch({ tabId });
  };

  readonly ask = (dialog: FloorDialog): void => this.state.patch({ dialog });

  readonly showCounter = (): void => this.ask({ kind: 'counter' });
  readonly showReservations = (): void => this.ask({ kind: 'reservations' });
  readonly askToCancel = (target: CancelTarget): void => this.ask({ kind: 'cancel', target });

  readonly closeDialog = (): void => this.state.patch({ dialog: null });

  /** Goes to an order; null begins one at the counter. */
  readonly openRegister = (orderId: string | null): void => {
    this.closeDialog();
    if (orderId !== null) rememberFloorOfTable(this.db, readOrder(this.db, orderId));
    this.showRegister(orderId);
  };

  /** A tap that the disk doesn't take now has done nothing, and can be made again. */
  private attempt(tap: () => void): void {
    try {
      tap();
    } catch (error) {
      log.error('sala: tocco non riuscito', error);
      this.state.patch({ failure: NOT_OPENED_TEXT });
    }
  }

  /** Goes to whoever sits at the table, or has new guests sit down. */
  readonly pressTable = (id: string): void =>
    this.attempt(() => {
      this.state.patch({ failure: null, dialog: null });
      const { cover, canWrite, tables, tableNames } = this.state.get().floor;
      if (isSplit(tables, id)) return this.ask({ kind: 'parts', parentId: id });
      const orderId = openOrderAt(this.db, this.locationId, id);
      if (orderId !== undefined) return this.openRegister(orderId);
      if (!canWrite) return this.state.patch({ failure: MAY_NOT_OPEN });
      if (cover === null) return this.seat(id, 0);
      this.ask({ kind: 'covers', table: { id, name: tableNames.get(id) ?? '' } });
    });

  /** Asks what else can be done with the table. */
  readonly holdTable = (id: string): void => {
    const isParent = isSplit(this.state.get().floor.tables, id);
    this.ask(isParent ? { kind: 'parts', parentId: id } : { kind: 'card', tableId: id });
  };

  readonly seat = (tableId: string, people: number): void =>
    this.attempt(() => {
      const seating = seatGuests(this.db, { locationId: this.locationId, tableId, people });
      if (seating.orderId === null) {
        this.state.patch({ dialog: null, failure: seating.failure });
        return this.refresh();
      }
      if (seating.isNew) this.engine.kick();
      this.openRegister(seating.orderId);
    });

  /** Guests who had booked are here. Whoever has gone on to something else meanwhile isn't taken away from it. */
  readonly welcome = (orderId: string): void => {
    this.engine.kick();
    if (this.state.get().dialog?.kind === 'reservations') this.openRegister(orderId);
    else this.refresh();
  };

  /** Changes the room itself. Only the question that asked for it is closed at the end. */
  readonly changeRoom = async (gesture: StructureGesture): Promise<void> => {
    if (this.state.get().busy) return;
    const { dialog: asked } = this.state.get();
    this.state.patch({ busy: true, failure: null });
    const failure = await changeStructure(this.cloud, this.db, this.locationId, gesture);
    const { dialog, failure: lastFailure } = this.state.get();
    this.state.patch({ busy: false, failure: failure ?? lastFailure, dialog: dialog === asked ? null : dialog });
    this.refresh();
  };

  readonly cancelOrder = async ({ id }: CancelTarget): Promise<void> => {
    this.state.patch({ failure: null });
    const failure = await cancelOrder(this.db, this.engine, id);
    if (failure !== null) return this.state.patch({ failure });
    await onceDiskIsWell(this.refresh);
  };
}

const isSplit = (tables: FloorData['tables'], id: string) => tables.some(({ splitParent }) => splitParent?.id === id);

/** A question about a table that has left the room must not come back by itself when the table does. */
function isInRoom(dialog: FloorDialog | null, { tables }: FloorData): boolean {
  if (dialog?.kind === 'parts') return isSplit(tables, dialog.parentId);
  return !(dialog && 'tableId' in dialog) || tables.some(({ id }) => id === dialog.tableId);
}

const MAY_NOT_OPEN =
  'Non puoi aprire ordini: ti manca il permesso order.write. Puoi vedere quali tavoli sono occupati.';
