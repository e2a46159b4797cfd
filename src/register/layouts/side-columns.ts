import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { spacing, stroke } from '../../ui/kit/theme';

/** A button beside the order. */
export const SIDE_BUTTON_DP = MIN_TARGET_DP + spacing.sm + stroke.thin;

/** How wide that many columns are, with the room around them. */
export const sideWidth = (columns: number): number =>
  columns * SIDE_BUTTON_DP + (columns - 1) * spacing.xs + 2 * spacing.sm + stroke.thin;

/** What a line needs for its name and its price. */
const LINES_MIN_DP = 260;

interface SideRoom {
  buttons: number;
  heightDp: number;
  /** Of the order with its buttons. */
  widthDp: number;
}

/** In how many columns the buttons stand: as few as show them all, as long as the order stays readable. */
export function sideColumns({ buttons, heightDp, widthDp }: SideRoom): number {
  const rows = Math.max(1, Math.floor((heightDp - 2 * spacing.sm + spacing.xs) / (MIN_TARGET_DP + spacing.xs)));
  let columns = Math.max(1, Math.ceil(buttons / rows));
  while (columns > 1 && widthDp - sideWidth(columns) < LINES_MIN_DP) columns -= 1;
  return columns;
}
