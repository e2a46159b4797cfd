import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { joined } from '../../../domain/joined';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { askedAgain } from '../../../ui/asked-again';
import { useDoubleTapShield } from '../../../ui/kit/double-tap-shield';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../../ui/kit/theme';
import { useWorkQueue } from '../on-device/use-work-queue';
import type { WorkQueueIssue } from '../stuck/work-queue-issues';

interface WorkQueuePanelProps {
  visible: boolean;
  onDismiss: () => void;
}

/** The gestures on works that stopped on their way to the cloud. */
export function WorkQueuePanel({ visible, onDismiss }: WorkQueuePanelProps) {
  const { issues, retry, discard } = useWorkQueue();
  const [discarding, setDiscarding] = useState<WorkQueueIssue | null>(null);
  // A decision brings the next gesture up under the finger.
  const shield = useDoubleTapShield(issues.map(({ id }) => id).join());
  const keep = () => setDiscarding(null);
  return (
    <>
      <PosDialog
        visible={visible}
        title="Da sincronizzare"
        icon={{ name: 'cloud-alert', tone: issues.length > 0 ? 'danger' : 'success' }}
        onDismiss={onDismiss}
        cancel={<PosButton label="Chiudi" color="neutral" variant="outlined" onPress={onDismiss} />}
      >
        {issues.length === 0 ? (
          <PosText tone="muted">Nessun gesto fermo: tutto parte da solo appena c’è rete.</PosText>
        ) : (
          <Stack style={shield}>
            {issues.map((issue) => (
              <Issue
                key={issue.id}
                issue={issue}
                onRetry={() => retry(issue)}
                onDiscard={() => setDiscarding(issue)}
                onSeen={() => discard(issue)}
              />
            ))}
          </Stack>
        )}
      </PosDialog>
      <PosDialog
        visible={discarding !== null}
        title="Scartare questo gesto?"
        text={discarding && discardText(discarding)}
        icon={{ name: 'trash-2', tone: 'danger' }}
        onDismiss={keep}
        actions={
          <PosButton
            label="Scarta"
            color="error"
            onPress={() => {
              const now = issues.find(({ id }) => id === discarding?.id);
              // More may hang on it by now than whoever is asked has read.
              if (now && askedAgain(discarding!.willLose, now.willLose)) return setDiscarding(now);
              if (now) discard(now);
              keep();
            }}
          />
        }
        cancel={<PosButton label="Annulla" color="neutral" variant="outlined" onPress={keep} />}
      />
    </>
  );
}

const discardText = ({ colleague, willLose }: WorkQueueIssue): string =>
  `${colleague ? `È di ${colleague}. ` : ''}Si perde: ${willLose.join(', ')}. Non si può annullare.`;

interface IssueProps {
  issue: WorkQueueIssue;
  onRetry: () => void;
  onDiscard: () => void;
  onSeen: () => void;
}

const Issue = ({ issue: { workTitle, colleague, text, state, isNotice }, onRetry, onDiscard, onSeen }: IssueProps) => (
  <Stack style={styles.issue}>
    <PosText weight="medium">{joined(' · ', workTitle, colleague)}</PosText>
    <PosText variant="caption">{text}</PosText>
    {state === 'parked' ? (
      <PosText variant="caption" tone="muted">
        In attesa: parte da solo appena sei sbloccato.
      </PosText>
    ) : isNotice ? (
      <PosButton label="Ho capito" color="neutral" variant="outlined" onPress={onSeen} />
    ) : (
      <Row wrap>
        <PosButton label="Ritenta" color="neutral" variant="outlined" onPress={onRetry} />
        <PosButton label="Scarta" color="error" onPress={onDiscard} />
      </Row>
    )}
  </Stack>
);

const styles = StyleSheet.create({
  issue: { padding: spacing.md, borderRadius: radius.sm, backgroundColor: colors.surfaceSoft },
});
