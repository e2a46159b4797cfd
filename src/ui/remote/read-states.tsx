import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { workErrorText } from '../../sync/refusals/work-error-text';
import { PosButton } from '../kit/controls/pos-button';
import { Panel } from '../kit/surfaces/panel';
import { PosText } from '../kit/text/pos-text';
import { colors, spacing } from '../kit/theme';

export function LoadingState() {
  return (
    <View style={styles.area}>
      <ActivityIndicator size="large" color={colors.primary} />
    </View>
  );
}

interface ErrorStateProps {
  error: unknown;
  onRetry: () => void;
  title?: string;
}

export function ErrorState({ error, onRetry, title = 'Non riesco a leggere gli interventi' }: ErrorStateProps) {
  return (
    <View style={styles.area}>
      <Panel style={styles.panel}>
        <PosText weight="medium">{title}</PosText>
        <PosText tone="muted">{workErrorText(error)}</PosText>
        <View style={styles.action}>
          <PosButton label="Riprova" onPress={onRetry} />
        </View>
      </Panel>
    </View>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  panel: { gap: spacing.sm, maxWidth: 420 },
  action: { minHeight: 56, marginTop: spacing.sm },
});
