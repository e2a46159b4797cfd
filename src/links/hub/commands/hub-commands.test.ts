import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import type { HubEntry } from '../../../print/stack/hub-entry';
import { capabilitiesOf } from '../../../printers/fiscal/capabilities';
import { openTillDb } from '../../../store/db/open-till';
import type { HubDeps } from '../hub-deps';
import { writeHubRealtime } from '../status/hub-realtime';
import { handleHubCommand } from './handle-hub-command';
import { parseHubCommand, type HubCommand } from './hub-command';

it.each([
  [[], null, 'payload non è un oggetto'],
  [{ type: 'get_status' }, null, 'commandId mancante'],
  [{ commandId: 'c' }, 'c', 'type mancante'],
  [{ commandId: 'c', type: 'toString' }, 'c', 'comando sconosciuto: toString'],
  [{ commandId: 'c', type: 'x_report' }, 'c', 'x_report: printerId mancante'],
  [{ commandId: 'c', type: 'restart', printerId: 'all' }, 'c', 'restart: si riavvia una stampante per volta'],
  [{ commandId: 'c', type: 'force_z', env: '' }, 'c', 'force_z: ambiente mancante'],
  [
    { commandId: 'c', type: 'set_realtime', realtimeEnabled: 1 },
    'c',
    'set_realtime: realtimeEnabled deve essere un booleano',
  ],
])('refuses %j', (message, commandId, error) => {
  expect(parseHubCommand(message)).toEqual({ ok: false, commandId, error });
});

const configure = (change: object) =>
  parseHubCommand({ commandId: 'c', type: 'configure_rt', printerId: 'rt', change: { ...change, more: 1 } });

it.each([
  [{ kind: 'vat_rate', index: 11, vatBasisPoints: 0 }, { index: 12 }],
  [{ kind: 'department', department: 1, vatIndex: 2, description: 'Cucina' }, { description: '' }],
  [{ kind: 'header', lines: ['', 'Levante'] }, { lines: Array(10).fill('') }],
  [{ kind: 'header', lines: [] }, { lines: ['x'.repeat(49)] }],
  [{ kind: 'datetime', at: '2026-03-01T20:30' }, { at: 'domani' }],
  [{ kind: 'flag', flag: 'x_before_z', enabled: true }, { flag: 'ereceipt' }],
  [{ kind: 'paper_saving', level: 1 }, { level: 3 }],
  [{ kind: 'auto_z', enabled: true, time: '23:57' }, { time: '24:00' }],
])('takes over %j, and nothing that breaks a rule of it', (change, broken) => {
  expect(configure(change)).toEqual({
    ok: true,
    message: { commandId: 'c', command: { type: 'configure_rt', printerId: 'rt', change } },
  });
  expect(configure({ ...change, ...broken })).toMatchObject({ error: 'configure_rt: change non valido' });
});

const publish = vi.fn(async () => {});
const enqueue = vi.fn(async () => {});
let hub: HubDeps;
beforeEach(() => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  vi.clearAllMocks();
  const given: Partial<HubDeps> = {
    db: openTillDb(':memory:'),
    locationId: 'porto',
    isHub: true,
    fiscalPrinters: [{ id: 'rt', name: 'Banco', enabled: true }] as never,
    printers: [],
    printerReadings: () => [],
    jobWindowMinutes: 120,
    now: () => new Date('2026-03-01T20:30:00Z'),
    publish,
    queue: { enqueue, snapshot: () => ({ running: 0, pending: 0, paused: false }) } as never,
    fiscal: {
      capabilities: () => capabilitiesOf('custom'),
      zReportSaving: () => null,
      configure: async () => ({ ok: false, code: 'day_open' }),
    } as never,
    ledger: {
      counts: () => ({ needsCheck: 2, failed: 1, queued: 0, completed: 0 }),
      failed: () => [],
      queued: () => [],
      isAwaitingAdmitted: () => false,
    } as never,
  };
  hub = given as HubDeps;
});

it.each<[HubCommand, string]>([
  [{ type: 'restart', printerId: 'rt' }, '«Banco»: questo modello non espone il riavvio'],
  [{ type: 'read_z_report', printerId: 'rt' }, "questa stampante non espone l'ultima chiusura Z"],
  [{ type: 'get_rt_info', printerId: 'gone' }, 'nessuna stampante fiscale con id gone'],
  [{ type: 'configure_rt', printerId: 'rt', change: { kind: 'ereceipt', enabled: true } }, 'Fai prima la chiusura Z'],
  [{ type: 'verify_emissions' }, '2 da verificare sulla stampante · 1 falliti'],
  [{ type: 'force_z', env: 'prod' }, 'comando per l’ambiente «prod», questo hub è su «dev»'],
  [{ type: 'force_z', env: 'dev' }, 'chiusura automatica non attiva su questa cassa'],
])('says why it does not do %j', async (command, error) => {
  expect(await handleHubCommand(command, hub)).toMatchObject({ ok: false, error });
});

it('offers again what waits or has failed, and leaves to others what is not its own to decide', async () => {
  const job = (id: string, kind: HubEntry['kind'], error: string | null = null, jobAt = '2026-03-01T20:00:00Z') =>
    ({ id, kind, jobAt, error }) as HubEntry;
  hub.ledger.failed = () => [job('old', 'receipt', 'too_old'), job('refused', 'receipt', 'PRINTER ERROR')];
  expect(await handleHubCommand({ type: 'emit_all_failed' }, hub)).toEqual({
    ok: false,
    error: 'falliti: 1 rimesso in coda · 1 respinto perché più vecchio di 120 minuti',
    detail: { requeued: 1, skippedTooOld: 1, notFiscalHub: 0, failed: 0, windowMinutes: 120 },
  });

  hub = { ...hub, fiscalPrinters: [] };
  const sheets = [job('sheet', 'order_ticket'), job('late', 'course', null, '2026-03-01T12:00:00Z')];
  hub.ledger.queued = () => [...sheets, job('receipt', 'receipt')];
  enqueue.mockRejectedValueOnce(new Error('disk full'));
  expect(await handleHubCommand({ type: 'fetch_receipts' }, hub)).toMatchObject({
    detail: { requeued: 0, skippedTooOld: 1, notFiscalHub: 1, failed: 1 },
    error: expect.stringMatching(
      /^in coda: 0 comande rimesse in coda · gli scontrini .* 1 non ri-accodabile · disk full$/,
    ),
  });
  expect(enqueue.mock.calls.flat()).toMatchObject([{ id: 'refused' }, {}, { id: 'sheet' }, {}, { id: 'late' }, {}]);
});

it('speaks for the location only while it is its hub', async () => {
  writeHubRealtime(hub.db, true);
  await handleHubCommand({ type: 'fetch_receipts' }, { ...hub, isHub: false });
  expect(publish).not.toHaveBeenCalled();
  await handleHubCommand({ type: 'fetch_receipts' }, hub);
  expect(publish).toHaveBeenCalledExactlyOnceWith('locations/porto/hub/status', expect.anything());
  await handleHubCommand({ type: 'set_realtime', realtimeEnabled: false }, hub);
  expect(publish).toHaveBeenCalledOnce();
});
