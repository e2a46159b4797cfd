import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';

interface SectionProps {
  title: string;
  /** Stands at the right end of the title. */
  action?: ReactNode;
  children?: ReactNode;
}

export function Section({ title, action, children }: SectionProps) {
  return (
    <Panel style={styles.section}>
      <View style={styles.head}>
        <PosText accessibilityRole="header" weight="medium" style={styles.title}>
          {title}
        </PosText>
        {action}
      </View>
      {children}
    </Panel>
  );
}

const styles = StyleSheet.create({
  section: { gap: spacing.md },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { flex: 1 },
});
