import { expect, it } from 'vitest';
import type { HubEntry } from '../../print/stack/hub-entry';
import { paymentRows, type PaymentRow } from './document-rows';
import { discardRefundText, previousDayQuestion } from './document-texts';
import { offeredActions, type DocumentRights } from './row-actions';

const job = (id: string, jobAt: string, more: Partial<HubEntry> = {}): HubEntry => ({
  id,
  kind: 'receipt',
  subjectId: id,
  amountCents: 1250,
  payload: '{}',
  jobAt,
  error: null,
  ...more,
});

it('lists what waits for a decision first, then the latest', () => {
  const rows = paymentRows({
    ledger: {
      needsCheck: () => [job('doubtful', '2')],
      failed: () => [
        job('sheet', '9', { kind: 'order_ticket' }),
        job('refused', '1', { error: 'PRINTER ERROR' }),
        job('lottery', '1', { error: 'lottery_refused' }),
      ],
      queuedRecent: () => [job('waiting', '5')],
    },
  });
  expect(rows.map(({ entry, status }) => `${entry.id} ${status}`)).toEqual([
    'lottery failed',
    'waiting queued',
    'doubtful needs_check',
    'refused failed',
  ]);
});

const ALL: DocumentRights = {
  drivesRt: true,
  isFiscalHub: true,
  controlReason: null,
  discardReason: null,
  busy: false,
};
const FAILED: PaymentRow = { entry: job('r', ''), status: 'failed' };
const QUEUED: PaymentRow = { entry: job('r', ''), status: 'queued' };
const of = ({ entry, status }: PaymentRow, more: Partial<HubEntry>): PaymentRow => ({
  status,
  entry: { ...entry, ...more },
});

it.each<[string, PaymentRow, Partial<DocumentRights>, string[]]>([
  ['in doubt', { ...FAILED, status: 'needs_check' }, { isFiscalHub: false }, []],
  ['failed', FAILED, {}, ['print', 'record', 'discard']],
  ['refused with its code', of(FAILED, { error: 'lottery_refused' }), {}, ['print', 'lottery', 'record', 'discard']],
  [
    'failed without a printer',
    of(FAILED, { error: 'lottery_refused' }),
    { drivesRt: false, isFiscalHub: false },
    ['record', 'discard', 'reroute'],
  ],
  [
    'a void that failed where another till is the hub by now',
    of(FAILED, { kind: 'void' }),
    { drivesRt: false, isFiscalHub: false },
    ['print', 'record', 'discard'],
  ],
  ['in the queue', QUEUED, {}, ['urgent']],
  ['in a hurry already', of(QUEUED, { urgentAt: '2026' }), { isFiscalHub: false }, ['reroute']],
  ['a void in the queue', of(QUEUED, { kind: 'void' }), {}, []],
  ['failed, while something runs', FAILED, { busy: true }, ['print off', 'record off', 'discard off']],
  ['in the queue, while something runs', QUEUED, { busy: true }, ['urgent']],
  ['failed, for who only refunds', FAILED, { controlReason: 'no' }, ['print off', 'record off', 'discard']],
])('offers for a document that is %s', (_, row, rights, offered) => {
  const actions = offeredActions(row, { ...ALL, ...rights });
  expect(actions.map(({ name, offReason }) => (offReason === null ? name : `${name} off`))).toEqual(offered);
});

it.each([
  ['2026-03-28', '2026-03-29', 'Annullo di ieri: stampo o scarto?'],
  ['2026-03-05', '2026-03-07', 'Annullo del 05/03: stampo o scarto?'],
  ['2026-03-05', '', 'Annullo del 05/03: stampo o scarto?'],
  ['', '2026-03-07', 'Annullo di un altro giorno: stampo o scarto?'],
])('asks about a document of %s on %s', (saleDay, today, question) => {
  expect(previousDayQuestion({ kind: 'void', amountCents: null }, saleDay, today)).toBe(question);
});

it('reminds of the money that a discarded receipt leaves with the restaurant', () => {
  const remind = (payload: string, amountCents: number | null = 1250) => discardRefundText({ payload, amountCents });
  expect(remind('{"document":{"method":"card"}}')).toBe('Ricordati di stornare €12,50 sul terminale della carta.');
  expect([remind('{"document":{"method":"cash"}}'), remind('{"document"'), remind('{}')]).toEqual([null, null, null]);
});
