import { StyleSheet } from 'react-native';
import type { HubCommand } from '../../links/hub/commands/hub-command';
import type { HubDeps } from '../../links/hub/hub-deps';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosText } from '../../ui/kit/text/pos-text';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import { hubCommandReason, type Commanding } from '../command-reason';

export interface QueueCardProps extends Commanding {
  hub: HubDeps;
  onRun: (command: HubCommand, title: string) => void;
}

export function QueueCard({ hub, busy, isHub, onRun }: QueueCardProps) {
  const { running, pending, paused } = hub.queue.snapshot();
  const look = paused ? PAUSED : RUNNING;
  return (
    <DetailCard title="Coda">
      <PosText>{`in stampa ${running} · in attesa ${pending} · in pausa: ${paused ? 'sì' : 'no'}`}</PosText>
      <PosButton
        label={look.label}
        variant="outlined"
        color="neutral"
        // A till that has stopped being the hub still holds back its own sheets.
        disabledReason={hubCommandReason({ busy, isHub: isHub || paused })}
        onPress={() => onRun(look.command, look.title)}
        style={styles.button}
      />
      <PosText variant="caption" tone="muted">
        {look.hint}
      </PosText>
    </DetailCard>
  );
}

const PAUSED = {
  label: 'Riprendi',
  title: 'Riprendi la coda',
  command: { type: 'resume_queue' },
  hint: 'Con la coda in pausa i documenti restano in attesa: non sono persi.',
} as const;

const RUNNING = {
  label: 'Pausa',
  title: 'Metti in pausa la coda',
  command: { type: 'pause_queue' },
  hint: 'Mettendo in pausa i documenti restano in attesa: non si perdono.',
} as const;

const styles = StyleSheet.create({ button: { alignSelf: 'flex-start' } });
