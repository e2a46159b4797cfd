import { beforeEach, expect, it } from 'vitest';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { ledgerMarkDigitalCopyFailed, ledgerMarkDigitalCopyPending } from './digital-copy-marks';
import type { PrintJobKind, PrintLedgerStatus } from './ledger-entry';
import * as moves from './ledger-moves';
import * as reads from './ledger-reads';
import { ledgerDeleteCompleted, ledgerPurgeExpired } from './ledger-retention';
import { ledgerRecoverOnBoot } from './ledger-recovery';
import { ledgerUpsertQueued, recordJob } from './record-job';
import { ledgerMarkUploaded, ledgerMarkUploadRefused } from './upload-marks';

let db: LocalDb;
beforeEach(() => void (db = openTillDb(':memory:')));

const STATUSES: PrintLedgerStatus[] = ['queued', 'printing', 'completed', 'failed', 'needs_check', 'rerouted'];

interface Job {
  kind?: PrintJobKind;
  status?: PrintLedgerStatus;
  subjectId?: string;
  payload?: object;
  amountCents?: number | null;
  columns?: Record<string, string | number | null>;
}

function add(id: string, job: Job = {}): string {
  const { kind = 'receipt', status = 'queued', subjectId = id, payload = {}, amountCents = 1250, columns = {} } = job;
  const jobAt = '2026-03-01T19:30:00.000Z';
  ledgerUpsertQueued(db, { id, kind, subjectId, amountCents, payload: JSON.stringify(payload), jobAt });
  for (const [column, value] of Object.entries({ status, ...columns })) {
    db.run(`UPDATE print_ledger SET ${column} = ? WHERE id = ?`, [value, id]);
  }
  return id;
}

const entry = (id: string) => reads.ledgerEntry(db, id)!;

it('takes on a document once, as it was first asked for, but lets it become urgent', () => {
  const ask = (amountCents: number, urgentRequestedAt?: string) =>
    recordJob(db, {
      id: 'payment',
      kind: 'receipt',
      subjectId: 'payment',
      amountCents,
      payload: JSON.stringify({ action: 'print_receipt', urgentRequestedAt }),
      jobAt: '2026-03-01T19:30:00.000Z',
    });
  expect(ask(1250)).toBe('inserted');
  expect(ask(9900, '2026-03-01T19:31:00.000Z')).toBe('already_known');
  expect(entry('payment')).toMatchObject({
    status: 'queued',
    amountCents: 1250,
    payload: '{"action":"print_receipt"}',
    urgentAt: '2026-03-01T19:31:00.000Z',
  });
  expect(() => add('payment', { kind: 'void' })).toThrow();
  expect(reads.ledgerCounts(db).queued).toBe(1);
});

it('refuses a job of a kind that no printer prints', () => {
  const job = { id: 'a', subjectId: 'a', amountCents: null, payload: '{}', jobAt: '' };
  expect(() => recordJob(db, { ...job, kind: 'fax' as PrintJobKind })).toThrow('kind di job sconosciuto: fax');
  expect(reads.ledgerQueued(db)).toEqual([]);
});

it('takes on a job whose amount makes no sense without it, so that the others can still be read', () => {
  add('other');
  add('odd', { amountCents: 1250.5 });
  expect(reads.ledgerQueued(db).map(({ amountCents }) => amountCents)).toEqual([1250, null]);
});

const ANY_BUT = (...settled: PrintLedgerStatus[]) => STATUSES.filter((status) => !settled.includes(status));

