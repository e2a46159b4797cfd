type Axis = 'x' | 'y';

/** Where a scroller stands that holds tiles to be dragged: it goes on under a tile that is held at one of its edges. */
export class ScrollPlace {
  readonly axis: Axis;
  /** What is in sight, and all there is. */
  size = 0;
  length = 0;
  offset = 0;
  private readonly scrollView: (offset: number) => void;

  constructor(axis: Axis, scrollView: (offset: number) => void) {
    this.axis = axis;
    this.scrollView = scrollView;
  }

  /** Answers how far it really went. */
  scrollBy(step: number): number {
    const end = Math.max(0, this.length - this.size);
    const next = Math.min(end, Math.max(0, this.offset + step));
    const gone = next - this.offset;
    if (gone !== 0) {
      this.offset = next;
      this.scrollView(next);
    }
    return gone;
  }
}
