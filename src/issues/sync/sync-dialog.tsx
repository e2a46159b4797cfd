import { useState } from 'react';
import { troubleText } from '../../domain/troubles/trouble';
import { linkStateLabel } from '../../sync/link-state';
import { SIGNER_UNANSWERED_ERROR } from '../../sync/send/signer-gate';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { IssueBadge } from '../issue-badge';
import { IssueListDialog } from '../issue-list-dialog';
import { issueBadgeCount } from '../open-issues';
import { StuckGestures } from './stuck-gestures';
import type { SyncDesk, SyncDeskState } from './sync-desk';
import { syncFacts, syncHeadline, syncStateOf } from './sync-state';

interface SyncDialogProps extends SyncReportProps {
  visible: boolean;
  onClose: () => void;
}

export function SyncDialog({ visible, onClose, ...report }: SyncDialogProps) {
  const { desk, shown } = report;
  const { icon } = LOOKS[syncStateOf(shown.status, shown.link)];
  return (
    <PosDialog
      visible={visible}
      title="Stato sincronizzazione"
      icon={icon}
      onDismiss={onClose}
      actions={
        <PosButton
          label={shown.isSyncing ? 'Sincronizzo…' : 'Sincronizza'}
          disabledReason={shown.isSyncing ? 'sincronizzazione in corso' : undefined}
          onPress={() => void desk.sync()}
        />
      }
      cancel={<PosButton label="Chiudi" color="neutral" variant="outlined" onPress={onClose} />}
    >
      {visible && <SyncReport {...report} />}
    </PosDialog>
  );
}

interface SyncReportProps {
  desk: SyncDesk;
  shown: SyncDeskState;
}

function SyncReport({ desk, shown }: SyncReportProps) {
  const { db } = useTill();
  const { status, link, notes, trifles, message, settled } = shown;
  const [showsIssues, setShowsIssues] = useState(false);
  return (
    <Stack>
      {link && (
        <PosText weight="medium" tone={LINK_TONES[link.state]}>
          {linkStateLabel(link.state, link.tillName)}
        </PosText>
      )}
      <PosText weight="medium" tone={LOOKS[syncStateOf(status, link)].tone}>
        {syncHeadline(status, link)}
      </PosText>
      <PosText variant="caption" tone="muted">
        {syncFacts(status, link)}
      </PosText>
      {settled !== null && (
        <PosText variant="caption" tone={settled.tone}>
          {settled.text}
        </PosText>
      )}
      {message !== null && (
        <PosText variant="caption" tone="danger">
          {message}
        </PosText>
      )}
      {status.lastError === SIGNER_UNANSWERED_ERROR && (
        <PosText variant="caption" tone="primary">
          Senza internet da più di un’ora: sconti, cambi di prezzo e annulli ripartono quando torna la connessione.
        </PosText>
      )}
      <StuckGestures desk={desk} shown={shown} />
      {[...notes, ...trifles].map((trouble) => (
        <PosText key={trouble.id} variant="caption" tone={notes.includes(trouble) ? 'danger' : 'muted'}>
          {troubleText(trouble)}
        </PosText>
      ))}
      <IssueBadge count={issueBadgeCount(db)} onPress={() => setShowsIssues(true)} />
      <IssueListDialog visible={showsIssues} onDismiss={() => setShowsIssues(false)} />
    </Stack>
  );
}

const LOOKS = {
  ok: { icon: { name: 'cloud-check', tone: 'success' }, tone: 'success' },
  offline: { icon: { name: 'cloud-off', tone: 'warning' }, tone: 'primary' },
  working: { icon: { name: 'cloud-upload', tone: 'warning' }, tone: 'primary' },
  stuck: { icon: { name: 'cloud-alert', tone: 'danger' }, tone: 'danger' },
} as const;

const LINK_TONES = { mother: 'success', server: 'primary', none: 'danger' } as const;
