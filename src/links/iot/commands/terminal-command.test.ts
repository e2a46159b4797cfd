import { beforeEach, expect, it, vi } from 'vitest';
import { capabilitiesOf } from '../../../printers/fiscal/capabilities';
import { openTillDb } from '../../../store/db/open-till';
import { writeTerminalClaimLost } from '../../../store/settings/session-choice';
import { runTerminalCommand, type CommandedTill } from './run-terminal-command';
import { parseTerminalCommand, type TerminalCommand } from './terminal-command';

it.each([
  [[], null, 'comando illeggibile'],
  [{ commandId: '' }, null, 'comando senza commandId'],
  [{ commandId: 'c', kind: 'restart' }, 'c', 'comando sconosciuto: restart'],
  [{ commandId: 'c', kind: 'reprint_receipt', paymentIds: ['p1', ''] }, 'c', 'paymentIds illeggibili'],
  [{ commandId: 'c', kind: 'reprint_receipt', receiptKind: 'refund' }, 'c', 'receiptKind illeggibile'],
])('refuses %j', (message, commandId, error) => {
  expect(parseTerminalCommand(message)).toEqual({ ok: false, commandId, error });
});

const rt = (id: string, enabled = true) => ({ id, name: id.toUpperCase(), enabled });
const fiscal = {
  capabilities: (id: string) => (id === 'nameless' ? null : capabilitiesOf('epson')),
  xReport: vi.fn(async () => {}),
  zReport: vi.fn(async (id: string) => {
    if (id === 'broken') throw new Error('carta finita');
  }),
};
const receipts = {
  printNow: vi.fn(async (id: string) => (id === 'p2' ? { ok: false, error: 'no' } : { ok: true, text: '' }) as never),
  reroute: vi.fn(async () => ({ ok: true, text: '' }) as const),
};

let till: CommandedTill;
beforeEach(() => {
  vi.clearAllMocks();
  till = { db: openTillDb(':memory:'), fiscalPrinters: [rt('broken'), rt('good')], fiscal, receipts };
});

const run = (kind: TerminalCommand['kind'], more: object = {}) =>
  runTerminalCommand({ ...till, ...more }, { commandId: 'c', kind, ...more });
const refused = (error: string) => ({ commandId: 'c', ok: false, error });

it('closes the day on every printer that can, through the closure that may be at it', async () => {
  const manualZ = vi.fn((_id: string, close: () => Promise<unknown>) => close());
  const fiscalPrinters = [rt('broken'), rt('off', false), rt('nameless'), rt('good')];
  expect(await run('fiscal_close_z', { fiscalPrinters, closure: { manualZ } })).toEqual(
    refused(
      'fiscal_close_z: 1 riuscite, 1 no — carta finita · «NAMELESS» non ha un vendor impostato: non si può usare',
    ),
  );
  expect(manualZ.mock.calls.map(([id]) => id)).toEqual(['broken', 'good']);
  expect(await run('fiscal_report_x')).toEqual({ commandId: 'c', ok: true });
});

it('says why it prints no report', async () => {
  expect(await run('fiscal_report_x', { fiscalPrinters: [] })).toEqual(refused('questa cassa non guida nessuna RT'));
  expect(await run('fiscal_report_x', { fiscalPrinters: [rt('off', false)] })).toEqual(
    refused('nessuna stampante fiscale attiva per questa cassa'),
  );
});

it('prints receipts again, and hands them to the hub, by the names of the ledger', async () => {
  expect(await run('reprint_receipt', { paymentIds: ['p1', 'p2', 'p3'] })).toEqual(refused('no'));
  expect(receipts.printNow.mock.calls).toEqual([['p1'], ['p2'], ['p3']]);
  expect(await run('reroute_to_hub', { paymentIds: ['p1'], receiptKind: 'void' })).toMatchObject({ ok: true });
  expect(receipts.reroute).toHaveBeenCalledWith(['p1_void']);
  expect(await run('reroute_to_hub', { paymentIds: [] })).toEqual(refused('nessuno scontrino indicato'));
});

it('does nothing on a till that another device has taken', async () => {
  writeTerminalClaimLost(till.db, true);
  expect(await run('fiscal_report_x')).toEqual(refused('un altro dispositivo ha preso questa cassa'));
  expect(fiscal.xReport).not.toHaveBeenCalled();
});
