import { expect, it } from 'vitest';
import { openTillDb } from '../../store/db/open-till';
import type { PrintJobKind, PrintLedgerStatus } from '../ledger/ledger-entry';
import { noteOwedReceipt, settleOwedReceipt } from '../ledger/owed-receipts';
import { recordJob } from '../ledger/record-job';
import type { JobAnswerName } from './job-answers';
import { readUnsettledJobs } from './unsettled-jobs';

const PAPER_LOST = 'la stampante non ha confermato il foglio: controlla se è uscito';
const WAITS: JobAnswerName[] = [];
const PRINT_OR_DISCARD: JobAnswerName[] = ['printDocument', 'discardDocument'];
const WAS_IT_PRINTED: JobAnswerName[] = ['isNotOut', 'isOut'];

it.each<
  [kind: PrintJobKind, status: PrintLedgerStatus, error: string | null, told: [problem: RegExp, JobAnswerName[]] | null]
>([
  ['order_ticket', 'queued', null, null],
  ['order_ticket', 'printing', null, null],
  ['order_ticket', 'printing', 'interrupted_at_shutdown', null],
  ['order_ticket', 'printing', 'unreachable', [/non risponde.*riprova da sola/, WAITS]],
  ['order_ticket', 'needs_check', PAPER_LOST, [/^La stampante non ha confermato/, WAS_IT_PRINTED]],
  ['course', 'failed', 'no_printer', [/^Nessuna stampante/, ['printSheet', 'dropSheet']]],
  ['order_ticket', 'completed', null, null],
  ['receipt', 'printing', 'carta finita', null],
  ['receipt', 'queued', null, [/chiede a Brimel/, WAITS]],
  ['receipt', 'needs_check', 'interrupted_at_shutdown', [/guarda la stampante/, ['checkDocument']]],
  ['receipt', 'failed', 'PRINTER ERROR', [/^PRINTER ERROR/, [...PRINT_OR_DISCARD, 'leaveToHub']]],
  ['void', 'failed', 'PRINTER ERROR', [/^PRINTER ERROR/, PRINT_OR_DISCARD]],
  [
    'receipt',
    'failed',
    'lottery_refused',
    [/senza codice\?$/, [...PRINT_OR_DISCARD, 'printWithoutLottery', 'leaveToHub']],
  ],
  ['receipt', 'failed', 'server_uncertain', null],
])('a %s that is %s (%s)', (kind, status, error, told) => {
  const db = openTillDb(':memory:');
  recordJob(db, { id: 'job', kind, subjectId: 'job', amountCents: null, payload: '{}', jobAt: '2026-03-01' });
  db.run('UPDATE print_ledger SET status = ?, error = ?', [status, error]);
  const jobs = readUnsettledJobs(db, {
    locationId: 'trattoria',
    fiscalTrouble: null,
    isFiscalHub: false,
    heldUp: new Map(),
  });
  expect(jobs.map(({ problem, answers }) => ({ problem, answers }))).toEqual(
    told ? [{ problem: expect.stringMatching(told[0]), answers: told[1] }] : [],
  );
});

it('tells of a sheet that waits behind another', () => {
  const db = openTillDb(':memory:');
  recordJob(db, { id: 'job', kind: 'order_ticket', subjectId: 'job', amountCents: null, payload: '{}', jobAt: '' });
  const heldUp = new Map([['job', { reason: 'out_of_paper', printer: 'Cucina' } as const]]);
  const jobs = readUnsettledJobs(db, { locationId: 'trattoria', fiscalTrouble: null, isFiscalHub: false, heldUp });
  expect(jobs).toMatchObject([
    { problem: expect.stringMatching(/^La stampante «Cucina» è senza carta/), waitsFor: '«Cucina» non stampa' },
  ]);
});

const LINE = { quantity: 2, note: null, modifiers: [], secondaryDepartmentIds: [] };
const POLPO = { ...LINE, name: 'Polpo', primaryDepartmentIds: ['cucina'] };
const COVERS = { ...LINE, name: 'Coperto', primaryDepartmentIds: [], isCover: true };
const COURSE = { ...LINE, name: 'Secondi', primaryDepartmentIds: [], courseMarker: true };

it.each([
  [{ tableName: '4', customerName: 'Anna' }, 'Tavolo 4: 2 Polpo'],
  [{ channel: 'delivery', customerName: 'Anna Rossi' }, 'Domicilio · Anna Rossi: 2 Polpo'],
  [{ channel: 'takeaway' }, 'Asporto: 2 Polpo'],
  // Nothing in the house has a department.
  [{ items: [{ ...POLPO, primaryDepartmentIds: [] }, COVERS, COURSE] }, 'Banco: 2 Polpo'],
])('says for whom a sheet is: %j', (whose, dishes) => {
  const db = openTillDb(':memory:');
  const items = [POLPO, { ...POLPO, name: 'Acqua', primaryDepartmentIds: [] }, COVERS];
  const payload = JSON.stringify({ dedupKey: 'job', orderId: 'order', firedAt: '', items, ...whose });
  recordJob(db, { id: 'job', kind: 'order_ticket', subjectId: 'job', amountCents: null, payload, jobAt: '' });
  db.run(`UPDATE print_ledger SET status = 'needs_check'`);
  const till = { locationId: 'trattoria', fiscalTrouble: null, isFiscalHub: false, heldUp: new Map() };
  expect(readUnsettledJobs(db, till)).toMatchObject([{ dishes }]);
});

it('tells of a receipt that no printer has taken on, until one does or somebody has seen to it', () => {
  const db = openTillDb(':memory:');
  const told = () =>
    readUnsettledJobs(db, { locationId: 'trattoria', fiscalTrouble: null, isFiscalHub: false, heldUp: new Map() });
  const receipt = { amountCents: 850, jobAt: new Date().toISOString() };
  for (const id of ['printed later', 'by hand']) noteOwedReceipt(db, { id, ...receipt, reason: 'manca la RT' });
  expect(told()).toMatchObject([{ answers: ['isSettled'] }, { problem: expect.stringContaining('manca la RT') }]);
  recordJob(db, { id: 'printed later', kind: 'receipt', subjectId: 'printed later', payload: '{}', ...receipt });
  expect(told().map(({ id }) => id)).toEqual(['by hand']);
  settleOwedReceipt(db, 'by hand');
  expect(told()).toEqual([]);
});
