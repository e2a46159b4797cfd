import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startFiscalPrinter, type FiscalPrinter } from '../../../../../dev/devices/fiscal-printer/fiscal-printer';
import { networkPrinter } from '../../config-fixture';
import type { ReceiptDocument } from '../../documents/receipt-document';
import type { FiscalPrinterConfig } from '../../printer-config';
import { RtUnreachableError } from '../../rt-unreachable-error';
import { EpsonAdapter } from '../epson-adapter';
import { EpsonLine } from '../epson-line';

let printer: FiscalPrinter;
let config: FiscalPrinterConfig;
let driver: EpsonAdapter;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  printer = await startFiscalPrinter({ now: () => Date.parse('2026-03-05T20:30:00+01:00') });
  const vatMapping = new Map([
    [2200, 1],
    [1000, 1],
    [0, 4],
  ]);
  config = networkPrinter({ vendor: 'epson', port: printer.port, vatMapping });
  driver = new EpsonAdapter();
  await driver.connect(config);
});
afterEach(async () => {
  vi.restoreAllMocks();
  await printer.stop();
});

const coffee: ReceiptDocument = {
  operator: '1',
  customerFiscalId: null,
  lotteryCode: null,
  items: [{ description: 'Caffè', quantity: 1, unitPriceCents: 130, department: 2 }],
  discounts: [],
  payment: { kind: 'card', description: 'Carta', amountCents: 130 },
};
const firstCoffee = {
  fiscalNumber: '0001',
  zRepNumber: '0001',
  fiscalDate: '05032026',
  printerSerialNumber: '99MEY012345',
};

/** Some of the printer's answers come out otherwise. */
function answering(changed: Record<string, string | Error>) {
  const post = EpsonLine.prototype.post;
  return vi.spyOn(EpsonLine.prototype, 'post').mockImplementation(async function (this: EpsonLine, command, budget) {
    const found = Object.keys(changed).find((part) => command.includes(part));
    if (found === undefined) return post.call(this, command, budget);
    const answer = changed[found]!;
    if (answer instanceof Error) throw answer;
    return answer;
  });
}
const dataIs = (data: string) => `<response success="true"><responseData>${data}</responseData></response>`;
const REFUSED = '<response success="false" code="PRINTER ERROR" status="17"/>';

it('counts the day, which has nothing to count after a closure', async () => {
  const none = { lastDoc: 0, count: 0, totalCents: 0, voidCents: 0, refundCents: 0 };
  expect(await driver.readCounters()).toEqual({
    ...none,
    zNumber: 1,
    closures: 0,
    needsClosure: false,
    rtDateTime: '2026-03-05T20:30:00',
    serialNumber: '99MEY012345',
  });
  await driver.printReceipt(coffee);
  await driver.printReceipt(coffee);
  await driver.printVoid(firstCoffee);
  expect(await driver.readCounters()).toMatchObject({ lastDoc: 3, count: 3, totalCents: 260, voidCents: 130 });

  answering({ 'command="2050" data="2800"': REFUSED });
  await expect(driver.readCounters()).rejects.toThrow('totale lordo del giorno non letto (2050)');
  await driver.printZReport();
  expect(await driver.readCounters()).toMatchObject({ ...none, zNumber: 2, closures: 1 });
});

it('says what it knows of itself', async () => {
  await driver.printReceipt(coffee);
  expect(await driver.readInfo()).toMatchObject({
    serialNumber: '99MEY012345',
    firmware: '07.00',
    dayOpen: true,
    lastZNumber: 0,
    lastDocumentNumber: 1,
    dailyTotalCents: 130,
    grandTotalCents: 130,
    pendingAdeFiles: 0,
    certificateExpiry: '2033-01-01',
    departments: [
      { department: 1, vatBasisPoints: 2200 },
      { department: 4, vatBasisPoints: 0 },
    ],
    ereceipt: { enabled: false, pending: 0, rejected: 0 },
    unreadable: [],
  });
});

it('stops asking a printer that has gone, and says what is missing', async () => {
  const post = answering({ getSerialNumber: new RtUnreachableError('gone') });
  const { unreadable, rtDateTime } = await driver.readInfo();
  expect(rtDateTime).toBe('2026-03-05T20:30:00');
  expect(unreadable.slice(0, 3)).toEqual(['serialNumber', 'lastDocumentNumber', 'dailyDocumentCount']);
  expect(unreadable.slice(-2)).toEqual(['ereceipt', 'departments']);
  expect(post).toHaveBeenCalledTimes(4);
});

