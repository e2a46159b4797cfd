import { useState } from 'react';
import type { HubCommand } from '../../links/hub/commands/hub-command';
import type { HubDeps } from '../../links/hub/hub-deps';
import { NOT_FISCAL_HUB_TEXT } from '../../print/texts/off-reasons';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import { hubCommandReason, type Commanding } from '../command-reason';
import { PrinterCards, type AskPrinter, type CommandRequest } from '../printers/printer-cards';
import { deleteCompletedBodyText } from './completed-jobs-text';

interface TabMaintenanceProps extends Commanding {
  hub: HubDeps;
  canCloseFiscalDay: boolean;
  realtimeEnabled: boolean;
  onRun: (command: HubCommand, title: string) => void;
  onProbe: AskPrinter;
  onReadInfo: AskPrinter;
}

interface Asked extends CommandRequest {
  offReason?: string | null;
}

/** The printers with all that they can be told, and the commands of the hub. */
export function TabMaintenance(props: TabMaintenanceProps) {
  const { hub, busy, canCloseFiscalDay, realtimeEnabled, onRun, onProbe, onReadInfo } = props;
  const [asked, setAsked] = useState<Asked | null>(null);
  const close = () => setAsked(null);
  const offReason = hubCommandReason(props);
  const drivesNone = hub.fiscalPrinters.length === 0;

  function askToDelete(): void {
    const { deletable, kept } = hub.ledger.completedSplit();
    setAsked({
      title: 'Cancella i completati',
      body: deleteCompletedBodyText(deletable.length, kept),
      // What comes out while they make up their mind is for the next time.
      command: { type: 'delete_completed', ids: deletable },
      offReason: deletable.length === 0 ? 'Nessuna comanda da togliere' : null,
    });
  }

  const commands: { label: string; title?: string; command: HubCommand; reason?: string | null }[] = [
    { label: 'Verifica emissioni', command: { type: 'verify_emissions' } },
    {
      label: 'Recupera scontrini in coda',
      command: { type: 'fetch_receipts' },
      reason: drivesNone ? NOT_FISCAL_HUB_TEXT : null,
    },
    { label: 'Riemetti i falliti', command: { type: 'emit_all_failed' } },
    {
      label: `${realtimeEnabled ? 'Disattiva' : 'Attiva'} aggiornamento in tempo reale`,
      title: 'Aggiornamento in tempo reale',
      command: { type: 'set_realtime', realtimeEnabled: !realtimeEnabled },
    },
  ];
  return (
    <>
      <PrinterCards
        hub={hub}
        busy={busy}
        onProbe={onProbe}
        actions={{ canCloseFiscalDay, onRun, onConfirm: setAsked, onReadInfo }}
      />
      <DetailCard title="Comandi">
        <Row wrap>
          {commands.map(({ label, title = label, command, reason = null }) => (
            <PosButton
              key={command.type}
              label={label}
              variant="outlined"
              color="neutral"
              disabledReason={offReason ?? reason}
              onPress={() => onRun(command, title)}
            />
          ))}
          <PosButton label="Cancella i completati" color="error" disabledReason={offReason} onPress={askToDelete} />
        </Row>
      </DetailCard>
      <PosDialog
        visible={asked !== null}
        title={asked?.title ?? ''}
        text={asked?.body}
        onDismiss={close}
        actions={
          <PosButton
            label="Conferma"
            color="error"
            disabledReason={asked?.offReason}
            onPress={() => {
              if (asked) onRun(asked.command, asked.title);
              close();
            }}
          />
        }
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
      />
    </>
  );
}
