import type { LayoutChangeEvent, ScrollViewInstance, ScrollViewProps } from 'react-native';

type Axis = 'x' | 'y';
export type Point = Record<Axis, number>;

const EDGE_DP = 48;

/** Where a scroller stands that holds tiles to be dragged: it goes on under a finger at one of its edges. */
export class ScrollPlace {
  readonly axis: Axis;
  private view: ScrollViewInstance | null = null;
  /** In the window, where the finger is too. */
  private start = 0;
  private size = 0;
  private length = 0;
  private offset = 0;

  constructor(axis: Axis) {
    this.axis = axis;
  }

  /** For the scroller itself. */
  readonly scroller = {
    ref: (view: ScrollViewInstance | null): void => void (this.view = view),
    scrollEventThrottle: 16,
    onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent): void => {
      this.size = this.axis === 'x' ? layout.width : layout.height;
      this.view?.measureInWindow((x, y) => void (this.start = this.axis === 'x' ? x : y));
    },
    onContentSizeChange: (width: number, height: number): void =>
      void (this.length = this.axis === 'x' ? width : height),
    onScroll: ({ nativeEvent }) => void (this.offset = nativeEvent.contentOffset[this.axis]),
  } satisfies ScrollViewProps & { ref: unknown };

  /** Which way a finger held there wants it to go; 0 for neither. */
  readonly wayAt = (finger: Point): -1 | 0 | 1 => {
    const place = finger[this.axis] - this.start;
    if (place < EDGE_DP) return -1;
    return place > this.size - EDGE_DP ? 1 : 0;
  };

  readonly scrollTo = (offset: number): void => {
    this.offset = Math.max(0, offset);
    this.view?.scrollTo({ [this.axis]: this.offset, animated: false });
  };

  /** Answers how far it really went. */
  readonly scrollBy = (step: number): number => {
    const before = this.offset;
    const end = Math.max(0, this.length - this.size);
    this.scrollTo(Math.min(end, before + step));
    return this.offset - before;
  };
}
