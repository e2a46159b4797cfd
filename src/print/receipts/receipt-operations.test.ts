import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ServerReceipt } from '../../api/operations/payments/receipts';
import { log } from '../../platform/log';
import type { FiscalAdapter } from '../../printers/fiscal/fiscal-adapter';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../store/local-db';
import { noteFormerHub } from '../../store/settings/former-hubs';
import { noteTakeOver, writeTerminalClaimLost } from '../../store/settings/session-choice';
import {
  AT,
  newFiscalTill,
  receiptOf,
  receiptPaidHere,
  setHub,
  setPrinters,
  TILL,
  voidOf,
} from '../fiscal/fiscal-fixtures';
import { ledgerMarkAdmitted, ledgerMarkFailed } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { owedReceipts } from '../ledger/owed-receipts';
import { recordJob } from '../ledger/record-job';
import type { HubEntry } from '../stack/hub-entry';
import { createPrintStack, type PrintStack } from '../stack/print-stack';
import { ReceiptServerRefusal, type ReceiptServer } from '../stack/print-stack-deps';
import { twiceIssuedTroubles } from '../unsettled/print-troubles';

const NUMBERS = { fiscalNumber: '7', zRepNumber: '12', fiscalDate: '05032026', printerSerial: '99MEY012345' };

let db: LocalDb;
/** What came out: the lottery code of each receipt. */
let paper: (string | undefined)[];
const server = {
  withoutNumber: vi.fn<ReceiptServer['withoutNumber']>(),
  receiptStates: vi.fn<ReceiptServer['receiptStates']>(),
  reprint: vi.fn<ReceiptServer['reprint']>(),
  discard: vi.fn<ReceiptServer['discard']>(),
  rerouteToHub: vi.fn<ReceiptServer['rerouteToHub']>(),
};

beforeEach(() => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  for (const operation of Object.values(server)) operation.mockReset();
  server.receiptStates.mockResolvedValue([]);
  server.discard.mockResolvedValue();
  paper = [];
  db = newFiscalTill([{ id: 'rt' }]);
});

const known = (paymentId: string, facts: Partial<ServerReceipt>): ServerReceipt => ({
  paymentId,
  kind: 'sale',
  status: 'pending',
  printerFailure: null,
  fiscalNumber: null,
  zRepNumber: null,
  fiscalDate: null,
  printerSerial: null,
  ...facts,
});
const allowed = async () => ({ outcome: 'row', receipt: known('dinner', { printerFailure: 'refused' }) }) as const;

function openTill({ minutesLater = 0, isOnline = true, terminalId = TILL.terminalId } = {}): PrintStack {
  const adapter: Partial<FiscalAdapter> = {
    connect: async () => {},
    disconnect: async () => {},
    async printReceipt({ lotteryCode }) {
      paper.push(lotteryCode ?? undefined);
      const { printerSerial: printerSerialNumber, ...numbers } = NUMBERS;
      return { success: true, at: AT, ...numbers, printerSerialNumber };
    },
  };
  return createPrintStack(db, TILL.locationId, terminalId, {
    send: async () => ({ ok: true }),
    now: () => new Date(Date.parse(AT) + minutesLater * 60_000),
    createAdapter: () => adapter as FiscalAdapter,
    ...(isOnline && { server }),
  });
}

function failed(document: HubEntry, error = 'PRINTER ERROR'): string {
  recordJob(db, document);
  ledgerMarkFailed(db, document.id, error);
  return document.id;
}

const statusOf = (id: string) => ledgerEntry(db, id)!.status;
/** Until the till has done all that it can. */
const rest = () => new Promise((resolve) => setTimeout(resolve, 5));

