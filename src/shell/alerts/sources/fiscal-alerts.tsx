import { useEffect, useState } from 'react';
import { withoutWarning } from '../../../hub/alerts/hub-alert-texts';
import type { HubAlert } from '../../../hub/alerts/hub-alerts';
import { readFiscalAlerts } from '../../../hub/alerts/read-fiscal-alerts';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useAlertAreas } from '../alert-areas';

/** Nobody tells when a printer stops answering. */
const READ_EVERY_MS = 5000;

const LABELS: Record<string, string> = {
  clock_skew: 'Orologio sbagliato',
  decisions: 'Scontrini da decidere',
  fiscal_unreachable: 'Stampante fiscale non raggiungibile',
};

export function useFiscalAlertEntries(): AlertEntry[] {
  const areas = useAlertAreas();
  // Kept as one text: a reading that finds the same again draws nothing anew.
  const [found, setFound] = useState('[]');
  useEffect(() => {
    const read = () => setFound(JSON.stringify(readFiscalAlerts(areas)));
    const stop = areas.subscribeHubService(read);
    const timer = setInterval(read, READ_EVERY_MS);
    return () => {
      stop();
      clearInterval(timer);
    };
  }, [areas]);

  return (JSON.parse(found) as HubAlert[]).map(({ kind, text }) => ({
    id: `hub:${kind}`,
    label: LABELS[kind] ?? 'Avvisi della cassa',
    count: 1,
    severity: 'danger',
    icon: kind === 'clock_skew' ? 'clock-alert' : 'printer-x',
    detail: <PosText>{withoutWarning(text)}</PosText>,
  }));
}
