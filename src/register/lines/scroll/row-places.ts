interface RowPlace {
  id: string;
  top: number;
  height: number;
}

/** The rows to draw, and the room that those above and below them take up. */
interface RowWindow {
  first: number;
  /** The row after the last one drawn. */
  end: number;
  above: number;
  below: number;
}

/** Of a plain line, for the rows that were never drawn. */
const USUAL_HEIGHT_DP = 49;
/** Rows are drawn by the block, so that a scroll redraws the list once in a while and not for each row that comes up. */
const BLOCK = 4;

/** Where the rows of a list stand, and which of them are in sight. */
export class RowPlaces {
  private height: number;
  private top: number | null = null;
  private readonly heights = new Map<string, number>();

  constructor(likelyHeight: number) {
    this.height = likelyHeight;
  }

  get visibleHeight(): number {
    return this.height;
  }

  /** Null until the list has scrolled: a long one opens at its end, and a short one never does. */
  get scrollTop(): number | null {
    return this.top;
  }

  inSight(height: number, top = this.top): void {
    this.height = height;
    this.top = top;
  }

  measured(id: string, height: number): void {
    this.heights.set(id, height);
  }

  /** Another order came: over a day the lines of all of them would add up. */
  forgetHeights(): void {
    this.heights.clear();
  }

  heightOf(id: string): number {
    return this.heights.get(id) ?? USUAL_HEIGHT_DP;
  }

  of(ids: readonly string[]): RowPlace[] {
    let bottom = 0;
    return ids.map((id) => {
      const top = bottom;
      const height = this.heightOf(id);
      bottom += height;
      return { id, top, height };
    });
  }

  /** The rows in sight and some around them. `held` is drawn wherever it is: a finger is on it. */
  windowOf(ids: readonly string[], held: string | null): RowWindow {
    const places = this.of(ids);
    const top = this.top ?? bottomOf(places) - this.height;
    const seen = places.flatMap((place, index) => {
      const isSeen = place.top + place.height >= top && place.top <= top + this.height;
      return isSeen || place.id === held ? [index] : [];
    });
    // A list that has just opened draws nothing that can wait.
    const spare = this.top === null ? 0 : 1;
    const first = Math.max(0, (Math.floor((seen[0] ?? 0) / BLOCK) - spare) * BLOCK);
    const end = Math.min(places.length, (Math.floor((seen.at(-1) ?? 0) / BLOCK) + 1 + spare) * BLOCK);
    const bottom = bottomOf(places);
    return { first, end, above: places[first]?.top ?? 0, below: bottom - (places[end]?.top ?? bottom) };
  }
}

const bottomOf = (places: readonly RowPlace[]): number => {
  const last = places.at(-1);
  return last ? last.top + last.height : 0;
};

/** Where a row dropped with its middle at `centre` goes among the others, and at what height to mark the place. */
export function dropPlace(others: readonly RowPlace[], centre: number): { index: number; markAt: number | null } {
  const index = others.findIndex(({ top, height }) => top + height / 2 > centre);
  return index >= 0
    ? { index, markAt: others[index]!.top }
    : { index: others.length, markAt: others.length > 0 ? bottomOf(others) : null };
}
