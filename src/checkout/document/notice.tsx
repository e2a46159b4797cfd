import { StyleSheet, View } from 'react-native';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line, spacing } from '../../ui/kit/theme';

/** Something to know that keeps nobody from going on. */
export function Notice({ text }: { text: string | null }) {
  if (text === null) return null;
  return (
    <View style={styles.notice}>
      <View style={styles.sign}>
        <PosIcon name="info" tone="muted" size="caption" />
      </View>
      <PosText variant="caption" tone="muted" style={styles.text}>
        {text}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { flexDirection: 'row', gap: spacing.xs },
  // As high as the first line of the text.
  sign: { height: line(fontSize.caption), justifyContent: 'center' },
  text: { flex: 1 },
});
