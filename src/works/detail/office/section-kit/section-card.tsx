import type { ReactNode } from 'react';
import { StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { Row } from '../../../../ui/kit/layout/row';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../../ui/kit/theme';

/** Where a section stands on its page. */
export type OnSectionLayout = (event: LayoutChangeEvent) => void;

interface SectionCardProps {
  title: string;
  onLayout: OnSectionLayout;
  onEdit?: () => void;
  /** Stands beside the title until the section is edited. */
  action?: ReactNode;
  /** Takes the place of the content. */
  editor?: ReactNode;
  children?: ReactNode;
}

export function SectionCard({ title, onLayout, onEdit, action, editor, children }: SectionCardProps) {
  return (
    <View onLayout={onLayout} style={styles.card}>
      <Row center>
        <PosText accessibilityRole="header" variant="caption" tone="muted" weight="bold" style={styles.title}>
          {title}
        </PosText>
        {!editor && action}
        {!editor && onEdit && (
          <PosIconButton
            icon="pen-line"
            label={`Modifica ${title.toLowerCase()}`}
            onPress={onEdit}
            style={styles.edit}
          />
        )}
      </Row>
      {editor || children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.hairline,
    borderRadius: shape.card,
    backgroundColor: colors.surface,
  },
  title: { flex: 1, textTransform: 'uppercase', letterSpacing: 0.5 },
  // As high as the title alone, with the whole target still under the finger.
  edit: { marginVertical: -spacing.sm - spacing.xs, marginRight: -spacing.sm },
});
