import { StyleSheet } from 'react-native';
import type { RemoteWork } from '../../../../../api/operations/works/works';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { Row } from '../../../../../ui/kit/layout/row';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import { reportChecklist } from './report-checklist';

interface RapportoSectionProps {
  work: RemoteWork;
  canSend: boolean;
  /** It was asked for while the page was open. */
  queued: boolean;
  busy: boolean;
  onSend: () => void;
  onLayout: OnSectionLayout;
}

/** The report that the customer gets by e-mail. */
export function RapportoSection({ work, canSend, queued, busy, onSend, onLayout }: RapportoSectionProps) {
  const isDone = work.status === 'done';
  const sendOff = busy ? 'Un attimo…' : isDone ? null : 'Il rapporto parte quando l’intervento è fatto.';
  return (
    <SectionCard title="Rapporto" onLayout={onLayout}>
      <PosText tone="muted">{introduction(isDone, queued)}</PosText>
      <PosText variant="caption" tone="muted" weight="bold">
        PRECONDIZIONI
      </PosText>
      {reportChecklist(work).map(({ id, label, ok }) => {
        const tone = ok === false ? 'danger' : 'default';
        return (
          <Row key={id}>
            <PosText tone={tone} weight="medium" style={styles.mark}>
              {ok === null ? '?' : ok ? '✓' : '✗'}
            </PosText>
            <PosText tone={tone} style={styles.label}>
              {ok === null ? `${label} (non verificabile da qui)` : label}
            </PosText>
          </Row>
        );
      })}
      {canSend && (
        <PosButton label={queued ? 'Invia di nuovo' : 'Richiedi l’invio'} disabledReason={sendOff} onPress={onSend} />
      )}
    </SectionCard>
  );
}

function introduction(isDone: boolean, queued: boolean): string {
  if (queued) return 'Rapporto accodato: parte via email al cliente. Se serve puoi inviarlo di nuovo.';
  return isDone
    ? 'Il rapporto parte via email al cliente. Puoi inviarlo anche più di una volta.'
    : 'Il rapporto parte quando l’intervento è fatto: portalo prima su «Fatto».';
}

const styles = StyleSheet.create({
  mark: { width: 16, textAlign: 'center' },
  label: { flex: 1 },
});
