import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';

interface SectionProps {
  title: string;
  children?: ReactNode;
}

export function Section({ title, children }: SectionProps) {
  return (
    <Panel style={styles.section}>
      <PosText accessibilityRole="header" weight="medium">
        {title}
      </PosText>
      {children}
    </Panel>
  );
}

const styles = StyleSheet.create({ section: { gap: spacing.md } });
