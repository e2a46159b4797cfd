import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Row } from '../../../ui/kit/layout/row';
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
      <Row center>
        <PosText accessibilityRole="header" weight="medium" style={styles.title}>
          {title}
        </PosText>
        {action}
      </Row>
      {children}
    </Panel>
  );
}

const styles = StyleSheet.create({
  section: { gap: spacing.md },
  title: { flex: 1 },
});
