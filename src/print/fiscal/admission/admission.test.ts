/*
 * Runs one document at a time through a print stack on a local database, with a stubbed printer
 * that succeeds at everything, and checks how its ledger row ends and which reports were left for
 * it. `offer` does the whole round: it records the job if needed, enqueues it, stops the stack and
 * reads back the result. The first table bends the till's database before that round, to reach
 * each way of printing, waiting or being refused. Later tests move the stack's clock forward and
 * give the cloud an answer, for documents that waited too long, and the last ones look at what a
 * void hands to the printer.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ServerReceipt } from '../../../api/operations/payments/receipts';
import { log } from '../../../platform/log';
import type { VoidRef } from '../../../printers/fiscal/documents/void-ref';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../../store/local-db';
import { writeTerminalClaimLost } from '../../../store/settings/session-choice';
import { ledgerMarkAdmitted, ledgerMarkCompleted } from '../../ledger/ledger-moves';
import { ledgerEntry } from '../../ledger/ledger-reads';
import { recordJob } from '../../ledger/record-job';
import type { HubEntry } from '../../stack/hub-entry';
import { createPrintStack } from '../../stack/print-stack';
import type { ReceiptServer } from '../../stack/print-stack-deps';
import { readUnsettledJobs } from '../../unsettled/unsettled-jobs';
import { AT, newFiscalTill, receiptOf, reportsOf, setPrinters, TILL, voidOf } from '../fiscal-fixtures';

let db: LocalDb;
/**
 * Catches the reference that reached the printer for a void, which the result of `offer` doesn't
 * show.
 */
const voided = vi.fn<(receipt: VoidRef) => void>();
/**
 * The two numbers have no leading zeros here, as the stubbed printer returns them. A void of the
 * same receipt carries them as 0007 and 0012.
 */
const NUMBERS = { fiscalNumber: '7', zRepNumber: '12', fiscalDate: '05032026', printerSerialNumber: '99MEY012345' };

beforeEach(() => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  voided.mockReset();
  db = newFiscalTill([{ id: 'rt' }]);
});

interface Asked {
  /** What the cloud says of the document; when absent, it can't be asked. */
  server?: Partial<ServerReceipt>;
  minutesLater?: number;
}

/** Offers the job to a till whose printer prints everything, and answers how it ended. */
async function offer(entry: HubEntry, { server, minutesLater = 0 }: Asked = {}) {
  // Receipts and voids get the same successful answer, so a document that doesn't end as completed
  // was stopped before the printer.
  const printed = async () => ({ success: true, at: AT, ...NUMBERS });
  const adapter: Partial<FiscalAdapter> = {
    connect: async () => {},
    disconnect: async () => {},
    printReceipt: printed,
    printVoid(receipt) {
      voided(receipt);
      return printed();
    },
  };
  const stack = createPrintStack(db, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    // Only the stack's clock is shifted. The short pause further down runs in real time, whatever
    // `minutesLater` says.
    now: () => new Date(Date.parse(AT) + minutesLater * 60_000),
    createAdapter: () => adapter as FiscalAdapter,
    server:
      server &&
      ({
        // Echoes the payment it was asked about. The fields of `server` come last, so a test can
        // override `kind` too.
        receiptStates: async (_location, [paymentId]) => [{ paymentId, kind: 'sale', ...server }],
      } as Partial<ReceiptServer> as ReceiptServer),
  });
  // Some tests record the row themselves, already admitted or completed, and that state has to
  // survive.
  if (!ledgerEntry(db, entry.id)) recordJob(db, entry);
  await stack.queue.enqueue(entry);
  // Leaves a moment for whatever still runs once `enqueue` has resolved, before the stack is
  // stopped and the row is read.
  await new Promise((resolve) => setTimeout(resolve, 5));
  stack.stop();
  const { status, error } = ledgerEntry(db, entry.id)!;
  return [status, error, ...reportsOf(db, entry.subjectId)];
}

const PRINTED = ['completed', null, 'recordReceiptSentToPrinter', 'recordPrintedReceipt'];
/**
 * A line that adds up: 2 × 850 cents make 1700. The cases below override single fields of it.
 */
