import { StyleSheet, View } from 'react-native';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../ui/kit/theme';
import type { FormBanner } from './customer-form-view';

const LOOK = {
  muted: { icon: 'circle-check', ink: 'success', wash: colors.successSoft },
  danger: { icon: 'circle-alert', ink: 'danger', wash: colors.dangerSoft },
  info: { icon: 'info', ink: 'info', wash: colors.infoSoft },
} as const satisfies Record<FormBanner['tone'], { icon: IconName; ink: string; wash: string }>;

export function Banner({ tone, text }: FormBanner) {
  const { icon, ink, wash } = LOOK[tone];
  return (
    <View accessibilityLiveRegion="polite" style={[styles.banner, { backgroundColor: wash }]}>
      <PosIcon name={icon} tone={ink} />
      <PosText variant="caption" style={styles.text}>
        {text}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.sm,
    borderRadius: shape.tile,
  },
  text: { flex: 1 },
});
