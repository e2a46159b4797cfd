import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DIALOG_ICON_DP } from '../../ui/kit/sizes';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';

const WASH = {
  info: colors.infoSoft,
  warning: colors.warningSoft,
  danger: colors.dangerSoft,
  success: colors.successSoft,
};

export interface StatusBlockProps {
  icon: IconName;
  tone: keyof typeof WASH;
  title: string;
  children?: ReactNode;
}

/** How a payment stands. */
export function StatusBlock({ icon, tone, title, children }: StatusBlockProps) {
  return (
    <View style={styles.block}>
      <View style={[styles.icon, { backgroundColor: WASH[tone] }]}>
        <PosIcon name={icon} tone={tone} size="title" />
      </View>
      <View style={styles.texts}>
        <PosText variant="title" weight="medium">
          {title}
        </PosText>
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.md },
  icon: {
    width: DIALOG_ICON_DP,
    height: DIALOG_ICON_DP,
    borderRadius: radius.sm,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, gap: spacing.sm },
});
