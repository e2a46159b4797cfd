import { DIALOG_WIDTH_DP } from '../../../ui/kit/sizes';
import { spacing } from '../../../ui/kit/theme';

/** In the coordinates of the window. */
export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Centred under what opened it, and whole inside the window. */
export function panelPlace(anchor: Rectangle, window: { width: number; height: number }) {
  const width = Math.min(DIALOG_WIDTH_DP, window.width - 2 * spacing.md);
  const centred = anchor.x + anchor.width / 2 - width / 2;
  const bottom = anchor.y + anchor.height;
  return {
    width,
    left: Math.max(spacing.md, Math.min(centred, window.width - width - spacing.md)),
    top: bottom + spacing.sm,
    maxHeight: window.height - bottom - spacing.lg,
  };
}
