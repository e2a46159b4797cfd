import type { ViewStyle } from 'react-native';
import type { RegisterButtonStyle } from '../../domain/register/layout/appearance';
import { contrastText } from '../../domain/register/text-contrast';
import type { TileVariant } from '../../ui/kit/controls/tile';
import { colors, stroke } from '../../ui/kit/theme';

export interface MenuTileLook {
  variant: TileVariant;
  tone: 'primary' | 'neutral';
  box: Pick<ViewStyle, 'backgroundColor' | 'borderColor' | 'borderWidth'> | null;
  /** What is written on the box. */
  ink: 'default' | 'onAccent';
  /** Shows the colour as a strip under the name. */
  band: boolean;
}

interface MenuTileFacts {
  style: RegisterButtonStyle;
  color: string | null;
  selected: boolean;
  off: boolean;
}

/** Only what every phone draws alike: the colours of a menu come from people. */
export const isTileColor = (color: string | null): color is string => color !== null && /^#[0-9a-f]{6}$/i.test(color);

const PLAIN = { variant: 'outlined', tone: 'neutral', box: null, ink: 'default', band: false } as const;

export function menuTileLook({ style, color, selected, off }: MenuTileFacts): MenuTileLook {
  if (style !== 'filled') {
    const variant = style === 'soft' ? 'soft' : 'outlined';
    return { ...PLAIN, variant, tone: selected ? 'primary' : 'neutral', band: true };
  }
  if (off) return PLAIN;
  const backgroundColor = isTileColor(color) ? color : colors.menuText;
  const edge = selected ? { borderColor: colors.primary, borderWidth: stroke.thick } : { borderColor: backgroundColor };
  const ink = contrastText(backgroundColor) === '#FFFFFF' ? 'onAccent' : 'default';
  return { ...PLAIN, box: { backgroundColor, ...edge }, ink };
}
