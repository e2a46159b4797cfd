import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { AUTH_FIELD_HEIGHT_DP } from '../../ui/kit/sizes';
import { colors } from '../../ui/kit/theme';

/** Sends a password off; while it is checked a spinner stands in its place. */
export function SubmitButton({ label, busy, onPress }: { label: string; busy: boolean; onPress: () => void }) {
  if (!busy) return <PosButton label={label} onPress={onPress} style={styles.place} />;
  return (
    <View style={[styles.place, styles.spinner]}>
      <ActivityIndicator color={colors.primary} accessibilityLabel="Controllo in corso" />
    </View>
  );
}

const styles = StyleSheet.create({
  place: { height: AUTH_FIELD_HEIGHT_DP },
  spinner: { alignItems: 'center', justifyContent: 'center' },
});
