import { sameOrder } from '../rules/link-order';
import type { Point, ScrollPlace } from './scroll-place';
import { tileSlots, type TileBox, type TileSize } from './tile-slots';

export const DRAG_ACTIVATION_MS = 120;
const SCROLL_STEP_DP = 12;
const SCROLL_TICK_MS = 16;
/** A finger that only rests on a handle moves as well, but less than this. */
const REST_DP = 4;

/** A tile that follows the finger, and how the others make room for it. */
export interface HeldTile {
  id: string;
  /** Where it lay when it was taken. */
  box: TileBox;
  order: readonly string[];
  /** Where each of the others goes meanwhile, from where it lies. */
  shifts: ReadonlyMap<string, Point>;
}

interface TileList {
  scroll: Pick<ScrollPlace, 'axis' | 'wayAt' | 'scrollBy'>;
  gap: number;
  /** Null once no tile is held any more. */
  show(held: HeldTile | null): void;
  /** How far the tiles have moved under the finger since it took one. */
  scrolled(distance: number): void;
}

interface Taken {
  id: string;
  /** As they stood then: the menu may change under the finger. */
  ids: readonly string[];
  slots: readonly TileBox[];
  from: number;
}

/** One tile at a time, from the first movement of the finger to the drop. */
export class TileDrag {
  private readonly list: TileList;
  private readonly sizes = new Map<string, TileSize>();
  private ids: readonly string[] = [];
  private columns: number | null = null;
  private taken: Taken | null = null;
  private to = -1;
  private moved: Point = { x: 0, y: 0 };
  private distance = 0;
  private step = 0;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(list: TileList) {
    this.list = list;
  }

  setTiles(ids: readonly string[], columns: number | null): void {
    this.ids = ids;
    this.columns = columns;
    if (this.taken && !ids.includes(this.taken.id)) this.stop();
  }

  measured(id: string, { width, height }: TileSize): void {
    this.sizes.set(id, { width, height });
  }

  get isMoving(): boolean {
    return this.taken !== null;
  }

  /** The finger has gone that far since it took the tile, and is now `at` that place of the window. */
  move(id: string, moved: Point, at: Point): void {
    if (!this.taken && Math.hypot(moved.x, moved.y) < REST_DP) return;
    this.taken ??= this.take(id);
    if (!this.taken) return;
    this.moved = moved;
    this.scrollAtEdge(at);
    this.follow(this.taken);
  }

  /** The new order, or null when the tile is back where it was. */
  drop(): readonly string[] | null {
    const { taken } = this;
    const order = taken && this.orderFor(taken);
    this.stop();
    return order && !sameOrder(order, taken.ids) ? order : null;
  }

  stop(): void {
    clearInterval(this.timer);
    this.step = 0;
    this.to = -1;
    this.distance = 0;
    if (!this.taken) return;
    this.taken = null;
    this.list.show(null);
  }

  private take(id: string): Taken | null {
    const sizes = this.ids.map((one) => this.sizes.get(one));
    const from = this.ids.indexOf(id);
    if (from < 0 || !sizes.every((size) => size !== undefined)) return null;
    this.distance = 0;
    this.list.scrolled(0);
    return { id, ids: this.ids, slots: tileSlots(sizes, this.columns, this.list.gap), from };
  }

  private get distanceFromStart(): Point {
    const { x, y } = this.moved;
    return this.list.scroll.axis === 'x' ? { x: x + this.distance, y } : { x, y: y + this.distance };
  }

  private follow(taken: Taken): void {
    const to = this.slotUnder(taken);
    if (to === this.to) return;
    this.to = to;
    const { id, slots, from } = taken;
    const order = this.orderFor(taken);
    this.list.show({ id, box: slots[from]!, order, shifts: this.shiftsFor(taken, order) });
  }

  /** The place whose middle is nearest to that of the held tile. */
  private slotUnder({ slots, from }: Taken): number {
    const middle = ({ x, y, width, height }: TileBox) => ({ x: x + width / 2, y: y + height / 2 });
    const start = middle(slots[from]!);
    const gone = this.distanceFromStart;
    const finger = { x: start.x + gone.x, y: start.y + gone.y };
    const distances = slots.map(middle).map(({ x, y }) => Math.hypot(x - finger.x, y - finger.y));
    return distances.indexOf(Math.min(...distances));
  }

  private orderFor({ id, ids }: Taken): string[] {
    const others = ids.filter((one) => one !== id);
    return [...others.slice(0, this.to), id, ...others.slice(this.to)];
  }

  private shiftsFor({ id, ids, slots }: Taken, order: readonly string[]): HeldTile['shifts'] {
    const sizes = order.map((one) => slots[ids.indexOf(one)]!);
    const places = tileSlots(sizes, this.columns, this.list.gap);
    const shifts = new Map<string, Point>();
    for (const [index, other] of ids.entries()) {
      const [box, place] = [slots[index]!, places[order.indexOf(other)]!];
      const shift = { x: place.x - box.x, y: place.y - box.y };
      if (other !== id && (shift.x !== 0 || shift.y !== 0)) shifts.set(other, shift);
    }
    return shifts;
  }

  private scrollAtEdge(finger: Point): void {
    const { scroll } = this.list;
    const way = scroll.wayAt(finger);
    // A tile that was taken at an edge may well be meant for the other one.
    const isMeant = way * this.moved[scroll.axis] > 0;
    const step = isMeant ? way * SCROLL_STEP_DP : 0;
    if (step === this.step) return;
    this.step = step;
    clearInterval(this.timer);
    if (step !== 0) this.timer = setInterval(this.scrollOn, SCROLL_TICK_MS);
  }

  private readonly scrollOn = (): void => {
    if (!this.taken) return;
    this.distance += this.list.scroll.scrollBy(this.step);
    this.list.scrolled(this.distance);
    this.follow(this.taken);
  };
}
