import { dropPlace, type RowPlaces } from './row-places';

export const DRAG_ACTIVATION_MS = 120;
/** This close to an edge of the list, a dragged row scrolls it. */
export const DRAG_EDGE_DP = 48;
export const DRAG_SCROLL_STEP_DP = 12;
export const DRAG_SCROLL_TICK_MS = 16;
/** A finger that only rests on a handle moves as well, but less than this. */
const REST_DP = 4;

/** A row that follows the finger, in the measures of what is in sight of the list. */
export interface LiftedRow {
  id: string;
  /** Where it was when it was taken. */
  top: number;
  height: number;
  /** Where it would go if the finger lifted now. */
  markAt: number | null;
}

type TakenRow = Omit<LiftedRow, 'markAt'>;

interface DragList {
  places: RowPlaces;
  scrollTo(top: number): void;
  /** Null once no row is dragged any more. */
  show(lifted: LiftedRow | null): void;
}

/** One row at a time, from the first movement of the finger to the drop. */
export class LineDrag {
  private ids: readonly string[] = [];
  private movableIds: readonly string[] = [];
  private readonly list: DragList;
  private row: TakenRow | null = null;
  private dy = 0;
  private step = 0;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(list: DragList) {
    this.list = list;
  }

  /** Somebody else may take the dragged row away, and then no finger will ever drop it. */
  setRows(ids: readonly string[], movableIds: readonly string[]): void {
    this.ids = ids;
    this.movableIds = movableIds;
    if (this.row && !movableIds.includes(this.row.id)) this.stop();
  }

  get isMoving(): boolean {
    return this.row !== null;
  }

  move(id: string, dy: number): void {
    if (!this.row && Math.abs(dy) < REST_DP) return;
    this.row ??= this.take(id);
    if (!this.row) return;
    this.dy = dy;
    this.scrollAtEdge(this.row);
    this.show(this.row);
  }

  /** The new sequence of what can be dragged, or null when the row is back where it was. */
  drop(): readonly string[] | null {
    const { row, movableIds } = this;
    if (!row) return null;
    const { index: place } = this.placeOf(row);
    this.stop();
    const others = movableIds.filter((id) => id !== row.id);
    const sequence = [...others.slice(0, place), row.id, ...others.slice(place)];
    return sequence.some((id, index) => id !== movableIds[index]) ? sequence : null;
  }

  stop(): void {
    clearInterval(this.timer);
    this.step = 0;
    this.row = null;
    this.list.show(null);
  }

  private take(id: string): TakenRow | null {
    const place = this.list.places.of(this.ids).find((one) => one.id === id);
    return place ? { id, top: place.top - this.scrollTop, height: place.height } : null;
  }

  /** A list that never scrolled is a short one. */
  private get scrollTop(): number {
    return this.list.places.scrollTop ?? 0;
  }

  private middleOf({ top, height }: TakenRow): number {
    return top + this.dy + height / 2;
  }

  private placeOf(row: TakenRow) {
    const isOther = ({ id }: { id: string }) => id !== row.id && this.movableIds.includes(id);
    return dropPlace(this.list.places.of(this.ids).filter(isOther), this.scrollTop + this.middleOf(row));
  }

  private show(row: TakenRow): void {
    const { markAt } = this.placeOf(row);
    this.list.show({ ...row, markAt: markAt === null ? null : markAt - this.scrollTop });
  }

  private scrollAtEdge(row: TakenRow): void {
    const middle = this.middleOf(row);
    const isLow = middle > this.list.places.visibleHeight - DRAG_EDGE_DP;
    const step = middle < DRAG_EDGE_DP ? -DRAG_SCROLL_STEP_DP : isLow ? DRAG_SCROLL_STEP_DP : 0;
    if (step === this.step) return;
    this.step = step;
    clearInterval(this.timer);
    if (step === 0) return;
    this.timer = setInterval(() => {
      this.list.scrollTo(Math.max(0, this.scrollTop + step));
      this.show(row);
    }, DRAG_SCROLL_TICK_MS);
  }
}
