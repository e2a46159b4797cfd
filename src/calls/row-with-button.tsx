import { StyleSheet, View } from 'react-native';
import { PosButton } from '../ui/kit/controls/pos-button';
import { PosText } from '../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../ui/kit/theme';

interface RowWithButtonProps {
  title: string;
  caption?: string;
  /** Draws the caption in red. */
  late?: boolean;
  action: string;
  onPress: () => void;
}

/** A line of a dialog with the one thing that can be done with it. */
export const RowWithButton = ({ title, caption, late = false, action, onPress }: RowWithButtonProps) => (
  <View style={styles.row}>
    <View style={styles.texts}>
      <PosText weight="medium" numberOfLines={1}>
        {title}
      </PosText>
      {caption && (
        <PosText variant="caption" tone={late ? 'danger' : 'muted'}>
          {caption}
        </PosText>
      )}
    </View>
    <PosButton label={action} shape="pill" color="secondary" onPress={onPress} />
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.sm,
    paddingLeft: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  texts: { flex: 1 },
});
