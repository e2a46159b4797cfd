import { useState } from 'react';
import { useBarSources } from '../../../accounts/bar/bar-sources';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { useCloseAlertPanel } from '../../../ui/alerts/close-alert-panel';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import { posNavigationRef } from '../../../ui/navigation/pos-navigation-ref';
import { useWorkAlertSummary } from '../../../works/data/on-device/work-alert-summary';
import { workAlertLines, type WorkAlertLine } from '../../../works/data/queue/work-alert-lines';
import { WorkQueuePanel } from '../../../works/data/queue/work-queue-panel';
import { deadlineText } from '../../../works/data/today/deadline-text';

export function useWorkAlertEntries(): AlertEntry[] {
  const summary = useWorkAlertSummary(useBarSources()?.workLocationId ?? null);
  if (!summary) return [];
  const { deadlineAt, timeZone, ...counts } = summary;
  const deadline = deadlineAt && deadlineText(deadlineAt, timeZone).replace(', ore ', ' alle ');
  return workAlertLines({ ...counts, deadlineText: deadline }).map((line) => ({
    id: `work:${line.id}`,
    label: line.label,
    count: 1,
    severity: line.severity,
    icon: line.target === 'queue' ? 'cloud-alert' : 'clock-alert',
    detail: <WorkAlertBody {...line} />,
  }));
}

function WorkAlertBody({ detail, target }: WorkAlertLine) {
  const closePanel = useCloseAlertPanel();
  const [queueShown, setQueueShown] = useState(false);
  return (
    <>
      <PosText>{detail}</PosText>
      {target === 'queue' ? (
        <>
          <PosButton label="Guarda i gesti" onPress={() => setQueueShown(true)} />
          <WorkQueuePanel visible={queueShown} onDismiss={() => setQueueShown(false)} />
        </>
      ) : (
        <PosButton
          label="Apri Oggi"
          onPress={() => {
            closePanel();
            if (posNavigationRef.isReady()) posNavigationRef.navigate('Work');
          }}
        />
      )}
    </>
  );
}
