import { expect, it } from 'vitest';
import type { HubDeps } from '../../links/hub/hub-deps';
import { openTillDb } from '../../store/db/open-till';
import { nowAlerts } from './now-alerts';

it('says no more of a printer that this till has stopped using', () => {
  const none = () => [];
  const alerts = nowAlerts({
    db: openTillDb(':memory:'),
    ledger: { failed: none, needsCheck: none, notRecorded: none, reportsAwaitingUser: () => 0 },
    queue: { snapshot: () => ({ paused: false, fiscal: { waiting: 0, unreachable: false } }) },
    fiscalPrinters: [
      { id: 'Banco', enabled: true },
      { id: 'Spenta', enabled: false },
    ],
    printerReadings: none,
    rtSettingAlerts: () =>
      ['Banco', 'Spenta', 'Venduta'].map((id) => ({ printerId: id, printerName: id, outcome: 'kept' })),
    now: () => new Date(),
  } as unknown as HubDeps);
  expect(alerts.map(({ text }) => /«.*»/.exec(text)?.[0])).toEqual(['«Banco»']);
});
