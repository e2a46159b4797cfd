import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors, customerDisplaySize, fontSize, spacing, stroke } from '../../ui/kit/theme';
import { useCustomerDisplay } from '../state/use-customer-display';
import { LogoCircle } from './brand-logo';
import { DisplayText } from './display-text';

/** Whose till it is, beside what it says. */
export function SideColumn({ children }: { children: ReactNode }) {
  const { locationName } = useCustomerDisplay().brand;
  return (
    <View style={styles.frame}>
      <View style={styles.side}>
        <LogoCircle diameter={customerDisplaySize.logoSide} />
        <DisplayText size={fontSize.title} weight="bold" style={styles.name}>
          {locationName}
        </DisplayText>
      </View>
      <View style={styles.main}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, flexDirection: 'row' },
  side: {
    width: customerDisplaySize.sideColumn,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRightWidth: stroke.thin,
    borderRightColor: colors.border,
  },
  name: { textAlign: 'center' },
  main: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, padding: spacing.md },
});
