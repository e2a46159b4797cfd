import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';

interface FieldProps {
  caption: string;
  /** Stands at the other end of the caption. */
  aside?: ReactNode;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export const Field = ({ caption, aside, style, children }: FieldProps) => (
  <View style={[styles.field, style]}>
    <View style={styles.caption}>
      <PosText variant="caption" tone="muted">
        {caption}
      </PosText>
      {aside}
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  field: { gap: spacing.xs },
  caption: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: spacing.sm },
});
