import { ActivityIndicator, StyleSheet } from 'react-native';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors } from '../../ui/kit/theme';

export const Starting = () => (
  <Screen style={styles.centred}>
    <ActivityIndicator size="large" color={colors.primary} />
  </Screen>
);

/** Nothing can be done on a device that can't keep what is done. */
export const NotStarted = ({ reason }: { reason: string }) => (
  <Screen padded style={styles.centred}>
    <PosText tone="danger" style={styles.text}>{`Archivio locale non disponibile: ${reason}`}</PosText>
  </Screen>
);

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
