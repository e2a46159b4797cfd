import type { RegisterButtonDisplay } from '../../../domain/register/layout/buttons';
import { smallerLabelSize } from '../../../menu/tiles/name-size';
import { fontSize, line, spacing, stroke } from '../../../ui/kit/theme';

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

/** What an icon takes of the line that it shares with a label. */
const INLINE_ICON_DP = fontSize.title + spacing.xs;

export interface LabelledButton extends Pick<ButtonRoom, 'display' | 'hasIcon'> {
  label: string;
  /** How large the label is wherever it has the room. */
  labelSize: number;
  /** Null until the button has been laid out; the width is what its edges leave. */
  room: { widthDp: number; heightDp: number } | null;
}

/** What the button shows, and the size at which its label isn't cut. An icon that would cut it gives way, and a label that is cut even so. */
export function fitRegisterButton({ display, hasIcon, label, labelSize, room }: LabelledButton): {
  content: ButtonContent;
  labelSize: number;
} {
  const height = { heightDp: room && room.heightDp, textLineDp: line(labelSize) };
  const content = fitRegisterButtonContent({ display, hasIcon, hasText: label !== '', ...height });
  if (room === null) return { content, labelSize };
  const sizeIn = (widthDp: number) => smallerLabelSize(label, labelSize, widthDp) ?? labelSize;
  const besideIcon = sizeIn(room.widthDp - INLINE_ICON_DP);
  const isInline = content === 'icon_text_inline';
  if (isInline && besideIcon >= fontSize.overline) return { content, labelSize: besideIcon };
  const alone = sizeIn(room.widthDp);
  if (alone < fontSize.overline && display === 'icon_text' && hasIcon) return { content: 'icon', labelSize };
  return { content: isInline ? 'text' : content, labelSize: Math.max(fontSize.overline, alone) };
}
