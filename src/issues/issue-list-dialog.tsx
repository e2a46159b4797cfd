import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { graphqlExecutor } from '../api/execute-graphql';
import { hasPermission } from '../store/permissions/active-permissions';
import { readSelectedLocationId, readSelectedTerminalId } from '../store/settings/session-choice';
import { PosButton } from '../ui/kit/controls/pos-button';
import { Row } from '../ui/kit/layout/row';
import { Stack } from '../ui/kit/layout/stack';
import { useObserved } from '../ui/kit/observed';
import { PosDialog } from '../ui/kit/surfaces/pos-dialog';
import { PosText } from '../ui/kit/text/pos-text';
import { useTill } from '../ui/navigation/till';
import { useOneAtATime } from '../ui/use-one-at-a-time';
import { IssueList } from './issue-list';
import { issueDetails, resolveAllQuestion } from './issue-list-texts';
import { issueTitle } from './issue-title';

interface IssueListDialogProps {
  visible: boolean;
  onDismiss: () => void;
}

/** Asks anew at each opening. */
export function IssueListDialog({ visible, onDismiss }: IssueListDialogProps) {
  const { db } = useTill();
  const till = `${readSelectedLocationId(db)} ${readSelectedTerminalId(db)}`;
  return visible ? <OpenIssueList key={till} onDismiss={onDismiss} /> : null;
}

function OpenIssueList({ onDismiss }: Pick<IssueListDialogProps, 'onDismiss'>) {
  const { db } = useTill();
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
      <Stack>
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
          <Row key={issue.id} center gap="md">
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
          </Row>
        ))}
      </Stack>
    </PosDialog>
  );
}

const styles = StyleSheet.create({ texts: { flex: 1 } });
