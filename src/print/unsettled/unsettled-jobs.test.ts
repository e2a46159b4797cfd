import { expect, it } from 'vitest';
import { openTillDb } from '../../store/db/open-till';
import type { PrintJobKind, PrintLedgerStatus } from '../ledger/ledger-entry';
import { recordJob } from '../ledger/record-job';
import { readUnsettledJobs } from './unsettled-jobs';

const PAPER_LOST = 'la stampante non ha confermato il foglio: controlla se è uscito';

it.each<
  [kind: PrintJobKind, status: PrintLedgerStatus, error: string | null, told: [state: string, problem: RegExp] | null]
>([
  ['order_ticket', 'queued', null, null],
  ['order_ticket', 'printing', null, null],
  ['order_ticket', 'printing', 'interrupted_at_shutdown', null],
  ['order_ticket', 'printing', 'unreachable', ['waiting', /non risponde.*riprova da sola/]],
  ['order_ticket', 'needs_check', PAPER_LOST, ['doubtful', /^La stampante non ha confermato/]],
  ['course', 'failed', 'no_printer', ['failed', /^Nessuna stampante/]],
  ['order_ticket', 'completed', null, null],
  ['receipt', 'printing', 'carta finita', null],
  ['receipt', 'needs_check', 'interrupted_at_shutdown', ['doubtful', /guarda la stampante/]],
  ['receipt', 'failed', 'PRINTER ERROR', ['failed', /^PRINTER ERROR/]],
  ['receipt', 'failed', 'previous_day', null],
])('a %s that is %s (%s)', (kind, status, error, told) => {
  const db = openTillDb(':memory:');
  recordJob(db, { id: 'job', kind, subjectId: 'job', amountCents: null, payload: '{}', jobAt: '2026-03-01' });
  db.run('UPDATE print_ledger SET status = ?, error = ?', [status, error]);
  const jobs = readUnsettledJobs(db, null).map(({ state, problem }) => ({ state, problem }));
  expect(jobs).toEqual(told ? [{ state: told[0], problem: expect.stringMatching(told[1]) }] : []);
});
