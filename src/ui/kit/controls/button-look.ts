import type { ViewStyle } from 'react-native';
import type { PosIconTone } from '../text/pos-icon';
import type { PosTextTone } from '../text/pos-text';
import { colors, stroke } from '../theme';

export type ButtonVariant = 'filled' | 'outlined' | 'soft' | 'text' | 'onDark';
export type ButtonColor = keyof typeof PALETTE;
export type ButtonInk = { text: PosTextTone; icon: PosIconTone };
type ButtonLook = {
  box: Required<Pick<ViewStyle, 'backgroundColor' | 'borderColor' | 'borderStyle' | 'borderWidth'>>;
  ink: ButtonInk;
};

type Palette = {
  fill: string;
  onFill: ButtonInk;
  outline: string;
  outlineWidth: number;
  soft: string;
  ink: ButtonInk;
};

const inkOf = (tone: PosTextTone & PosIconTone): ButtonInk => ({ text: tone, icon: tone });
const WHITE = inkOf('onAccent');
const OFF_INK = inkOf('disabled');

/** A colour that is dark enough for white words on it, and for a line around it. */
const dark = (fill: string, soft: string, tone: PosTextTone & PosIconTone): Palette => ({
  fill,
  onFill: WHITE,
  outline: fill,
  outlineWidth: stroke.thick,
  soft,
  ink: inkOf(tone),
});

const PALETTE = {
  primary: dark(colors.primary, colors.primarySoft, 'primary'),
  secondary: dark(colors.text, colors.hairline, 'default'),
  error: dark(colors.danger, colors.dangerSoft, 'danger'),
  warning: {
    fill: colors.warning,
    onFill: inkOf('default'),
    outline: colors.warningStrong,
    outlineWidth: stroke.thick,
    soft: colors.warningSoft,
    ink: { text: 'warning', icon: 'warningDeep' },
  },
  success: dark(colors.success, colors.successSoft, 'success'),
  neutral: {
    ...dark(colors.menuText, colors.surfaceSoft, 'default'),
    outline: colors.border,
    outlineWidth: stroke.thin,
  },
} satisfies Record<string, Palette>;

function look(backgroundColor: string, borderColor: string, borderWidth: number, ink: ButtonInk): ButtonLook {
  return { box: { backgroundColor, borderColor, borderStyle: 'solid', borderWidth }, ink };
}

const ON: Record<ButtonVariant, (palette: Palette) => ButtonLook> = {
  filled: (p) => look(p.fill, p.fill, 0, p.onFill),
  outlined: (p) => look(colors.surface, p.outline, p.outlineWidth, p.ink),
  soft: (p) => look(p.soft, p.soft, 0, p.ink),
  text: (p) => look('transparent', 'transparent', 0, p.ink),
  onDark: () => look('transparent', colors.inkLine, stroke.thin, WHITE),
};

const OFF: Record<ButtonVariant, ButtonLook> = {
  filled: look(colors.hairline, colors.hairline, 0, OFF_INK),
  outlined: look(colors.surface, colors.border, stroke.thin, OFF_INK),
  soft: look(colors.surfaceSoft, colors.surfaceSoft, 0, OFF_INK),
  text: look('transparent', 'transparent', 0, OFF_INK),
  onDark: look('transparent', colors.inkLine, stroke.thin, OFF_INK),
};

const LOOKS = Object.fromEntries(
  Object.entries(ON).map(([variant, paint]) => [
    variant,
    Object.fromEntries(Object.entries(PALETTE).map(([color, palette]) => [color, paint(palette)])),
  ]),
) as Record<ButtonVariant, Record<ButtonColor, ButtonLook>>;

/** The same object for the same arguments, so that it can stand in a memoised style. */
export function posButtonLook(variant: ButtonVariant, color: ButtonColor, disabled: boolean): ButtonLook {
  return disabled ? OFF[variant] : LOOKS[variant][color];
}
