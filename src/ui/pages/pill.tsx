import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { PosText } from '../kit/text/pos-text';
import { colors, fontSize, line, radius, spacing } from '../kit/theme';

export type Tone = 'neutral' | 'primary' | 'info' | 'success' | 'warning' | 'danger';

export const PILL_FILL: Record<Tone, string> = {
  neutral: colors.surfaceSoft,
  primary: colors.primarySoft,
  info: colors.infoSoft,
  success: colors.successSoft,
  warning: colors.warningSoft,
  danger: colors.dangerSoft,
};

/** Small print needs a contrast of 4.5 to its fill. */
export const PILL_TEXT: Record<Tone, string> = {
  neutral: colors.barContext,
  primary: colors.primaryStrong,
  info: colors.infoStrong,
  success: colors.successStrong,
  warning: colors.warningDeep,
  danger: colors.dangerStrong,
};

interface PillProps {
  label: string;
  tone?: Tone;
  style?: StyleProp<ViewStyle>;
}

export function Pill({ label, tone = 'neutral', style }: PillProps) {
  return (
    <View style={[styles.pill, { backgroundColor: PILL_FILL[tone] }, style]}>
      <PosText weight="medium" numberOfLines={1} style={[styles.label, { color: PILL_TEXT[tone] }]}>
        {label}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: { flexShrink: 0, paddingHorizontal: spacing.sm, paddingVertical: 2, borderRadius: radius.full },
  label: { fontSize: fontSize.badge, lineHeight: line(fontSize.badge) },
});
