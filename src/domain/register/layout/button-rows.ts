import { REGISTER_MIN_TARGET_DP, REGISTER_PIECE_GAP_DP } from './grid';

export const REGISTER_BUTTON_GRID = { minTargetDp: REGISTER_MIN_TARGET_DP, gapDp: REGISTER_PIECE_GAP_DP } as const;

/** As many buttons a row as a finger can tell apart, or two large ones. */
export function registerButtonRows<Item>(
  items: readonly Item[],
  { arrangement, widthDp }: { arrangement: 'grid' | 'row'; widthDp: number },
): Item[][] {
  const { minTargetDp, gapDp } = REGISTER_BUTTON_GRID;
  const perRow = arrangement === 'grid' ? 2 : Math.max(1, Math.floor((widthDp + gapDp) / (minTargetDp + gapDp)));
  const rows: Item[][] = [];
  for (let start = 0; start < items.length; start += perRow) rows.push(items.slice(start, start + perRow));
  return rows;
}

/** The look of a button that is so many grid rows high. */
export const registerButtonSize = (rows: number) => (rows >= 2 ? 'large' : 'small');