const PIZZAS = { description: 'Margherita', quantity: 2, unitPriceCents: 850, vatRate: 1000, grossCents: 1700 };
const OTHER_AMOUNT = 'la somma delle righe dello scontrino non è l’importo pagato';
const NO_PRINTER = 'nessuna stampante fiscale attiva per questa cassa';

// The whole list is compared, so an end like ['queued', null] also proves that nothing was
// reported.
it.each<[what: string, ends: unknown[], entry: HubEntry, prepare?: () => void]>([
  ['of this till', PRINTED, receiptOf('dinner')],
  [
    'before the till knows the location’s hub',
    ['queued', null],
    receiptOf('dinner'),
    () => replaceCatalog(db, 'locationHub', TILL.locationId, [], AT),
  ],
  [
    'for the till’s own printer, in a location without a hub',
    PRINTED,
    receiptOf('dinner'),
    () => {
      // A printer bound to this till is enough to go on, so the missing hub record no longer holds
      // the document back as it does in the case before.
      setPrinters(db, [{ id: 'rt', terminalId: TILL.terminalId }]);
      replaceCatalog(db, 'locationHub', TILL.locationId, [], AT);
    },
  ],
  [
    'for a till without fiscal printers',
    ['failed', 'not_fiscal_hub', 'refused: not_fiscal_hub'],
    receiptOf('dinner'),
    () => setPrinters(db, [{ id: 'rt', terminalId: 'bar' }]),
  ],
  [
    'when its printers are off',
    ['failed', NO_PRINTER, 'refused: no_printer'],
    receiptOf('dinner'),
    () => setPrinters(db, [{ id: 'rt', enabled: false }]),
  ],
  [
    'when another device has taken the till',
    ['failed', 'terminal_claim_lost', 'refused: terminal_claim_lost'],
    receiptOf('dinner'),
    () => writeTerminalClaimLost(db, true),
  ],
  [
    'that waited for its printer since before the till was taken',
    PRINTED,
    receiptOf('dinner'),
    () => {
      // The order matters: the row is admitted first and the till is lost afterwards. Admission
      // looks at the lost claim only for documents it hasn't admitted yet.
      recordJob(db, receiptOf('dinner'));
      ledgerMarkAdmitted(db, 'dinner');
      writeTerminalClaimLost(db, true);
    },
  ],
  [
    'that nobody can read',
    ['failed', 'documento dello scontrino illeggibile', 'refused: document_unreadable'],
    receiptOf('dinner', { lines: null as never }),
  ],
  ...[{ quantity: 1 }, { unitPriceCents: 0 }, { unitPriceCents: null, grossCents: 425 }, { quantity: undefined }].map(
    (fault) =>
      [
        `whose line ${JSON.stringify(fault)} isn’t what was paid`,
        ['failed', OTHER_AMOUNT, 'refused: document_unreadable'],
        receiptOf('dinner', { lines: [{ ...PIZZAS, ...fault } as never] }),
      ] satisfies [string, unknown[], HubEntry],
  ),
  [
    'with a discount',
    PRINTED,
    receiptOf('dinner', {
      amountCents: 1500,
      lines: [PIZZAS, { ...PIZZAS, quantity: 1, unitPriceCents: -200, grossCents: -200 }] as never,
    }),
  ],
  [
    'that voids a receipt without numbers',
    ['failed', expect.stringMatching(/non conosciamo numero/), 'refused: void_original_unknown'],
    voidOf('dinner'),
  ],
])('a document %s', async (_what, ends, entry, prepare) => {
  // Runs after `beforeEach` and before the stack exists, so the stack starts on the changed till.
  prepare?.();
  expect(await offer(entry)).toEqual(ends);
});

