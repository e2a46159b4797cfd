import { ActivityIndicator, StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing } from '../../ui/kit/theme';

export const Starting = () => (
  <Screen style={styles.centred}>
    <ActivityIndicator size="large" color={colors.primary} />
  </Screen>
);

/** Nothing can be done on a device that can't keep what is done. */
export const NotStarted = ({ reason, onRetry }: { reason: string; onRetry: () => void }) => (
  <Screen padded style={styles.centred}>
    <PosText tone="danger" style={styles.text}>{`Archivio locale non disponibile: ${reason}`}</PosText>
    <PosButton label="Riprova" onPress={onRetry} />
  </Screen>
);

/** What no page has caught: the till itself goes on, only nothing of it can be drawn for the moment. */
export const NothingDrawn = ({ onRetry }: { onRetry: () => void }) => (
  <Screen padded style={styles.centred}>
    <PosText style={styles.text}>
      Qualcosa non ha funzionato. Gli ordini e gli incassi sono al sicuro su questo dispositivo.
    </PosText>
    <PosButton label="Riprova" onPress={onRetry} />
  </Screen>
);

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  text: { textAlign: 'center' },
});
