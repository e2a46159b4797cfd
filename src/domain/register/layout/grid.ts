/** Every list of pieces has 12 columns; the root's has 12 rows, a container's as many as the container is high. */
export const REGISTER_GRID_COLUMNS = 12;
export const REGISTER_GRID_ROWS = 12;

/** A container this deep is not allowed: at most four nest. */
export const REGISTER_MAX_CONTAINER_DEPTH = 4;

export const REGISTER_MIN_TARGET_DP = 48;

/** Dp between neighbouring pieces; each piece gives half of it. */
export const REGISTER_PIECE_GAP_DP = 8;

/** A place in grid cells: columns of the list's own width, rows of the same height at every depth. */
export interface RegisterRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Rects that only share an edge don't overlap. */
export const registerRectsOverlap = (a: RegisterRect, b: RegisterRect) =>
  a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
