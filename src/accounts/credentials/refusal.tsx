import { StyleSheet } from 'react-native';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line } from '../../ui/kit/theme';

/** Why somebody isn't let in. Its line is always there: keys that move when a PIN was wrong make the next one wrong too. */
export const Refusal = ({ reason }: { reason: string | null }) => (
  <PosText accessibilityRole="alert" tone="danger" weight="medium" style={styles.line}>
    {reason}
  </PosText>
);

const styles = StyleSheet.create({ line: { minHeight: line(fontSize.body), textAlign: 'center' } });
