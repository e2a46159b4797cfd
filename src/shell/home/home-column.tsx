import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type ViewProps } from 'react-native';
import { useIsLow, useIsPhone } from '../../ui/kit/screen-class';
import { HOME_COLUMN_DP } from '../../ui/kit/sizes';
import { spacing } from '../../ui/kit/theme';

interface HomeColumnProps {
  onLayout?: ViewProps['onLayout'];
  /** Where the till is. What leads on from there stands below it, and beside it on a phone on its side. */
  card: ReactNode;
  children: ReactNode;
}

/** What a front page shows: in the middle of a tablet, from the top of a phone down. */
export function HomeColumn({ onLayout, card, children }: HomeColumnProps) {
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  return (
    <ScrollView
      onLayout={onLayout}
      contentContainerStyle={[styles.column, !isPhone && styles.centred, isLow && styles.sideBySide]}
    >
      <View style={isLow && styles.half}>{card}</View>
      <View style={[styles.ways, isPhone && styles.toTheEnd, isLow && styles.half]}>{children}</View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  column: { flexGrow: 1, padding: spacing.md, gap: spacing.md },
  centred: {
    width: '100%',
    maxWidth: HOME_COLUMN_DP,
    paddingHorizontal: 0,
    alignSelf: 'center',
    justifyContent: 'center',
  },
  sideBySide: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    padding: spacing.sm,
    paddingHorizontal: spacing.md,
  },
  half: { flex: 1 },
  ways: { gap: spacing.md },
  toTheEnd: { flexGrow: 1 },
});