it('shows its settings: what it refuses to say is left out, what can’t be read is named', async () => {
  expect(await driver.readSettings()).toMatchObject({
    headerLines: ['TRATTORIA DA PROVA', 'Via Roma 1', 'P.IVA 01234567897'],
    vatRates: expect.arrayContaining([{ index: 2, vatBasisPoints: 1000 }]),
    departments: expect.arrayContaining([{ department: 2, description: 'Cucina', vatIndex: 2 }]),
    switches: {
      ereceipt: false,
      receiptJson: false,
      paperSaving: 0,
      xBeforeZ: false,
      autoZ: { enabled: false, time: null },
      localPdfCopy: false,
    },
    unreadable: [],
  });

  answering({
    'command="3216"': REFUSED,
    'command="9213"': dataIs('302330'),
    'command="4215"': REFUSED,
    'data="69"': new Error('HTTP 500: '),
  });
  const { switches, unreadable } = await driver.readSettings();
  expect(switches).toEqual({
    ereceipt: false,
    receiptJson: false,
    xBeforeZ: false,
    autoZ: null,
    localPdfCopy: null,
  });
  expect(unreadable).toEqual(['headerLines', 'autoZ', 'localPdfCopy']);
});

it('hands out the Z report that it has stored', async () => {
  expect([await driver.readZReportSaving(), await driver.readZReport()]).toEqual([false, null]);
  await driver.configure({ kind: 'flag', flag: 'receipt_json', enabled: true });
  await driver.printReceipt(coffee);
  await driver.printZReport();
  expect(await driver.readZReportSaving()).toBe(true);
  expect(await driver.readZReport()).toMatchObject({
    zNumber: '0001',
    closedAt: '2026-03-05T19:30:00.000Z',
    grossCents: 130,
    documentCount: 1,
    departments: [{ department: 2, grossCents: 130, netCents: 118, vatBasisPoints: 1000 }],
  });
  vi.spyOn(EpsonLine.prototype, 'getZReport').mockResolvedValue('[]');
  await expect(driver.readZReport()).rejects.toThrow('zrep.json: contenuto non leggibile');
});

it('knows where the digital documents of the day are', async () => {
  await driver.printReceipt(coffee);
  await driver.configure({ kind: 'ereceipt', enabled: true });
  await driver.printReceipt(coffee);
  await driver.printReceipt(coffee);
  const [, second, third] = printer.memory.documents;
  Object.assign(third!, { outcome: '03', code: '412' });
  expect(await driver.readEreceiptOutcomes()).toMatchObject({
    zRepNumber: 1,
    fiscalDate: '05032026',
    documents: [
      { fiscalNumber: 3, result: 'rejected', code: '412' },
      { fiscalNumber: 2, result: 'sent', code: null },
      { fiscalNumber: 1, result: 'not_found', code: null },
    ],
  });

  const copyOf = (fiscalNumber: string) =>
    new EpsonAdapter().collectDigitalCopy({ ...firstCoffee, fiscalNumber }, config);
  const copy = await copyOf('0002');
  expect(copy).toMatchObject({ kind: 'link' });
  expect(printer.documentAt((copy as { url: string }).url)).toBe(second);
  expect(await copyOf('0001')).toEqual({ kind: 'not_ready' });
  expect(await driver.readDocumentLink(1, 3, '050326')).toEqual({
    kind: 'failed',
    reason: 'Scontrino digitale rifiutato dal server E-Receipt (codice 412)',
  });
  second!.outcome = '01';
  expect(await copyOf('0002')).toEqual({ kind: 'to_send' });
  vi.spyOn(EpsonLine.prototype, 'post').mockResolvedValueOnce('<response success="tr');
  expect(await copyOf('0002')).toEqual({ kind: 'not_ready' });
  await printer.switchOff();
  expect(await copyOf('0002')).toEqual({ kind: 'not_ready' });
});

it('never hands out a link that names the customer', async () => {
  answering({
    'command="9226"': dataIs(`${'0'.repeat(29)}01`.padEnd(159, '0') + 'RSSMRA80A01H501U'.padEnd(40) + 'https://x/'),
  });
  expect(await driver.readDocumentLink(1, 1, '050326')).toEqual({
    kind: 'failed',
    reason: 'Link non utilizzabile (tipo cliente 01): serve un UUID anonimo',
  });
});
