import { StyleSheet, View } from 'react-native';
import type { LocalDb } from '../store/local-db';
import { PosButton } from '../ui/kit/controls/pos-button';
import { PosDialog } from '../ui/kit/surfaces/pos-dialog';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import { readOpenIssues } from './open-issues';

interface IssueListDialogProps {
  db: LocalDb;
  visible: boolean;
  onDismiss: () => void;
}

export function IssueListDialog({ db, visible, onDismiss }: IssueListDialogProps) {
  return (
    <PosDialog
      visible={visible}
      title="Anomalie aperte"
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" color="neutral" variant="outlined" onPress={onDismiss} />}
    >
      {visible && (
        <View style={styles.issues}>
          {readOpenIssues(db).map(({ title, count }) => (
            <View key={title} style={styles.issue}>
              <PosText weight="medium" style={styles.title}>
                {title}
              </PosText>
              <PosText tone="muted">{count}</PosText>
            </View>
          ))}
        </View>
      )}
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  issues: { gap: spacing.sm },
  issue: { flexDirection: 'row', gap: spacing.md },
  title: { flex: 1 },
});
