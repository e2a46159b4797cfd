import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, type ViewProps } from 'react-native';
import { useIsPhone } from '../../ui/kit/screen-class';
import { HOME_COLUMN_DP } from '../../ui/kit/sizes';
import { spacing } from '../../ui/kit/theme';

/** What a front page shows: in the middle of a tablet, from the top of a phone down. */
export function HomeColumn({ onLayout, children }: { onLayout?: ViewProps['onLayout']; children: ReactNode }) {
  return (
    <ScrollView onLayout={onLayout} contentContainerStyle={[styles.column, !useIsPhone() && styles.centred]}>
      {children}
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
});
