import { StyleSheet, Text, type TextStyle } from 'react-native';
import { HERO_ICON_DP } from '../sizes';
import { colors, fontSize } from '../theme';
import { ICON_FONT } from './icon-font';
import { ICON_GLYPHS, type IconName } from './icon-glyphs';

export type PosIconTone = keyof typeof TONES;
export type PosIconSize = keyof typeof fontSize | 'hero';

type PosIconProps = {
  name: IconName;
  tone?: PosIconTone;
  size?: PosIconSize;
};

const TONES = StyleSheet.create({
  default: { color: colors.text },
  muted: { color: colors.muted },
  primary: { color: colors.primary },
  danger: { color: colors.danger },
  onAccent: { color: colors.onAccent },
  success: { color: colors.success },
  warning: { color: colors.warningStrong },
  info: { color: colors.infoStrong },
  onInkSoft: { color: colors.onInkSoft },
  inkMuted: { color: colors.inkMuted },
  syncOk: { color: colors.syncOk },
  syncQueued: { color: colors.syncQueued },
  syncOffline: { color: colors.syncOffline },
  menuText: { color: colors.menuText },
  menuActive: { color: colors.menuActiveText },
  alertText: { color: colors.alertText },
  warningDeep: { color: colors.warningDeep },
  disabled: { color: colors.settled },
});

const SIZES = Object.fromEntries(
  Object.entries({ ...fontSize, hero: HERO_ICON_DP }).map(([size, dp]) => [
    size,
    { fontSize: dp, lineHeight: dp, width: dp, height: dp },
  ]),
) as Record<PosIconSize, TextStyle>;

/** A line icon. It says nothing to assistive technology: the control around it carries the name. */
export function PosIcon({ name, tone = 'default', size = 'body' }: PosIconProps) {
  return (
    <Text aria-hidden allowFontScaling={false} selectable={false} style={[styles.glyph, TONES[tone], SIZES[size]]}>
      {ICON_GLYPHS[name]}
    </Text>
  );
}

const styles = StyleSheet.create({
  glyph: { fontFamily: ICON_FONT, fontWeight: 'normal', includeFontPadding: false, textAlign: 'center' },
});