it.each<[operation: string, from: PrintLedgerStatus[], to: PrintLedgerStatus | null, move: (id: string) => void]>([
  ['markPrinting', ['queued'], 'printing', (id) => moves.ledgerMarkPrinting(db, id, 'rt')],
  ['markCompleted', ANY_BUT('completed'), 'completed', (id) => moves.ledgerMarkCompleted(db, id)],
  [
    'markCompletedByServer',
    ['queued', 'failed', 'needs_check'],
    'completed',
    (id) => moves.ledgerMarkCompletedByServer(db, id, 'issued'),
  ],
  ['markFailed', ANY_BUT('completed'), 'failed', (id) => moves.ledgerMarkFailed(db, id, 'error')],
  ['markQueued', ANY_BUT('completed'), 'queued', (id) => moves.ledgerMarkQueued(db, id)],
  ['markBackToQueue', ['printing'], 'queued', (id) => moves.ledgerMarkBackToQueue(db, id, 'error')],
  ['markPrintNow', ['failed'], 'queued', (id) => moves.ledgerMarkPrintNow(db, id)],
  ['markNeedsCheck', ANY_BUT('completed', 'needs_check'), 'needs_check', (id) => moves.ledgerMarkNeedsCheck(db, id)],
  ['markRequeuedByCheck', ['needs_check'], 'queued', (id) => moves.ledgerMarkRequeuedByCheck(db, entry(id), 'error')],
  ['markRetrying', ANY_BUT('completed', 'needs_check'), null, (id) => moves.ledgerMarkRetrying(db, id, 'error')],
  ['fillFiscalNumbers', ['completed'], null, (id) => moves.ledgerFillFiscalNumbers(db, id, { fiscalNumber: '0012' })],
])('%s moves a receipt only from %j', (operation, from, to, move) => {
  for (const status of STATUSES) {
    const id = add(status, { status });
    const before = entry(id);
    if (from.includes(status)) {
      move(id);
      expect(entry(id).status).toBe(to ?? status);
    } else {
      expect(() => move(id)).toThrow(`print ledger: ${operation} changed no row for job ${id}`);
      expect(entry(id)).toEqual(before);
    }
  }
  const counted = db.all('SELECT status, n FROM print_ledger_status_count WHERE n <> 0 ORDER BY status');
  expect(counted).toEqual(db.all('SELECT status, COUNT(*) AS n FROM print_ledger GROUP BY status ORDER BY status'));
});

it('lets a sheet start again with each of its copies, whatever became of the others', () => {
  for (const status of ANY_BUT('completed')) {
    moves.ledgerMarkPrinting(db, add(status, { kind: 'order_ticket', status }), 'kitchen');
    expect(entry(status)).toMatchObject({ status: 'printing', printerId: 'kitchen', attempts: 1 });
  }
});

it.each<{ sale: Job['columns'] | null; voidOf: [number | null, number | null]; amountCents: number | null }>([
  { sale: { z_rep_number: '12', fiscal_number: ' 0034 ' }, voidOf: [12, 34], amountCents: 1250 },
  { sale: { z_rep_number: '12', fiscal_number: 'A34' }, voidOf: [7, 8], amountCents: 1250 },
  { sale: null, voidOf: [7, 8], amountCents: null },
])('knows which receipt a void cancels: $sale', ({ sale, voidOf, amountCents }) => {
  if (sale) add('payment', { status: 'completed', columns: sale });
  const originalReceipt = { zRepNumber: '0007', fiscalNumber: '0008', fiscalDate: '01032026', printerSerial: 'RT' };
  const payload = { action: 'void_receipt', originalReceipt };
  const id = add('payment_void', { kind: 'void', subjectId: 'payment', payload, amountCents: null });
  moves.ledgerMarkPrinting(db, id, 'rt');
  const { voidOfZ, voidOfNumber, ...job } = entry(id);
  expect([voidOfZ, voidOfNumber]).toEqual(voidOf);
  expect(job.amountCents).toBe(amountCents);
});

it.each<[kind: PrintJobKind, lotteryCode: string | undefined, left: object]>([
  ['receipt', 'ABCD1234', { compacted: true, lottery: true }],
  ['receipt', '', { compacted: true, lottery: false }],
  ['receipt', undefined, { compacted: true, lottery: false }],
  ['void', 'ABCD1234', { compacted: true }],
])('keeps of an uploaded %s with the lottery code %s only %o', (kind, lotteryCode, left) => {
  const payload = { document: { lotteryCode } };
  add('printed', { kind, payload, status: 'completed', columns: { upload_error: 'refused before' } });
  add('waiting', { kind, payload, status: 'failed' });
  for (const id of ['printed', 'waiting']) ledgerMarkUploaded(db, kind as 'receipt', id);
  expect(entry('printed')).toMatchObject({ payload: JSON.stringify(left), uploadError: null });
  expect(entry('waiting')).toMatchObject({ payload: JSON.stringify(payload), uploadedAt: expect.any(String) });
  expect(() => ledgerMarkUploadRefused(db, 'receipt', 'nobody', 'why')).toThrow(
    'print ledger: markUploadRefused changed no row for job receipt/nobody',
  );
});

