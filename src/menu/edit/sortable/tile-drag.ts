import type { ScrollPlace } from './scroll-place';

export const DRAG_ACTIVATION_MS = 120;
const EDGE_DP = 48;
const SCROLL_STEP_DP = 12;
const SCROLL_TICK_MS = 16;
/** A finger that only rests on a handle moves as well, but less than this. */
const REST_DP = 4;

export interface TileBox {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A tile that follows the finger, and how the others make room for it. */
export interface HeldTile {
  id: string;
  /** Where it lay when it was taken. */
  box: TileBox;
  order: readonly string[];
  /** Where each of the others goes meanwhile, from where it lies. */
  shifts: ReadonlyMap<string, { x: number; y: number }>;
}

interface TileList {
  scroll: ScrollPlace;
  /** Where the tiles begin in what is scrolled. */
  start(): number;
  /** Null once no tile is held any more. */
  show(held: HeldTile | null): void;
  /** How far the tiles have moved under the finger since it took one. */
  scrolled(distance: number): void;
}

interface Taken {
  id: string;
  slots: readonly TileBox[];
  from: number;
}

/** One tile at a time, from the first movement of the finger to the drop. */
export class TileDrag {
  private readonly list: TileList;
  private readonly boxes = new Map<string, TileBox>();
  private ids: readonly string[] = [];
  private taken: Taken | null = null;
  private to = -1;
  private moved = { x: 0, y: 0 };
  private distance = 0;
  private step = 0;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(list: TileList) {
    this.list = list;
  }

  setTiles(ids: readonly string[]): void {
    this.ids = ids;
    if (this.taken && !ids.includes(this.taken.id)) this.stop();
  }

  measured(id: string, box: TileBox): void {
    this.boxes.set(id, box);
  }

  move(id: string, x: number, y: number): void {
    if (!this.taken && Math.hypot(x, y) < REST_DP) return;
    this.taken ??= this.take(id);
    if (!this.taken) return;
    this.moved = { x, y };
    this.scrollAtEdge(this.taken);
    this.follow(this.taken);
  }

  /** The new order, or null when the tile is back where it was. */
  drop(): readonly string[] | null {
    const { taken, to } = this;
    const order = taken && to !== taken.from ? this.orderFor(taken) : null;
    this.stop();
    return order;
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
    const slots = this.ids.map((one) => this.boxes.get(one));
    const from = this.ids.indexOf(id);
    if (from < 0 || !slots.every((box) => box !== undefined)) return null;
    this.distance = 0;
    this.list.scrolled(0);
    return { id, slots, from };
  }

  private get fromFinger(): { x: number; y: number } {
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
    const finger = { x: start.x + this.fromFinger.x, y: start.y + this.fromFinger.y };
    const distances = slots.map(middle).map(({ x, y }) => Math.hypot(x - finger.x, y - finger.y));
    return distances.indexOf(Math.min(...distances));
  }

  private orderFor({ id }: Taken): string[] {
    const others = this.ids.filter((one) => one !== id);
    return [...others.slice(0, this.to), id, ...others.slice(this.to)];
  }

  /** Tiles of a row are as wide as their names: each moves by the room that the held one takes or leaves. */
  private shiftsFor({ id, slots, from }: Taken, order: readonly string[]): HeldTile['shifts'] {
    const shifts = new Map<string, { x: number; y: number }>();
    const isRow = this.list.scroll.axis === 'x';
    const held = slots[from]!;
    const gap = slots.length > 1 ? slots[1]!.x - slots[0]!.x - slots[0]!.width : 0;
    for (const [index, other] of this.ids.entries()) {
      const next = order.indexOf(other);
      if (other === id || next === index) continue;
      const box = slots[index]!;
      const slot = slots[next]!;
      const along = Math.sign(next - index) * (held.width + gap);
      shifts.set(other, isRow ? { x: along, y: 0 } : { x: slot.x - box.x, y: slot.y - box.y });
    }
    return shifts;
  }

  private scrollAtEdge({ slots, from }: Taken): void {
    const { scroll } = this.list;
    const { axis } = scroll;
    const box = slots[from]!;
    const top = this.list.start() + box[axis] + this.fromFinger[axis] - scroll.offset;
    const bottom = top + (axis === 'x' ? box.width : box.height);
    const goesBack = this.moved[axis] < 0 && top < EDGE_DP;
    const goesOn = this.moved[axis] > 0 && bottom > scroll.size - EDGE_DP;
    const step = goesBack ? -SCROLL_STEP_DP : goesOn ? SCROLL_STEP_DP : 0;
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
