import { StyleSheet, View } from 'react-native';
import { workErrorText } from '../../../sync/refusals/work-error-text';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../ui/kit/theme';

/** Why the last change of a form went wrong; nothing while none has. */
export function ErrorBanner({ error }: { error?: unknown }) {
  if (error == null) return null;
  return (
    <View accessibilityRole="alert" style={styles.banner}>
      <PosText tone="danger">{workErrorText(error)}</PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: { padding: spacing.md, borderRadius: shape.field, backgroundColor: colors.dangerSoft },
});