describe('a receipt that failed, to be printed again', () => {
  interface Case {
    cloud: ReceiptServer['reprint'] | null;
    told: string;
    ends: object;
    printed?: number;
  }

  it.each<[string, Case]>([
    ['prints', { cloud: allowed, told: 'in coda per la stampa', ends: { status: 'completed' }, printed: 1 }],
    [
      'came out elsewhere',
      {
        cloud: async () => ({ outcome: 'row', receipt: known('dinner', { status: 'issued', ...NUMBERS }) }),
        told: 'risultava già emesso: avviso chiuso',
        ends: { status: 'completed', ...NUMBERS, uploadedAt: expect.any(String) },
      },
    ],
    [
      'was given up',
      {
        cloud: async () => ({ outcome: 'discarded' }),
        told: 'era già scartato: avviso chiuso',
        ends: { status: 'completed', fiscalNumber: null },
      },
    ],
    [
      'is unknown to a cloud that says nothing',
      { cloud: () => Promise.reject(new Error('offline')), told: 'offline', ends: { status: 'failed' } },
    ],
    [
      'waits for a till without a cloud',
      { cloud: null, told: 'serve la connessione per ristampare', ends: { status: 'failed' } },
    ],
  ])('%s', async (_what, { cloud, told, ends, printed = 0 }) => {
    if (cloud) server.reprint.mockImplementation(cloud);
    const { receipts } = openTill({ isOnline: cloud !== null });
    const result = await receipts.printNow(failed(receiptOf('dinner')));
    await rest();
    expect(Object.values(result)[1]).toBe(told);
    expect(ledgerEntry(db, 'dinner')).toMatchObject(ends);
    expect(paper).toHaveLength(printed);
  });

  it('leaves out the lottery code only once the cloud lets it print', async () => {
    const { receipts } = openTill();
    const id = failed(receiptOf('dinner', { lotteryCode: 'ABCD1234' }), 'lottery_refused');
    server.reprint.mockRejectedValueOnce(new Error('offline')).mockImplementation(allowed);
    await receipts.reprintWithoutLottery(id);
    expect(ledgerEntry(db, id)!.payload).toContain('ABCD1234');
    await receipts.reprintWithoutLottery(id);
    await rest();
    expect(paper).toEqual([undefined]);
  });

  it('is nobody else’s while the cloud is asked', async () => {
    const { receipts, queue, ledger } = openTill();
    const id = failed(receiptOf('dinner'));
    let answer!: () => void;
    server.reprint.mockReturnValue(new Promise((resolve) => (answer = () => resolve(allowed()))));
    const first = receipts.printNow(id);
    const second = await Promise.all([receipts.printNow(id), receipts.discard(id, null)]);
    await queue.enqueue(ledger.failed()[0]!);
    expect(second).toEqual(Array(2).fill({ ok: false, error: expect.stringMatching(/^un’altra azione/) }));
    answer();
    expect(await first).toMatchObject({ ok: true });
    await rest();
    expect(paper).toHaveLength(1);
  });

  it('can’t be one that may be on paper', async () => {
    const { receipts } = openTill();
    recordJob(db, receiptOf('dinner'));
    db.run(`UPDATE print_ledger SET status = 'needs_check'`);
    expect(await receipts.printNow('dinner')).toEqual({ ok: false, error: expect.stringMatching(/^prima rispondi/) });
    expect(server.reprint).not.toHaveBeenCalled();
  });
});

it('gives up a void by its payment, and closes it', async () => {
  const { receipts } = openTill();
  expect(await receipts.discard(failed(voidOf('dinner')), 'sbagliato')).toEqual({ ok: true, text: 'scartato' });
  expect(server.discard).toHaveBeenCalledWith({
    locationId: TILL.locationId,
    paymentId: 'dinner',
    kind: 'void',
    reason: 'sbagliato',
  });
  expect(statusOf('dinner_void')).toBe('completed');
});

