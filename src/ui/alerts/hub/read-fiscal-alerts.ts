import { LEDGER_REASON_PREVIOUS_DAY, LEDGER_REASON_SERVER_UNCERTAIN } from '../../../print/ledger/ledger-reasons';
import type { AlertAreas } from '../alert-areas';
import { clockSkewAlert, decisionsAlert, fiscalUnreachableAlert, type HubAlert } from './hub-alerts';

type Hub = Pick<AlertAreas, 'getHubDeps' | 'readClockSkewMs'>;

/** What the operator must know of the print hub on every page; the hub's own page tells the rest. */
export function readFiscalAlerts({ getHubDeps, readClockSkewMs }: Hub): HubAlert[] {
  const hub = getHubDeps();
  if (!hub) return [];
  const decisions = hub.ledger
    .failed()
    .filter(({ error }) => error === LEDGER_REASON_PREVIOUS_DAY || error === LEDGER_REASON_SERVER_UNCERTAIN);
  const { paused, fiscal } = hub.queue.snapshot();
  const alerts = [
    clockSkewAlert(readClockSkewMs(hub.db)),
    decisionsAlert(decisions),
    // Without a printer of its own a hub waits for somebody else's.
    hub.fiscalPrinters.length > 0
      ? fiscalUnreachableAlert({
          fiscalWaiting: fiscal.waiting,
          fiscalUnreachable: fiscal.unreachable,
          queuePaused: paused,
        })
      : null,
  ];
  return alerts.filter((alert) => alert !== null);
}
