import { StyleSheet, View } from 'react-native';
import { Row } from '../../ui/kit/layout/row';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line } from '../../ui/kit/theme';

/** Something to know that keeps nobody from going on. */
export function Notice({ text }: { text: string | null }) {
  if (text === null) return null;
  return (
    <Row gap="xs">
      <View style={styles.sign}>
        <PosIcon name="info" tone="muted" size="caption" />
      </View>
      <PosText variant="caption" tone="muted" style={styles.text}>
        {text}
      </PosText>
    </Row>
  );
}

const styles = StyleSheet.create({
  // As high as the first line of the text.
  sign: { height: line(fontSize.caption), justifyContent: 'center' },
  text: { flex: 1 },
});
