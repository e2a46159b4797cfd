import { StyleSheet, Text } from 'react-native';
import { HERO_ICON_DP } from '../sizes';
import { colors, fontSize } from '../theme';
import { ICON_FONT } from './icon-font';
import { ICON_GLYPHS, type IconName } from './icon-glyphs';

export type PosIconTone = keyof typeof TONES;
export type PosIconSize = keyof typeof fontSize | 'hero';

export type PosIconProps = {
  name: IconName;
  tone?: PosIconTone;
  size?: PosIconSize;
};

const TONES = {
  default: colors.text,
  muted: colors.muted,
  primary: colors.primary,
  danger: colors.danger,
  onAccent: colors.onAccent,
  success: colors.success,
  warning: colors.warningStrong,
  info: colors.infoStrong,
  onInkSoft: colors.onInkSoft,
  inkMuted: colors.inkMuted,
  syncOk: colors.syncOk,
  syncQueued: colors.syncQueued,
  syncOffline: colors.syncOffline,
  menuText: colors.menuText,
  menuActive: colors.menuActiveText,
  alertText: colors.alertText,
  warningDeep: colors.warningDeep,
  disabled: colors.settled,
} as const;

/** A line icon. It says nothing to assistive technology: the control around it carries the name. */
export function PosIcon({ name, tone = 'default', size = 'body' }: PosIconProps) {
  const dp = size === 'hero' ? HERO_ICON_DP : fontSize[size];
  return (
    <Text
      aria-hidden
      allowFontScaling={false}
      selectable={false}
      style={[styles.glyph, { color: TONES[tone], fontSize: dp, lineHeight: dp, width: dp, height: dp }]}
    >
      {ICON_GLYPHS[name]}
    </Text>
  );
}

const styles = StyleSheet.create({
  glyph: { fontFamily: ICON_FONT, fontWeight: 'normal', includeFontPadding: false, textAlign: 'center' },
});