it('forgets what was completed over a week ago, unless the cloud still lacks it', () => {
  const old = { completed_at: '2026-03-01T12:00:00.000Z' };
  for (const [id, kind, columns] of [
    ['known', 'receipt', { ...old, uploaded_at: old.completed_at }],
    ['unknown', 'void', old],
    ['sheet', 'order_ticket', old],
    ['copy', 'courtesy_copy', old],
    ['recent', 'course', { completed_at: '2026-03-01T12:00:00.001Z' }],
  ] as const) {
    add(id, { kind, status: 'completed', columns });
  }
  const purge = () => ledgerPurgeExpired(db, new Date('2026-03-08T12:00:00.001Z'), 2);
  expect([purge(), purge(), purge()]).toEqual([2, 1, 0]);
  const asked = reads.ledgerCompletedSplit(db);
  expect(asked).toEqual({ deletable: ['recent'], kept: 1 });
  // It comes out while somebody makes up their mind.
  add('meanwhile', { kind: 'order_ticket', status: 'completed' });
  expect(ledgerDeleteCompleted(db, asked.deletable)).toBe(1);
  expect(reads.ledgerCompletedSplit(db).deletable).toEqual(['meanwhile']);
  expect(reads.ledgerNotUploaded(db).map(({ id }) => id)).toEqual(['unknown']);
});

it('knows a sheet that was taken off the list when the cloud sends it again, for as long as it may print', () => {
  const sheet = { id: 'sheet', kind: 'order_ticket', subjectId: 'sheet', amountCents: null, payload: '{}' } as const;
  const job = { ...sheet, jobAt: '2026-03-01T19:30:00.000Z' };
  recordJob(db, job);
  moves.ledgerMarkCompleted(db, 'sheet');
  expect([ledgerDeleteCompleted(db), reads.ledgerCounts(db).completed]).toEqual([1, 0]);
  expect([recordJob(db, job), reads.ledgerQueued(db)]).toEqual(['already_known', []]);
  expect(() => moves.ledgerMarkQueued(db, 'sheet')).toThrow('changed no row');
  expect(ledgerPurgeExpired(db, new Date(Date.now() + 8 * 86_400_000))).toBe(1);
});

it('picks up what was printing when the till went dark', () => {
  add('receipt', { status: 'printing' });
  add('retried', { status: 'printing', columns: { error: 'no answer' } });
  add('sheet', { kind: 'course', status: 'printing' });
  add('waiting', { kind: 'order_ticket' });
  add('old', { status: 'failed', columns: { error: 'non si sa se lo stampa l’hub: passaglielo di nuovo' } });
  expect(ledgerRecoverOnBoot(db)).toEqual({ requeued: 2, needsCheck: 2 });
  expect(['receipt', 'retried', 'sheet', 'old'].map((id) => [entry(id).status, entry(id).error])).toEqual([
    ['needs_check', 'interrupted_at_shutdown'],
    ['needs_check', 'no answer'],
    ['queued', 'interrupted_at_shutdown'],
    ['failed', 'server_uncertain'],
  ]);
});

it('prints urgent receipts first, then what came first', () => {
  const at = (minute: number) => `2026-03-01T19:${minute}:00.000Z`;
  add('second', { columns: { created_at: at(20) } });
  add('first', { columns: { created_at: at(10) } });
  add('urgent', { columns: { created_at: at(30) } });
  add('more urgent', { columns: { created_at: at(40) } });
  expect(moves.ledgerMarkUrgent(db, 'urgent', at(42))).toBe(true);
  expect(moves.ledgerMarkUrgent(db, 'more urgent', at(41))).toBe(true);
  expect(reads.ledgerQueued(db).map(({ id }) => id)).toEqual(['more urgent', 'urgent', 'first', 'second']);
  moves.ledgerMarkCompleted(db, 'first');
  expect(moves.ledgerMarkUrgent(db, 'first', at(43))).toBe(false);
  expect(moves.ledgerMarkUrgent(db, add('void', { kind: 'void' }), at(43))).toBe(false);
});

it('hands a receipt to the hub only while no printer has it', () => {
  for (const [status, moved] of [
    ['queued', true],
    ['rerouted', true],
    ['printing', false],
  ] as const) {
    expect(moves.ledgerMarkRerouted(db, add(status, { status }))).toBe(moved);
    expect(entry(status).status).toBe(moved ? 'rerouted' : status);
  }
});

