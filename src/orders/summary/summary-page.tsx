import type { ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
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
        <Row center>
          <Pill label={label} tone={tone === 'success' || tone === 'danger' ? tone : 'neutral'} />
          <PosText tone="muted" style={styles.subtitle}>
            {subtitle}
          </PosText>
        </Row>
        <Stack gap="md" style={isWide && styles.columns}>
          <Stack gap="md" style={isWide && styles.main}>
            {main}
          </Stack>
          <Stack gap="md" style={isWide && styles.aside}>
            {aside}
          </Stack>
        </Stack>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: spacing.md, padding: spacing.md },
  widePage: { padding: spacing.lg },
  subtitle: { flexShrink: 1 },
  columns: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.lg },
  main: { flex: 1 },
  aside: { width: DETAIL_SIDE_DP },
});
