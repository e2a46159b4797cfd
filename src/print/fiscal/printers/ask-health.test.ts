import { expect, it, vi } from 'vitest';
import type { FiscalAdapter, IsDayOverdue } from '../../../printers/fiscal/fiscal-adapter';
import { attachServerContactRecorder } from '../../../store/server-clock';
import { ledgerMarkCompleted } from '../../ledger/ledger-moves';
import { recordJob } from '../../ledger/record-job';
import { AT, newFiscalTill, receiptOf } from '../fiscal-fixtures';
import { askHealth } from './ask-health';

const HOUR = 3_600_000;

it.each<[what: string, zNumber: number, hours: number, isSure: boolean, overdue: boolean]>([
  ['for a day', 7, 24, true, false],
  ['for longer', 7, 25, true, true],
  ['since a Z of which the till has printed nothing yet', 8, 25, true, false],
  ['for longer by a clock that nobody has confirmed', 7, 25, false, false],
])('knows a printer that has been open %s', async (_what, zNumber, hours, isSure, overdue) => {
  const db = newFiscalTill([{ id: 'rt' }]);
  vi.useFakeTimers({ now: new Date(AT) });
  for (const id of ['lunch', 'dinner']) {
    recordJob(db, receiptOf(id));
    db.run(`UPDATE print_ledger SET printer_id = 'rt'`);
    ledgerMarkCompleted(db, id, { zRepNumber: '0007', fiscalNumber: id });
    vi.setSystemTime(Date.parse(AT) + 8 * HOUR);
  }
  vi.useRealTimers();
  const detach = isSure ? () => {} : attachServerContactRecorder(db);
  const queryHealth = async (isOverdue?: IsDayOverdue) => (isOverdue!(zNumber) ? 'needs_z_closure' : 'ok');
  const now = () => new Date(Date.parse(AT) + hours * HOUR);
  const answer = await askHealth({ db, now }, { queryHealth } as FiscalAdapter, 'rt');
  detach();
  expect(answer?.health).toBe(overdue ? 'needs_z_closure' : 'ok');
});
