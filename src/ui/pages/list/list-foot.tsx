import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../kit/controls/pos-button';
import { PosText } from '../../kit/text/pos-text';
import { spacing } from '../../kit/theme';

interface MoreRows {
  onPress: () => void;
  loading?: boolean;
  error?: string | null;
}

export interface ListFootProps {
  /** How many rows there are. */
  summary?: string;
  /** Fetches the next rows where they don't come by themselves. */
  more?: MoreRows;
  footNote?: string;
}

export function ListFoot({ summary, more, footNote }: ListFootProps) {
  return (
    <View style={styles.foot}>
      {summary ? (
        <PosText variant="caption" tone="muted" style={[styles.text, styles.figures]}>
          {summary}
        </PosText>
      ) : null}
      {more?.error ? (
        <PosText tone="danger" style={styles.text}>
          {more.error}
        </PosText>
      ) : null}
      {more && (
        <PosButton
          label="Carica altri"
          color="neutral"
          variant="outlined"
          disabledReason={more.loading ? 'Carico…' : undefined}
          onPress={more.onPress}
          style={styles.more}
        />
      )}
      {footNote ? (
        <PosText variant="caption" tone="muted" style={styles.text}>
          {footNote}
        </PosText>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  foot: { alignItems: 'center', gap: spacing.sm, padding: spacing.md },
  text: { textAlign: 'center' },
  figures: { fontVariant: ['tabular-nums'] },
  more: { minWidth: 160 },
});
