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
import { closeElsewhereQuestion, issueDetails, resolveAllQuestion } from './issue-list-texts';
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
  /** What somebody is about to close: all that is over, or the one that is stuck elsewhere. */
  const [asked, setAsked] = useState<'all' | string | null>(null);

  const locationId = readSelectedLocationId(db);
  const count = issues?.filter((issue) => issue.standing === 'over').length ?? 0;
  const canResolve = locationId !== null && hasPermission(db, locationId, 'hub.control');
  const offReason = busy ? 'un momento…' : null;

  const resolve = (work: () => Promise<void>) =>
    void run(async () => {
      await work();
      setAsked(null);
    });

  const abandoned = issues?.find(({ id }) => id === asked);
  const isAsked = asked === 'all' || abandoned !== undefined;
  const resolveAll = canResolve && !abandoned && count > 0 && (
    <PosButton
      label={isAsked ? `Risolvi tutte (${count})` : 'Risolvi tutte'}
      color={isAsked ? 'error' : 'primary'}
      disabledReason={offReason}
      onPress={() => (isAsked ? resolve(list.resolveAll) : setAsked('all'))}
    />
  );
  const closeAbandoned = abandoned && (
    <PosButton
      label="Non torna più: chiudila"
      color="error"
      disabledReason={offReason}
      onPress={() => resolve(() => list.resolve(abandoned.id))}
    />
  );
  return (
    <PosDialog
      visible
      title="Anomalie aperte"
      // Above the list, which may be scrolled far down when somebody asks for all.
      text={isAsked ? (abandoned ? closeElsewhereQuestion(abandoned) : resolveAllQuestion(count)) : null}
      // One that is resolved brings the next one up under the finger.
      page={`${asked} ${issues?.map(({ id }) => id).join()}`}
      onDismiss={onDismiss}
      actions={closeAbandoned || resolveAll}
      cancel={
        <PosButton
          label={isAsked ? 'Annulla' : 'Chiudi'}
          color="neutral"
          variant="outlined"
          onPress={isAsked ? () => setAsked(null) : onDismiss}
        />
      }
    >
      <Stack gap="md">
        {error !== null && <PosText tone="danger">{error}</PosText>}
        {issues === null && error === null && <PosText tone="muted">Le chiedo al server…</PosText>}
        {issues?.length === 0 && <PosText tone="muted">Nel frattempo sono state risolte tutte.</PosText>}
        {!canResolve && count > 0 && (
          <PosText variant="caption" tone="muted">
            Le può risolvere il cassiere o il responsabile.
          </PosText>
        )}
        {(abandoned ? [abandoned] : issues)?.map((issue) => (
          <Row key={issue.id} center wrap gap="md">
            <View style={styles.texts}>
              <PosText weight="medium">{issueTitle(issue)}</PosText>
              <PosText variant="caption" tone="muted">
                {issueDetails(issue)}
              </PosText>
              {issue.standing === 'stuckElsewhere' && !abandoned && (
                <PosText variant="caption">È ferma su un altro dispositivo: sistemala lì.</PosText>
              )}
            </View>
            {canResolve && issue.standing === 'over' && (
              <PosButton
                label="Risolvi"
                variant="outlined"
                disabledReason={offReason}
                onPress={() => resolve(() => list.resolve(issue.id))}
              />
            )}
            {canResolve && issue.standing === 'stuckElsewhere' && !abandoned && (
              <PosButton
                label="Non torna più?"
                variant="outlined"
                color="neutral"
                disabledReason={offReason}
                onPress={() => setAsked(issue.id)}
              />
            )}
          </Row>
        ))}
      </Stack>
    </PosDialog>
  );
}

// On a phone the button goes below the words.
const styles = StyleSheet.create({ texts: { flexGrow: 1, flexShrink: 1, flexBasis: 240 } });