describe('receipts left to the hub', () => {
  let till: PrintStack;
  beforeEach(() => {
    db = newFiscalTill([{ id: 'rt', terminalId: TILL.terminalId }], { hub: 'bar' });
    till = openTill();
    till.queue.pause();
    for (const id of ['a', 'b', 'c']) till.emitReceipt(receiptPaidHere(db, id));
  });

  it('print here when the hub won’t have them', async () => {
    server.rerouteToHub.mockResolvedValue(['a', 'b']);
    failed(voidOf('a'));
    expect(await till.receipts.reroute(['a', 'b', 'c', 'c'])).toEqual({
      ok: false,
      error: '2 documenti passati all’hub, 1 non spostato',
    });
    expect(await till.receipts.reroute(['a'])).toEqual({ ok: true, text: '1 documento passato all’hub' });
    expect(await till.receipts.reroute(['a_void'])).toMatchObject({ error: 'nessun documento da passare all’hub' });
    till.queue.resume();
    await rest();
    expect(['a', 'b', 'c'].map(statusOf)).toEqual(['rerouted', 'rerouted', 'completed']);
    expect(paper).toHaveLength(1);
  });

  it.each<[string, () => void, string, number]>([
    ['the line was down', () => server.receiptStates.mockRejectedValueOnce(new Error('offline')), 'completed', 3],
    [
      'the cloud said no',
      () => server.rerouteToHub.mockRejectedValueOnce(new ReceiptServerRefusal('no')),
      'completed',
      3,
    ],
    // The hub may be printing them at this moment.
    ['the answer got lost', () => server.rerouteToHub.mockRejectedValueOnce(new Error('offline')), 'failed', 0],
  ])('when %s', async (_what, goWrong, ends, printed) => {
    goWrong();
    expect(await till.receipts.reroute(['a', 'b', 'c'])).toMatchObject({ ok: false });
    till.queue.resume();
    await rest();
    openTill();
    await rest();
    expect(['a', 'b', 'c'].map(statusOf)).toEqual([ends, ends, ends]);
    expect(paper).toHaveLength(printed);
  });

  it('stay in doubt until the cloud answers, however often it is asked', async () => {
    server.rerouteToHub.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce([]);
    await till.receipts.reroute(['a']);
    server.receiptStates.mockRejectedValueOnce(new Error('offline'));
    for (const _try of [1, 2]) await till.receipts.reroute(['a']);
    till.queue.resume();
    await rest();
    expect([statusOf('a'), paper.length]).toEqual(['failed', 2]);
  });

  it('that had failed are nobody’s to print until the cloud answers, and then as they were', async () => {
    const id = failed(receiptOf('dinner'));
    server.rerouteToHub.mockRejectedValueOnce(new Error('offline'));
    await till.receipts.reroute([id]);
    till.queue.resume();
    await Promise.all(till.ledger.failed().map((job) => till.queue.enqueue(job)));
    expect([statusOf(id), paper.length]).toEqual(['failed', 3]);

    const other = failed(receiptOf('supper'));
    server.rerouteToHub.mockResolvedValueOnce([]);
    await till.receipts.reroute([other]);
    expect(ledgerEntry(db, other)).toMatchObject({ status: 'failed', error: 'PRINTER ERROR' });
  });

  it('come back when this till becomes the hub, and print unless the old one did', async () => {
    server.rerouteToHub.mockResolvedValue(['a', 'b']);
    await till.receipts.reroute(['a', 'b']);
    setPrinters(db, [{ id: 'rt' }]);
    const hub = { id: TILL.locationId, fiscalHubTerminalId: TILL.terminalId } as never;
    replaceCatalog(db, 'locationHub', TILL.locationId, [{ id: TILL.locationId, payload: hub }], AT);
    server.receiptStates.mockResolvedValue([known('a', { status: 'issued', ...NUMBERS })]);
    server.reprint.mockImplementation(allowed);
    till.queue.resume();
    expect(await till.receipts.reconcile()).toBe(1);
    expect(await till.receipts.printNow('b')).toMatchObject({ ok: true });
    await rest();
    expect(['a', 'b'].map(statusOf)).toEqual(['completed', 'completed']);
    expect(paper).toHaveLength(2);
  });

  it('stay in view where another device has taken this very hub, until the cloud says that they came out', async () => {
    setHub(db, TILL.terminalId);
    writeTerminalClaimLost(db, true);
    server.rerouteToHub.mockResolvedValue(['a']);
    expect(await till.receipts.reroute(['a'])).toMatchObject({
      ok: true,
      text: expect.stringMatching(/resta in vista/),
    });
    till.queue.resume();
    expect([await till.receipts.reconcile(), statusOf('a')]).toEqual([1, 'failed']);
    server.receiptStates.mockResolvedValue([known('a', { status: 'issued', ...NUMBERS })]);
    expect([await till.receipts.reconcile(), statusOf('a')]).toEqual([0, 'completed']);
  });

  it('go by the name of the till that was paid, which this device was before', async () => {
    server.rerouteToHub.mockResolvedValue(['a']);
    till.stop();
    await openTill({ terminalId: 'veranda' }).receipts.reroute(['a']);
    expect(server.rerouteToHub).toHaveBeenCalledWith(expect.objectContaining({ terminalId: TILL.terminalId }));
  });

  it('go by the name of the hub that this device was when they came, though others were it since', async () => {
    noteFormerHub(db, TILL.locationId, 'giardino');
    const { id, payload } = receiptOf('veranda’s');
    const paidElsewhere = JSON.stringify({ ...JSON.parse(payload), paymentTerminalId: 'veranda' });
    failed({ ...receiptOf(id), payload: paidElsewhere });
    for (const hub of ['cucina', TILL.terminalId]) noteFormerHub(db, TILL.locationId, hub);
    server.rerouteToHub.mockResolvedValue([]);
    await till.receipts.reroute([id]);
    expect(server.rerouteToHub).toHaveBeenLastCalledWith(expect.objectContaining({ terminalId: TILL.terminalId }));
    till.stop();
    await openTill({ terminalId: 'terrazza' }).receipts.reroute([id]);
    expect(server.rerouteToHub).toHaveBeenLastCalledWith(expect.objectContaining({ terminalId: 'cucina' }));
  });

  it('print nowhere else when the till goes dark before the answer', async () => {
    server.rerouteToHub.mockReturnValue(new Promise(() => {}));
    void till.receipts.reroute(['a', 'b', 'c']);
    await rest();
    till.stop();
    openTill();
    await rest();
    expect(paper).toEqual([]);
  });
});

