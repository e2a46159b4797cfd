import type { ViewStyle } from 'react-native';
import type { PosIconTone } from '../text/pos-icon';
import type { PosTextTone } from '../text/pos-text';
import { colors, stroke } from '../theme';

export type ButtonVariant = 'filled' | 'outlined' | 'soft' | 'text' | 'onDark';
export type ButtonColor = keyof typeof PALETTE;
export type ButtonInk = { text: PosTextTone; icon: PosIconTone };
export type ButtonLook = {
  box: Required<Pick<ViewStyle, 'backgroundColor' | 'borderColor' | 'borderStyle' | 'borderWidth'>>;
  ink: ButtonInk;
};

const PALETTE = {
  primary: {
    fill: colors.primary,
    onFill: { text: 'onAccent', icon: 'onAccent' },
    outline: colors.primary,
    outlineWidth: stroke.thick,
    soft: colors.primarySoft,
    ink: { text: 'primary', icon: 'primary' },
  },
  secondary: {
    fill: colors.text,
    onFill: { text: 'onAccent', icon: 'onAccent' },
    outline: colors.text,
    outlineWidth: stroke.thick,
    soft: colors.hairline,
    ink: { text: 'default', icon: 'default' },
  },
  error: {
    fill: colors.danger,
    onFill: { text: 'onAccent', icon: 'onAccent' },
    outline: colors.danger,
    outlineWidth: stroke.thick,
    soft: colors.dangerSoft,
    ink: { text: 'danger', icon: 'danger' },
  },
  warning: {
    fill: colors.warning,
    onFill: { text: 'default', icon: 'default' },
    outline: colors.warningStrong,
    outlineWidth: stroke.thick,
    soft: colors.warningSoft,
    ink: { text: 'warning', icon: 'warningDeep' },
  },
  success: {
    fill: colors.success,
    onFill: { text: 'onAccent', icon: 'onAccent' },
    outline: colors.success,
    outlineWidth: stroke.thick,
    soft: colors.successSoft,
    ink: { text: 'success', icon: 'success' },
  },
  neutral: {
    fill: colors.menuText,
    onFill: { text: 'onAccent', icon: 'onAccent' },
    outline: colors.border,
    outlineWidth: stroke.thin,
    soft: colors.surfaceSoft,
    ink: { text: 'default', icon: 'default' },
  },
} as const satisfies Record<string, Palette>;

type Palette = {
  fill: string;
  onFill: ButtonInk;
  outline: string;
  outlineWidth: number;
  soft: string;
  ink: ButtonInk;
};

const ON_DARK_INK: ButtonInk = { text: 'onAccent', icon: 'onAccent' };
const OFF_INK: ButtonInk = { text: 'disabled', icon: 'disabled' };

function look(backgroundColor: string, borderColor: string, borderWidth: number, ink: ButtonInk): ButtonLook {
  return { box: { backgroundColor, borderColor, borderStyle: 'solid', borderWidth }, ink };
}

const ON: Record<ButtonVariant, (palette: Palette) => ButtonLook> = {
  filled: (p) => look(p.fill, p.fill, 0, p.onFill),
  outlined: (p) => look(colors.surface, p.outline, p.outlineWidth, p.ink),
  soft: (p) => look(p.soft, p.soft, 0, p.ink),
  text: (p) => look('transparent', 'transparent', 0, p.ink),
  onDark: () => look('transparent', colors.inkLine, stroke.thin, ON_DARK_INK),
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
