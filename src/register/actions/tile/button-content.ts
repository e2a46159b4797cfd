import type { RegisterButtonDisplay } from '../../../domain/register/layout/buttons';
import { fontSize, spacing, stroke } from '../../../ui/kit/theme';

/** The icon above the label, beside it, or one of them alone. */
export type ButtonContent = RegisterButtonDisplay | 'icon_text_inline';

const EDGES_DP = 2 * stroke.thin + 2 * spacing.sm;

export const iconTextNeededDp = (textLineDp: number): number => EDGES_DP + fontSize.title + spacing.xs + textLineDp;

export const iconTextInlineNeededDp = (textLineDp: number): number => EDGES_DP + Math.max(fontSize.title, textLineDp);

export interface ButtonRoom {
  display: RegisterButtonDisplay;
  /** Null until the button has been laid out. */
  heightDp: number | null;
  textLineDp: number;
  hasIcon: boolean;
  hasText: boolean;
}

/** As much of icon and label as the button has the height for. */
export function fitRegisterButtonContent(room: ButtonRoom): ButtonContent {
  const { display, heightDp, textLineDp, hasIcon, hasText } = room;
  if (display !== 'icon_text' || heightDp === null) return display;
  if (!hasIcon) return 'text';
  if (!hasText) return 'icon';
  // Layouts hand out fractions of a dp, and none of them may cost a button its icon.
  const wholeDp = Math.ceil(heightDp);
  if (wholeDp >= iconTextNeededDp(textLineDp)) return 'icon_text';
  return wholeDp >= iconTextInlineNeededDp(textLineDp) ? 'icon_text_inline' : 'text';
}
