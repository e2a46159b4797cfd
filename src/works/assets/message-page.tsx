import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';

/** All that there is to say for now. */
export const MessagePage = ({ text, onRetry }: { text: string; onRetry?: () => void }) => (
  <Screen belowBar padded style={styles.page}>
    <PosText tone="muted">{text}</PosText>
    {onRetry && <PosButton label="Riprova" onPress={onRetry} style={styles.retry} />}
  </Screen>
);

const styles = StyleSheet.create({ page: { gap: spacing.md }, retry: { alignSelf: 'flex-start' } });
