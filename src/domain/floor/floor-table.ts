/** What isn't set is drawn at an automatic place, in the usual size. */
export interface FloorShape {
  x?: number | null;
  y?: number | null;
  width?: number | null;
  height?: number | null;
}

export interface SplitParent extends FloorShape {
  id: string;
  name: string;
}

export interface FloorTableView extends FloorShape {
  id: string;
  name: string;
  /** A plain table, two or more joined into one, or a part of a split one. */
  kind: 'physical' | 'composite' | 'split_leaf';
  floorId: string | null;
  hasOpenOrder: boolean;
  /** The table that a part was split from. */
  splitParent?: SplitParent | null;
}
