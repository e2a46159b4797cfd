import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useIsWide } from '../../ui/kit/screen-class';
import { DETAIL_SIDE_DP } from '../../ui/kit/sizes';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { Pill } from '../../ui/pages/pill';

interface SummaryPageProps {
  /** Only success and danger have a colour here. */
  badge: { label: string; tone: string };
  subtitle: string;
  main: ReactNode;
  aside?: ReactNode;
}

/** A page about something that is over: nothing on it is edited. */
export function SummaryPage({ badge: { label, tone }, subtitle, main, aside }: SummaryPageProps) {
  const isWide = useIsWide();
  return (
    <Screen belowBar>
      <ScrollView contentContainerStyle={[styles.page, isWide && styles.widePage]}>
        <View style={styles.head}>
          <Pill label={label} tone={tone === 'success' || tone === 'danger' ? tone : 'neutral'} />
          <PosText tone="muted" style={styles.subtitle}>
            {subtitle}
          </PosText>
        </View>
        <View style={isWide ? styles.columns : styles.column}>
          <View style={[styles.column, isWide && styles.main]}>{main}</View>
          <View style={[styles.column, isWide && styles.aside]}>{aside}</View>
        </View>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: spacing.md, padding: spacing.md },
  widePage: { padding: spacing.lg },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  subtitle: { flexShrink: 1 },
  columns: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.lg },
  column: { gap: spacing.md },
  main: { flex: 1 },
  aside: { width: DETAIL_SIDE_DP },
});
