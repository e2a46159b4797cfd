import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { graphqlExecutor } from '../api/execute-graphql';
import type { LocalDb } from '../store/local-db';
import { hasPermission } from '../store/permissions/active-permissions';
import { readSelectedLocationId, readSelectedTerminalId } from '../store/settings/session-choice';
import { PosButton } from '../ui/kit/controls/pos-button';
import { useObserved } from '../ui/kit/observed';
import { PosDialog } from '../ui/kit/surfaces/pos-dialog';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import { useOneAtATime } from '../ui/use-one-at-a-time';
import { IssueList } from './issue-list';
import { issueDetails, resolveAllQuestion } from './issue-list-texts';
import { issueTitle } from './issue-title';

interface IssueListDialogProps {
  db: LocalDb;
  visible: boolean;
  onDismiss: () => void;
}

/** Asks anew at each opening. */
export function IssueListDialog({ db, visible, onDismiss }: IssueListDialogProps) {
  const till = `${readSelectedLocationId(db)} ${readSelectedTerminalId(db)}`;
  return visible ? <OpenIssueList key={till} db={db} onDismiss={onDismiss} /> : null;
}

function OpenIssueList({ db, onDismiss }: Pick<IssueListDialogProps, 'db' | 'onDismiss'>) {
  const [list] = useState(() => new IssueList(db, graphqlExecutor));
  useEffect(() => void list.load(), [list]);
  const { issues, error } = useObserved(list.state);
  const [busy, run] = useOneAtATime();
  const [isAsked, setAsked] = useState(false);

  const locationId = readSelectedLocationId(db);
  const count = issues?.filter((issue) => issue.canResolve).length ?? 0;
  const canResolve = locationId !== null && hasPermission(db, locationId, 'hub.control');
  const offReason = busy ? 'un momento…' : null;

  const resolve = (work: () => Promise<void>) =>
    void run(async () => {
      await work();
      setAsked(false);
    });

  const resolveAll = canResolve && count > 0 && (
    <PosButton
      label={isAsked ? `Risolvi tutte (${count})` : 'Risolvi tutte'}
      color={isAsked ? 'error' : 'primary'}
      disabledReason={offReason}
      onPress={() => (isAsked ? resolve(list.resolveAll) : setAsked(true))}
    />
  );
  return (
    <PosDialog
      visible
      title="Anomalie aperte"
      // One that is resolved brings the next one up under the finger.
      page={`${isAsked} ${issues?.map(({ id }) => id).join()}`}
      onDismiss={onDismiss}
      actions={resolveAll}
      cancel={
        <PosButton
          label={isAsked ? 'Annulla' : 'Chiudi'}
          color="neutral"
          variant="outlined"
          onPress={isAsked ? () => setAsked(false) : onDismiss}
        />
      }
    >
      <View style={styles.issues}>
        {error !== null && <PosText tone="danger">{error}</PosText>}
        {issues === null && error === null && <PosText tone="muted">Le chiedo al server…</PosText>}
        {issues?.length === 0 && <PosText tone="muted">Nel frattempo sono state risolte tutte.</PosText>}
        {isAsked && <PosText weight="medium">{resolveAllQuestion(count)}</PosText>}
        {!canResolve && count > 0 && (
          <PosText variant="caption" tone="muted">
            Le può risolvere il cassiere o il responsabile.
          </PosText>
        )}
        {issues?.map((issue) => (
          <View key={issue.id} style={styles.issue}>
            <View style={styles.texts}>
              <PosText weight="medium">{issueTitle(issue)}</PosText>
              <PosText variant="caption" tone="muted">
                {issueDetails(issue)}
              </PosText>
            </View>
            {canResolve && issue.canResolve && (
              <PosButton
                label="Risolvi"
                variant="outlined"
                disabledReason={offReason}
                onPress={() => resolve(() => list.resolve(issue.id))}
              />
            )}
          </View>
        ))}
      </View>
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  issues: { gap: spacing.sm },
  issue: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  texts: { flex: 1 },
});
