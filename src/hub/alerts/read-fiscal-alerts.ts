import { isForOperator } from '../../print/ledger/ledger-reasons';
import type { HubEntry } from '../../print/stack/hub-entry';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import type { Standstill } from '../../print/texts/standstill-texts';
import {
  clockSkewAlert,
  closureDueAlerts,
  decisionsAlert,
  fiscalUnreachableAlert,
  unconfirmedAlert,
  type HubAlert,
} from './hub-alerts';
import { silentPrinters, type HubWithPrinters } from './silent-printers';

/** What a running print hub tells of its state. */
export interface AlertingHub extends HubWithPrinters {
  ledger: { failed(): readonly Pick<HubEntry, 'error'>[] };
  printerReadings(): ReturnType<HubWithPrinters['printerReadings']> & Parameters<typeof closureDueAlerts>[1];
  fiscalTrouble(): Standstill | null;
}

interface Hub {
  /** Null where this device is no hub. */
  getHubDeps(): AlertingHub | null;
  readClockSkewMs(db: LocalDb): number | null;
}

/** What the operator must know of the print hub on every page; the hub's own page tells the rest. */
export function readFiscalAlerts({ getHubDeps, readClockSkewMs }: Hub): HubAlert[] {
  const hub = getHubDeps();
  if (!hub) return [];
  const decisions = hub.ledger.failed().filter(({ error }) => isForOperator(error));
  const silent = silentPrinters(hub);
  const alerts = [
    clockSkewAlert(readClockSkewMs(hub.db)),
    decisionsAlert(decisions),
    unconfirmedAlert(silent.unconfirmedRts),
    // Without a printer of its own a hub waits for somebody else's.
    hub.fiscalPrinters.length > 0 ? fiscalUnreachableAlert(silent, silent.unreachableRts) : null,
    ...closureDueAlerts(hub.fiscalPrinters, hub.printerReadings(), houseNow()),
  ];
  return alerts.filter((alert) => alert !== null);
}
