import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Row } from '../../../ui/kit/layout/row';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';

interface WorkCardSectionProps {
  title: string;
  required: boolean;
  filled: boolean;
  actionLabel?: string;
  onAction?: () => void;
  children?: ReactNode;
}

/** One part of a work. What is still to be done stands out. */
export function WorkCardSection({ title, required, filled, actionLabel, onAction, children }: WorkCardSectionProps) {
  const isOpen = required && !filled;
  return (
    <Panel style={[styles.card, isOpen && styles.open]}>
      <Row center>
        <PosText accessibilityRole="header" weight="bold" style={styles.title}>
          {title}
        </PosText>
        {required && (
          <PosText variant="caption" tone="muted" weight="medium">
            {filled ? 'Obbligatorio' : 'Obbligatorio · da fare'}
          </PosText>
        )}
      </Row>
      {children && <View style={styles.body}>{children}</View>}
      {actionLabel && onAction && (
        <PosButton label={actionLabel} color="neutral" variant={isOpen ? 'filled' : 'outlined'} onPress={onAction} />
      )}
    </Panel>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.sm },
  open: { borderWidth: stroke.thick, borderColor: colors.ink },
  title: { flex: 1 },
  body: { gap: 2 },
});