describe('the round with the cloud', () => {
  it('prints what waited too long for its first printer once the cloud can be asked', async () => {
    recordJob(db, receiptOf('dinner'));
    const { receipts } = openTill({ minutesLater: 125 });
    await rest();
    expect(statusOf('dinner')).toBe('queued');
    server.receiptStates.mockResolvedValue([known('dinner', {})]);
    await Promise.all([receipts.reconcile(), receipts.reconcile()]);
    await rest();
    expect([statusOf('dinner'), paper.length]).toEqual(['completed', 1]);
  });

  it.each([
    ['has printed', { status: 'issued', ...NUMBERS } as const, 0],
    ['has left', {}, 1],
  ])('prints of what waited here what the device that had this till in between %s', async (_what, facts, printed) => {
    recordJob(db, receiptOf('dinner'));
    ledgerMarkAdmitted(db, 'dinner');
    noteTakeOver(db, new Date(Date.now() + 1000).toISOString());
    server.receiptStates.mockResolvedValue([known('dinner', facts)]);
    openTill();
    await vi.waitFor(() => expect(statusOf('dinner')).toBe('completed'));
    expect(paper).toHaveLength(printed);
  });

  it('asks no more what somebody has answered at another till', async () => {
    for (const id of ['issued', 'discarded', 'pending']) recordJob(db, receiptOf(id));
    db.run(`UPDATE print_ledger SET status = 'needs_check'`);
    const states = [known('issued', { status: 'issued', ...NUMBERS }), known('discarded', { status: 'discarded' })];
    server.receiptStates.mockResolvedValue([...states, known('pending', { printerFailure: 'uncertain' })]);
    await openTill().receipts.reconcile();
    expect(['issued', 'discarded', 'pending'].map(statusOf)).toEqual(['completed', 'needs_check', 'needs_check']);
  });

  it.each([
    ['may be on this printer’s paper, too', 'needs_check', 'RT2', '12-7', ['l’ha emesso un’altra']],
    ['is this printer’s', 'needs_check', 'RT1', '12-7', []],
    ['came out of this printer later, for the next hub', 'needs_check', 'RT1', '12-8', ['lì come 0012-0008']],
    ['came out of this printer on the next day, for that hub', 'needs_check', 'RT1', '13-2', ['lì come 0013-0002']],
    ['certainly didn’t come out here', 'queued', 'RT2', '12-7', []],
  ])(
    'remembers a receipt that the cloud has as issued where it %s',
    async (_what, status, printerSerial, as, twice) => {
      for (const id of ['before', 'dinner']) recordJob(db, receiptOf(id));
      db.run(`UPDATE print_ledger SET printer_id = 'rt', status = ?`, [status]);
      db.run(
        `UPDATE print_ledger SET status = 'completed', printer_serial = 'RT1', z_rep_number = '0012', fiscal_number = '0006'
          WHERE id = 'before'`,
      );
      const [zRepNumber = '', fiscalNumber = ''] = as.split('-');
      const issued = { ...NUMBERS, zRepNumber, fiscalNumber, printerSerial };
      server.receiptStates.mockResolvedValue([known('dinner', { status: 'issued', ...issued })]);
      const till = openTill({ minutesLater: 125 });
      await till.receipts.reconcile();
      await rest();
      expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'completed', printerSerial });
      expect(twiceIssuedTroubles(db, TILL.locationId)).toMatchObject(
        twice.map((where) => ({ id: 'dinner', why: expect.stringContaining(where) })),
      );
      // Its void is for the printer that has it.
      expect(ledgerEntry(db, 'dinner')!.printerId).toBe(printerSerial === 'RT1' ? 'rt' : null);
    },
  );

  it('closes what ended elsewhere, and leaves open what may be on paper', async () => {
    const ids = Array.from({ length: 250 }, (_, at) => failed(receiptOf(`p${at}`)));
    server.receiptStates.mockImplementation(async (_location, asked) =>
      asked.map((id) => known(id, id === 'p7' ? { printerFailure: 'uncertain' } : { status: 'issued', ...NUMBERS })),
    );
    expect(await openTill().receipts.reconcile()).toBe(1);
    expect(server.receiptStates.mock.calls.map(([, asked]) => asked.length)).toEqual([100, 100, 50]);
    expect(ids.filter((id) => statusOf(id) === 'failed')).toEqual(['p7']);
  });
});

