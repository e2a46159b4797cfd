import type { LocalDb } from '../../store/local-db';
import { subscribeCatalogVersion } from '../../store/catalogue/catalogue-version';
import { log } from '../../platform/log';
import { readOpenOrders, readOrder } from '../../store/orders/work-order';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { subscribeOrdersTouched } from '../../sync/outbox/orders-touched';
import { Observed } from '../../ui/kit/observed';
import { createOrderFor } from '../create-order-for';
import { readFloorData, type FloorData } from './floor-data';
import { OrderFigures } from './order-figures';
import { rememberedFloor, rememberFloor, rememberFloorOfTable } from './remembered-floor';

export const FLOOR_REFRESH_MS = 30_000;

/** What the operator is being asked, one question at a time. */
export type FloorDialog =
  | { kind: 'counter' }
  /** Guests are about to sit down: how many? */
  | { kind: 'covers'; table: { id: string; name: string } }
  /** Which part of the split table? */
  | { kind: 'split'; parentId: string };

export interface FloorState {
  floor: FloorData;
  /** The tab that was asked for; it may be gone. */
  tabId: string | null;
  dialog: FloorDialog | null;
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
  private readonly figures: OrderFigures;

  constructor(
    db: LocalDb,
    engine: Pick<SyncEngine, 'kick'>,
    locationId: string,
    showRegister: (orderId: string | null) => void,
  ) {
    this.db = db;
    this.engine = engine;
    this.locationId = locationId;
    this.showRegister = showRegister;
    this.figures = new OrderFigures(db);
    this.state = new Observed<FloorState>({
      floor: this.read(),
      tabId: rememberedFloor(),
      dialog: null,
      failure: null,
    });
  }

  private read = () => readFloorData(this.db, this.locationId, this.figures);

  private set(changes: Partial<FloorState>): void {
    this.state.set({ ...this.state.get(), ...changes });
  }

  /** Follows the orders for as long as the page is kept, in front or not, until the function that it answers is called. */
  readonly follow = (): (() => void) => subscribeOrdersTouched(this.figures.forget);

  /** The operator looks at the floor, until the function that it answers is called. */
  readonly comeToFront = (): (() => void) => {
    this.set({ floor: this.read(), tabId: rememberedFloor() });
    let soon: ReturnType<typeof setTimeout> | undefined;
    // What changes orders says so before it has finished.
    const readSoon = () => {
      soon ??= setTimeout(() => {
        soon = undefined;
        this.set({ floor: this.read() });
      });
    };
    const stops = [subscribeOrdersTouched(readSoon), subscribeCatalogVersion(readSoon)];
    const regularly = setInterval(() => {
      this.figures.forgetOldest();
      readSoon();
    }, FLOOR_REFRESH_MS);
    return () => {
      for (const stop of stops) stop();
      clearInterval(regularly);
      clearTimeout(soon);
    };
  };

  readonly showTab = (tabId: string): void => {
    rememberFloor(tabId);
    this.set({ tabId });
  };

  readonly showCounter = (): void => this.set({ dialog: { kind: 'counter' } });

  readonly closeDialog = (): void => this.set({ dialog: null });

  /** Goes to an order; null begins one at the counter. */
  readonly openRegister = (orderId: string | null): void => {
    this.closeDialog();
    if (orderId !== null) {
      this.figures.forget([orderId]);
      rememberFloorOfTable(this.db, readOrder(this.db, orderId));
    }
    this.showRegister(orderId);
  };

  /** Goes to whoever sits at the table, or has new guests sit down. */
  readonly pressTable = (id: string): void => {
    this.set({ failure: null, dialog: null });
    const { cover, canWrite, tables, tableNames } = this.state.get().floor;
    if (tables.some(({ splitParent }) => splitParent?.id === id)) {
      return this.set({ dialog: { kind: 'split', parentId: id } });
    }
    const orderId = this.orderAt(id);
    if (orderId !== undefined) return this.openRegister(orderId);
    if (!canWrite) return this.set({ failure: MAY_NOT_OPEN });
    if (cover === null) return this.seat(id, 0);
    this.set({ dialog: { kind: 'covers', table: { id, name: tableNames.get(id) ?? '' } } });
  };

  /** A second tap, or another device, may have been quicker: one table never gets two orders this way. */
  readonly seat = (tableId: string, people: number): void => {
    let orderId = this.orderAt(tableId);
    if (orderId === undefined) {
      try {
        orderId = createOrderFor(this.db, { locationId: this.locationId, tableId, people });
      } catch (error) {
        log.error('sala: apertura ordine non riuscita', error);
        return this.set({ dialog: null, failure: 'Non sono riuscito ad aprire l’ordine: riprova.' });
      }
      this.engine.kick();
    }
    this.openRegister(orderId);
  };

  /** The oldest open order of the table. */
  private orderAt = (tableId: string): string | undefined =>
    readOpenOrders(this.db, this.locationId).find((order) => order.tableId === tableId)?.id;
}

const MAY_NOT_OPEN =
  'Non puoi aprire ordini: ti manca il permesso order.write. Puoi vedere quali tavoli sono occupati.';