it('gives up a digital copy for good', () => {
  const [since, failedAt] = ['2026-03-01T19:30:00.000Z', '2026-03-01T19:40:00.000Z'];
  add('payment_void', { kind: 'void', subjectId: 'payment', status: 'completed' });
  const giveUp = (onlyIfPending: boolean) =>
    ledgerMarkDigitalCopyFailed(db, 'void', 'payment', 'too large', failedAt, onlyIfPending);
  expect(giveUp(true)).toBe(false);
  ledgerMarkDigitalCopyPending(db, 'payment_void', since);
  expect(reads.ledgerDigitalCopiesPending(db)).toEqual([{ entry: entry('payment_void'), pendingSince: since }]);
  expect(giveUp(true)).toBe(true);
  ledgerMarkDigitalCopyPending(db, 'payment_void', since);
  expect(reads.ledgerDigitalCopiesPending(db)).toEqual([]);
  expect(giveUp(false)).toBe(false);
  expect(reads.ledgerDigitalCopyFailures(db, since)).toEqual([
    { id: 'payment_void', kind: 'void', subjectId: 'payment', fiscalNumber: null, failedAt, reason: 'too large' },
  ]);
});

it('keeps what each printer has printed since its last closure, however long the house is closed', () => {
  const print = (id: string, printerId: string, z: string, day: number) => {
    const at = `2026-02-0${day}T20:00:00.000Z`;
    const numbers = { z_rep_number: z, printer_serial: printerId, printer_id: printerId };
    add(id, { status: 'completed', columns: { ...numbers, sent_at: at, completed_at: at, uploaded_at: at } });
  };
  print('old', 'rt', '0011', 1);
  print('last evening', 'rt', '0012', 2);
  print('without its numbers', 'rt', '', 3);
  print('party', 'garden', '4', 1);
  ledgerPurgeExpired(db, new Date('2026-03-01T12:00:00.000Z'));
  const kept = db.all<{ id: string }>('SELECT id FROM print_ledger ORDER BY rowid').map(({ id }) => id);
  expect(kept).toEqual(['last evening', 'without its numbers', 'party']);
});

it('remembers the last document of a fiscal printer that has all its numbers', () => {
  const document = (id: string, minute: number, numbers: moves.FiscalNumbers) => {
    moves.ledgerMarkPrinting(db, add(id), 'rt');
    moves.ledgerMarkCompleted(db, id, numbers);
    db.run('UPDATE print_ledger SET completed_at = ? WHERE id = ?', [`2026-03-01T19:${minute}:00.000Z`, id]);
  };
  document('first', 10, { zRepNumber: '0012', fiscalNumber: '0033', printerSerialNumber: 'RT1' });
  document('last', 11, { zRepNumber: '0012', fiscalNumber: '0034', printerSerialNumber: 'RT1' });
  document('numberless', 12, {});
  expect(reads.ledgerLastFiscalOnPrinter(db, 'rt')).toEqual({
    zRepNumber: '0012',
    fiscalNumber: '0034',
    printerSerial: 'RT1',
  });
  expect(reads.ledgerLastFiscalOnPrinter(db, 'another')).toBeNull();
  expect(reads.ledgerFiscalRowsOn(db, 'rt').map(({ entry: { id } }) => id)).toEqual(['first', 'last', 'numberless']);
});

it('counts the first receipt of a new printer as its own, though its numbers were typed off the paper', () => {
  const columns = { completed_at: '2026-03-01T19:30:00.000Z' };
  add('old', { status: 'completed', columns: { ...columns, printer_id: 'rt', printer_serial: 'A' } });
  add('found', { status: 'needs_check', columns: { printer_id: 'rt' } });
  moves.ledgerLeaveToPrinterOf(db, 'found', 'B');
  moves.ledgerMarkCompleted(db, 'found', { fiscalNumber: '1', zRepNumber: '1', printerSerialNumber: 'B' });
  const idsOn = (serial: string) => reads.ledgerFiscalRowsOn(db, 'rt', serial).map(({ entry: { id } }) => id);
  expect([idsOn('A'), idsOn('B')]).toEqual([['old'], expect.arrayContaining(['old', 'found'])]);
});

it.each([
  ['its own', 'A', 'rt'],
  ['another printer’s', 'B', 'rt-bar'],
  ['a stranger’s', 'C', null],
])('leaves a document to the printer whose serial number is on its paper: %s', (_whose, serial, printerId) => {
  const printed = { status: 'completed', columns: { completed_at: '2026-03-01T19:30:00.000Z' } } as const;
  add('one', { ...printed, columns: { ...printed.columns, printer_id: 'rt', printer_serial: 'A' } });
  add('two', { ...printed, columns: { ...printed.columns, printer_id: 'rt-bar', printer_serial: 'B' } });
  add('found', { status: 'needs_check', columns: { printer_id: 'rt' } });
  moves.ledgerLeaveToPrinterOf(db, 'found', serial);
  expect(entry('found').printerId).toBe(printerId);
});