it('tells whoever takes a till over of the receipts that the device before had taken on, until they are out', async () => {
  noteTakeOver(db, new Date().toISOString());
  recordJob(db, receiptOf('known'));
  const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();
  server.withoutNumber.mockResolvedValue(
    [
      ['hers', 10],
      ['known', 10],
      ['mine', -1],
      ['last week’s', 10_000],
    ].map(([paymentId, minutes]) => ({
      paymentId: String(paymentId),
      amountCents: 1700,
      createdAt: minutesAgo(Number(minutes)),
    })),
  );
  const { receipts } = openTill();
  const told = async () => {
    await receipts.reconcile();
    return owedReceipts(db).map(({ id }) => id);
  };
  expect(await told()).toEqual([]);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 5 * 60_000 });
  expect(await told()).toEqual(['hers']);
  server.receiptStates.mockResolvedValue([known('hers', { status: 'issued', ...NUMBERS })]);
  expect(await told()).toEqual([]);
  vi.useRealTimers();
});

it('prints what somebody wants once more, though its clock was days ahead when it took the till over', async () => {
  noteTakeOver(db, new Date(Date.now() + 10 * 24 * 3_600_000).toISOString());
  server.receiptStates.mockResolvedValue([known('dinner', { printerFailure: 'uncertain' })]);
  server.reprint.mockImplementation(allowed);
  const id = failed(receiptOf('dinner'), 'server_uncertain');
  const { receipts } = openTill();
  await receipts.reconcile();
  await receipts.printNow(id);
  await rest();
  expect(statusOf(id)).toBe('completed');
});

it('tells a till without printers of none, for the hub has taken them on', async () => {
  setPrinters(db, []);
  noteTakeOver(db, new Date(Date.now() - 6 * 60_000).toISOString());
  const createdAt = new Date(Date.now() - 10 * 60_000).toISOString();
  server.withoutNumber.mockResolvedValue([{ paymentId: 'dinner', amountCents: 1700, createdAt }]);
  await openTill().receipts.reconcile();
  expect(owedReceipts(db)).toEqual([]);
});

describe('a receipt of the location where this till was before', () => {
  const PIZZERIA = 'pizzeria';
  function leave(hubThere: string): HubEntry {
    const receipt = receiptOf('dinner', { locationId: PIZZERIA });
    const payload = JSON.stringify({ ...JSON.parse(receipt.payload), paymentTerminalId: 'counter' });
    recordJob(db, { ...receipt, payload });
    const hub = { id: PIZZERIA, payload: { id: PIZZERIA, fiscalHubTerminalId: hubThere } as never };
    replaceCatalog(db, 'locationHub', PIZZERIA, [hub], AT);
    return receipt;
  }

  it('is printed by the hub there, in the name of the till that was paid', async () => {
    const { id } = leave('bar');
    server.rerouteToHub.mockResolvedValue([id]);
    expect(await openTill().receipts.reroute([id])).toEqual({ ok: true, text: '1 documento passato all’hub' });
    expect(server.rerouteToHub).toHaveBeenCalledWith({ locationId: PIZZERIA, terminalId: 'counter', paymentIds: [id] });
  });

  it('waits for this till where that was the hub, and is closed when it came out there all the same', async () => {
    const { id } = leave('counter');
    const { receipts } = openTill();
    for (const wayOut of [() => receipts.reroute([id]), () => receipts.printNow(failed({ ...leave('counter'), id }))]) {
      expect(await wayOut()).toMatchObject({ error: expect.stringMatching(/^è di un’altra sede/) });
    }
    server.receiptStates.mockImplementation(async (location) =>
      location === PIZZERIA ? [known(id, { status: 'issued', ...NUMBERS })] : [],
    );
    expect([await receipts.reconcile(), statusOf(id), paper]).toEqual([0, 'completed', []]);
  });
});
