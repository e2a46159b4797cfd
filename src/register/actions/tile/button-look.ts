import type { ViewStyle } from 'react-native';
import type { RegisterButtonStyle } from '../../../domain/register/layout/appearance';
import {
  REGISTER_BUTTON_DEFAULTS,
  type RegisterButtonConfig,
  type RegisterButtonTone,
} from '../../../domain/register/layout/buttons';
import type { TileVariant } from '../../../ui/kit/controls/tile';
import { colors } from '../../../ui/kit/theme';
import type { RegisterAction } from '../register-action';

export interface TileLook {
  variant: TileVariant;
  tone: RegisterButtonTone;
  box: Pick<ViewStyle, 'backgroundColor' | 'borderColor'> | null;
  ink: 'onAccent' | 'muted' | 'default';
  /** The colour of a bar along the lower edge. */
  band: string | null;
}

const toneColor = (tone: RegisterButtonTone) => (tone === 'neutral' ? colors.menuText : colors[tone]);

const PLAIN = { variant: 'outlined', tone: 'neutral', box: null, band: null } as const;

const LOOKS: Record<RegisterButtonStyle, (tone: RegisterButtonTone, muted: boolean) => TileLook> = {
  filled(tone, muted) {
    if (muted) return { ...PLAIN, ink: 'muted' };
    const color = toneColor(tone);
    return { ...PLAIN, box: { backgroundColor: color, borderColor: color }, ink: 'onAccent' };
  },
  soft: (tone, muted) => ({ ...PLAIN, variant: 'soft', tone, ink: muted ? 'muted' : 'default' }),
  line: (tone, muted) => ({
    ...PLAIN,
    ink: muted ? 'muted' : 'default',
    band: muted ? colors.border : toneColor(tone),
  }),
};

/** A button in the style that a business chose for its kind. */
export const registerButtonLook = (style: RegisterButtonStyle, tone: RegisterButtonTone, muted: boolean): TileLook =>
  LOOKS[style](tone, muted);

/** The look of a button now. The one that opens the whole checkout stands out, unless the business chose otherwise. */
export function buttonTileLook(
  { id, tone: chosenTone }: Pick<RegisterButtonConfig, 'id' | 'tone'>,
  { lit = false, reason }: Pick<RegisterAction, 'lit' | 'reason'>,
  style: RegisterButtonStyle | null,
): TileLook {
  const tone = lit ? 'primary' : (chosenTone ?? REGISTER_BUTTON_DEFAULTS[id].tone);
  const muted = reason !== undefined && !lit;
  if (style !== null) return registerButtonLook(style, tone, muted);
  if (id === 'checkout' && reason === undefined && !lit) return registerButtonLook('filled', 'primary', false);
  return { ...PLAIN, tone, ink: muted ? 'muted' : 'default' };
}