it('keeps a receipt for the location that owes it, and prints it when the till is back there', async () => {
  const receipt = receiptOf('dinner', { locationId: 'pizzeria' });
  expect(await offer(receipt)).toEqual(['queued', null]);
  const till = { locationId: TILL.locationId, fiscalTrouble: null, isFiscalHub: true, heldUp: new Map() };
  expect(readUnsettledJobs(db, till)).toMatchObject([{ problem: expect.stringMatching(/^È di un’altra sede/) }]);

  // The row is already in the ledger, so `offer` won't record it again. The new location therefore
  // has to go into the stored payload as well as into the entry.
  const payload = JSON.stringify({ ...JSON.parse(receipt.payload), locationId: TILL.locationId });
  db.run('UPDATE print_ledger SET payload = ?', [payload]);
  expect(await offer({ ...receipt, payload })).toEqual(PRINTED);
});

describe('a receipt that waited for more than two hours', () => {
  // Differs from `NUMBERS`, so a row that carries these values got them from the cloud and not
  // from the stubbed printer.
  const issued = { fiscalNumber: '9', zRepNumber: '3', fiscalDate: '05032026', printerSerial: '99MEY054321' };
  // Half past nine in the evening in Rome.
  const SAME_DAY = 140;
  // Counted from a receipt stamped at 21:30: 140 minutes later it is 23:50 on the same day, 180
  // minutes later it is 00:30 on the next. Both are past the two hours.
  const NEXT_DAY = 180;

  it.each<[string, Asked, unknown[]]>([
    ['prints when the cloud still wants it', { server: { status: 'pending' }, minutesLater: SAME_DAY }, PRINTED],
    [
      'is left to the operator on another day',
      { server: { status: 'pending' }, minutesLater: NEXT_DAY },
      ['failed', 'previous_day', 'refused: too_old'],
    ],
    [
      'is left to the operator when it may have come out elsewhere',
      { server: { status: 'pending', printerFailure: 'uncertain' }, minutesLater: SAME_DAY },
      ['failed', 'server_uncertain'],
    ],
    [
      'is closed when it was issued',
      { server: { status: 'issued', ...issued }, minutesLater: 999 },
      ['completed', null],
    ],
    ['is closed when it was discarded', { server: { status: 'discarded' }, minutesLater: 999 }, ['completed', null]],
    ['waits when the cloud can’t be asked', { minutesLater: SAME_DAY }, ['queued', null]],
  ])('%s', async (_what, asked, ends) => {
    // An issued or discarded receipt is closed however late it is, hence the 999 minutes. Only the
    // receipt of another day leaves a refusal report; the uncertain one fails without any.
    expect(await offer(receiptOf('dinner'), asked)).toEqual(ends);
  });

  it('takes over the numbers of whoever issued it', async () => {
    await offer(receiptOf('dinner'), { server: { status: 'issued', ...issued }, minutesLater: NEXT_DAY });
    expect(ledgerEntry(db, 'dinner')).toMatchObject({ ...issued, uploadedAt: expect.any(String) });
  });

  it('prints without a question when it only waited for its printer', async () => {
    // Admission came before the wait, so age doesn't count. No cloud is given here, and a question
    // would have left the receipt queued.
    recordJob(db, receiptOf('dinner'));
    ledgerMarkAdmitted(db, 'dinner');
    expect(await offer(receiptOf('dinner'), { minutesLater: NEXT_DAY })).toEqual(PRINTED);
  });
});

it.each<[what: string, sale: string | undefined, code: string | undefined]>([
  ['repeats the lottery code of its receipt', 'ABCD1234', 'ABCD1234'],
  ['has none when the receipt came out without', undefined, undefined],
])('a void %s', async (_what, lotteryCode, code) => {
  recordJob(db, receiptOf('dinner', { lotteryCode }));
  ledgerMarkCompleted(db, 'dinner', NUMBERS);
  // The void's own payload has a code in both cases. What the original receipt carried, as the
  // ledger knows it, decides whether the code is used.
  await offer(voidOf('dinner', { lotteryCode: 'ABCD1234' }));
  const numbers = { fiscalNumber: '0007', zRepNumber: '0012', fiscalDate: '05032026' };
  // `toEqual` treats an undefined key like an absent one, so the second case passes when the
  // reference has no `lotteryCode` at all.
  expect(voided.mock.lastCall![0]).toEqual({ ...numbers, printerSerialNumber: '99MEY012345', lotteryCode: code });
});
