export const REGISTER_PIECE_TYPES = ['menu', 'lines', 'table', 'total', 'send', 'keypad', 'courses', 'button'] as const;
export type RegisterPieceType = (typeof REGISTER_PIECE_TYPES)[number];

/** A layout that a business saves holds each of these exactly once … */
export const REGISTER_REQUIRED_PIECES = ['menu', 'lines', 'total'] as const;
/** … and is warned when one of these is missing. */
export const REGISTER_OPTIONAL_PIECES = ['table', 'send'] as const;
/** A till can still sell with a layout that keeps these. */
export const REGISTER_ESSENTIAL_PIECES = ['menu', 'lines'] as const;

/** The smallest usable size: dp of width on the reference screen, and rows. */
export const REGISTER_PIECE_MIN: Readonly<Record<RegisterPieceType, { widthDp: number; rows: number }>> = {
  menu: { widthDp: 300, rows: 4 },
  lines: { widthDp: 240, rows: 2 },
  table: { widthDp: 48, rows: 1 },
  total: { widthDp: 120, rows: 1 },
  send: { widthDp: 96, rows: 1 },
  keypad: { widthDp: 240, rows: 4 },
  courses: { widthDp: 88, rows: 2 },
  button: { widthDp: 48, rows: 1 },
};
