import { useEffect, useState } from 'react';
import { withoutWarning } from '../../../hub/alerts/hub-alert-texts';
import type { HubAlert } from '../../../hub/alerts/hub-alerts';
import { readFiscalAlerts } from '../../../hub/alerts/read-fiscal-alerts';
import { standstillAlerts, type StandstillAlert } from '../../../hub/alerts/standstill-alerts';
import { askAboutPrintersAgain } from '../../../hub/prompts/new-certificate-prompt';
import { hubService } from '../../../links/hub/hub';
import { hubElection } from '../../../links/iot/iot';
import { readClockSkewMs } from '../../../print/fiscal/job-age';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { useCloseAlertPanel } from '../../../ui/alerts/close-alert-panel';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';

/** Nobody tells when a printer stops answering. */
const READ_EVERY_MS = 5000;

const LABELS: Record<string, string> = {
  clock_skew: 'Orologio sbagliato',
  closure_due: 'Chiusura fiscale da fare',
  decisions: 'Scontrini da decidere',
  fiscal_unreachable: 'Stampante fiscale non raggiungibile',
  rt_unconfirmed: 'Stampante fiscale da confermare',
};

const entryOf = (id: AlertEntry['id'], label: string, text: string): AlertEntry => ({
  id,
  label,
  count: 1,
  severity: 'danger',
  icon: 'printer-x',
  detail: <PosText>{text}</PosText>,
});

export function useFiscalAlertEntries(): AlertEntry[] {
  const { db, locationId } = useTill();
  // Kept as one text: a reading that finds the same again draws nothing anew.
  const [found, setFound] = useState('{"standstills":[],"alerts":[]}');
  useEffect(() => {
    const read = () => {
      const printing = { db, locationId, hub: hubService.getHubDeps(), presence: hubElection.presence.get() };
      const alerts = readFiscalAlerts({ ...hubService, readClockSkewMs });
      setFound(JSON.stringify({ standstills: standstillAlerts(printing), alerts }));
    };
    const stops = [hubService.subscribeHubService(read), hubElection.presence.subscribe(read)];
    const timer = setInterval(read, READ_EVERY_MS);
    return () => {
      for (const stop of stops) stop();
      clearInterval(timer);
    };
  }, [db, locationId]);

  const { standstills, alerts } = JSON.parse(found) as { standstills: StandstillAlert[]; alerts: HubAlert[] };
  return [
    ...standstills.map(({ id, label, text }) => ({ ...entryOf(`hub:${id}`, label, text), standsStill: true })),
    ...alerts.map(({ kind, text }) => ({
      ...entryOf(`hub:${kind}`, LABELS[kind] ?? 'Avvisi della cassa', withoutWarning(text)),
      standsStill: kind === 'fiscal_unreachable',
      ...(kind === 'rt_unconfirmed' && { detail: <UnconfirmedPrinters text={withoutWarning(text)} /> }),
      ...(kind === 'clock_skew' && { icon: 'clock-alert' as const }),
    })),
  ];
}

function UnconfirmedPrinters({ text }: { text: string }) {
  const closePanel = useCloseAlertPanel();
  const ask = () => {
    closePanel();
    askAboutPrintersAgain();
  };
  return (
    <>
      <PosText>{text}</PosText>
      <PosButton label="Controlla" onPress={ask} />
    </>
  );
}
