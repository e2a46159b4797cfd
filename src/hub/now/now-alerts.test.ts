import { expect, it } from 'vitest';
import type { HubDeps } from '../../links/hub/hub-deps';
import { recordJob } from '../../print/ledger/record-job';
import { openTillDb } from '../../store/db/open-till';
import { nowAlerts } from './now-alerts';

const none = () => [];

/** A hub on which all is well. */
const alertsOf = (changes: object) =>
  nowAlerts({
    db: openTillDb(':memory:'),
    ledger: { failed: none, needsCheck: none, notRecorded: none, reportsAwaitingUser: () => 0 },
    fiscalTrouble: () => null,
    queue: queueHolding([]),
    fiscalPrinters: [],
    printerReadings: none,
    rtSettingAlerts: none,
    now: () => new Date(),
    ...changes,
  } as unknown as HubDeps).map(({ text }) => text);

const queueHolding = (ids: readonly string[]) => ({
  heldUp: () => new Map(ids.map((id) => [id, { reason: 'out_of_paper', printer: 'Cucina' }])),
  snapshot: () => ({ paused: false, fiscal: { waiting: 0, unreachable: false } }),
});

it('says no more of a printer that this till has stopped using', () => {
  const texts = alertsOf({
    fiscalPrinters: [
      { id: 'Banco', enabled: true },
      { id: 'Spenta', enabled: false },
    ],
    rtSettingAlerts: () =>
      ['Banco', 'Spenta', 'Venduta'].map((id) => ({ printerId: id, printerName: id, outcome: 'kept' })),
  });
  expect(texts.map((text) => /«.*»/.exec(text)?.[0])).toEqual(['«Banco»']);
});

it('says that sheets wait for a printer, and how many', () => {
  const db = openTillDb(':memory:');
  const ids = ['first', 'second'];
  const job = { kind: 'order_ticket', amountCents: null, payload: '{}', jobAt: '2026-03-01T20:00:00.000Z' } as const;
  for (const id of ids) recordJob(db, { ...job, id, subjectId: id });
  expect(alertsOf({ db, queue: queueHolding(ids) })).toEqual(['«Cucina» non stampa: 2 fogli aspettano.']);
});
