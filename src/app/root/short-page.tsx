import type { ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { useIsPhone } from '../../ui/kit/screen-class';
import { AUTH_CARD_WIDTH_DP } from '../../ui/kit/sizes';
import { Screen } from '../../ui/kit/surfaces/screen';
import { spacing } from '../../ui/kit/theme';

/** A page of the way in, with a question or two: on a tablet it stands in the middle. */
export function ShortPage({ children }: { children: ReactNode }) {
  const isPhone = useIsPhone();
  return (
    <Screen>
      <ScrollView contentContainerStyle={[styles.page, !isPhone && styles.column]}>{children}</ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, padding: spacing.md, gap: spacing.md },
  column: { width: '100%', maxWidth: AUTH_CARD_WIDTH_DP, alignSelf: 'center', justifyContent: 'center' },
});
