import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  startCustomPrinter,
  type CustomPrinter,
  type NetworkFault,
} from '../../../../dev/devices/custom-printer/network-printer';
import { networkPrinter } from '../config-fixture';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { REAL_TIME } from '../driver-time';
import type { FiscalPrinterConfig } from '../printer-config';
import type { RtConfigChange } from '../readings/configuration';
import { CustomAdapter } from './custom-adapter';
import { CustomLine } from './custom-line';

const sleep = vi.fn(async () => {});
const now = () => Date.parse('2026-03-05T20:30:15+01:00');

let printer: CustomPrinter;
let config: FiscalPrinterConfig;
let driver: CustomAdapter;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  sleep.mockClear();
  printer = await startCustomPrinter({ now, credentials: 'cassa:perché' });
  config = networkPrinter({ vendor: 'custom', port: printer.port, username: 'cassa', password: 'perché' });
  driver = await connected();
});
afterEach(() => printer.stop());

async function connected(changes: Partial<FiscalPrinterConfig> = {}) {
  const adapter = new CustomAdapter({ ...REAL_TIME, sleep });
  await adapter.connect({ ...config, ...changes });
  printer.requests.length = 0;
  return adapter;
}

const dinner = (changes: Partial<ReceiptDocument> = {}): ReceiptDocument => ({
  operator: '1',
  customerFiscalId: null,
  lotteryCode: null,
  items: [
    { description: 'Acqua & "limone" <fresco>', quantity: 2, unitPriceCents: 150, department: 2 },
    { description: 'Barbera della casa, vendemmia tardiva & rara', quantity: 0.5, unitPriceCents: 2200, department: 1 },
  ],
  discounts: [{ description: 'Sconto', amountCents: 100, parts: [] }],
  payment: { kind: 'cash', description: 'Contanti', amountCents: 1300 },
  ...changes,
});

const FIRST: VoidRef = {
  fiscalNumber: '0001',
  zRepNumber: '0001',
  fiscalDate: '05032026',
  printerSerialNumber: '72MU1234567',
};

it('prints a receipt with one request and brings back its numbers', async () => {
  const customerFiscalId = { type: 'vatNumber', value: '01345600991' } as const;
  expect(await driver.printReceipt(dinner({ customerFiscalId }))).toEqual({
    success: true,
    fiscalNumber: '0001',
    zRepNumber: '0001',
    fiscalDate: '05032026',
    printerSerialNumber: '72MU1234567',
    amountCents: 1300,
    at: expect.any(String),
  });
  expect(printer.requests).toEqual(['beginFiscalReceipt']);
  expect(printer.memory.documents).toMatchObject([
    {
      receipt: {
        items: [
          { description: 'Acqua & "limone" <fresco>', amountCents: 300 },
          { description: 'Barbera della casa, vendemmia tardiva ', amountCents: 1100 },
        ],
        customerFiscalId: '01345600991',
        payment: { type: 1, amountCents: 1300 },
        totalCents: 1300,
      },
    },
  ]);
});

it('brings back why the printer refuses a receipt', async () => {
  const payment = { ...dinner().payment, amountCents: 1299 };
  const error = 'Errore stampante (status: 13)';
  expect(await driver.printReceipt(dinner({ payment }))).toMatchObject({ success: false, error, status: '13' });
});

// Taken for a refusal, any of these would send the receipt again.
it.each<{ fault: NetworkFault['kind']; says: string; printed: number }>([
  { fault: 'silent', says: 'nessuna risposta entro 3000 ms', printed: 0 },
  { fault: 'broken', says: 'HTTP 500: Internal Server Error', printed: 0 },
  { fault: 'cut', says: 'risposta della RT incompleta', printed: 1 },
  { fault: 'blank', says: 'risposta della RT incompleta', printed: 1 },
  { fault: 'half', says: 'risposta della RT incompleta', printed: 1 },
])('leaves open what became of a receipt when the answer is $fault', async ({ fault, says, printed }) => {
  printer.next({ kind: fault } as NetworkFault);
  await expect(driver.printReceipt(dinner())).rejects.toThrow(says);
  expect(printer.memory.documents).toHaveLength(printed);
});

it('voids a receipt and closes the day', async () => {
  await driver.printReceipt(dinner({ lotteryCode: 'ABCD1234' }));
  expect(await driver.printVoid({ ...FIRST, lotteryCode: 'ABCD1234' })).toMatchObject({
    success: true,
    fiscalNumber: '0002',
    printerSerialNumber: '72MU1234567',
  });
  expect(printer.memory.day).toMatchObject({ totalCents: 1300, voidCents: 1300 });
  expect(await driver.printZReport()).toMatchObject({ success: true, zRepNumber: '0001' });
});

it('names the printer even when a void’s answer doesn’t', async () => {
  await driver.printReceipt(dinner());
  printer.state.omitsSerialNumber = true;
  expect(await driver.printVoid(FIRST)).toMatchObject({ printerSerialNumber: '72MU1234567' });
});

describe('a digital receipt', () => {
  it('is switched on before each document, and off again only when that is refused', async () => {
    const digital = await connected({ ereceiptEnabled: true });
    printer.state.busyTimes = 1;
    expect(await digital.printReceipt(dinner())).toMatchObject({ success: true, ereceipt: { applied: true } });
    expect(sleep.mock.calls).toEqual([[500]]);
    printer.next({ kind: 'refused', status: 13 });
    expect(await digital.printReceipt(dinner())).toMatchObject({ success: false, ereceipt: { applied: true } });
    const [on, print, off] = ['dematerializedOn', 'beginFiscalReceipt', 'dematerializedOff'];
    expect(printer.requests).toEqual([on, on, print, on, print, off]);
  });

  it('becomes a paper one where the printer has no licence', async () => {
    const digital = await connected({ ereceiptEnabled: true });
    printer.state.hasDigitalLicense = false;
    expect(await digital.printReceipt(dinner())).toMatchObject({
      success: true,
      ereceipt: {
        applied: false,
        detail: 'Errore stampante (status: 78): la RT non ha la licenza dello scontrino digitale',
        reason: 'no_license',
      },
    });
  });

  it.each([
    ['the printer is gone', () => printer.stop()],
    // It may have switched: taken for paper, the guest would get neither paper nor a copy.
    ['its answer is empty', () => vi.spyOn(CustomLine.prototype, 'post').mockResolvedValueOnce('')],
  ])('is held back when nobody knows whether it would be one: %s', async (_why, happens) => {
    const digital = await connected({ ereceiptEnabled: true });
    await happens();
    expect(await digital.printReceipt(dinner())).toMatchObject({
      success: false,
      neverSent: true,
      error: expect.stringMatching(/^scontrino digitale non impostato, il documento non è partito: /),
    });
    expect(printer.memory.documents).toEqual([]);
  });

  it('is collected once, also when another document’s has waited longer', async () => {
    const digital = await connected({ ereceiptEnabled: true });
    expect(await digital.collectDigitalCopy(FIRST, config)).toEqual({ kind: 'not_ready' });
    vi.spyOn(CustomLine.prototype, 'post').mockResolvedValueOnce('<response');
    expect(await digital.collectDigitalCopy(FIRST, config)).toEqual({ kind: 'not_ready' });
    await digital.printReceipt(dinner());
    await digital.printReceipt(dinner());
    const second = { ...FIRST, fiscalNumber: '0002' };
    const copy = await new CustomAdapter().collectDigitalCopy(second, config);
    expect(copy).toEqual({ kind: 'file', contentType: 'application/pdf', base64: expect.any(String) });
    expect(atob((copy as { base64: string }).base64)).toContain('20260305_Z0001_N0002_72MU1234567.pdf');
    expect([...printer.pdfs.keys()]).toEqual(['/dematerialized/20260305_Z0001_N0001_72MU1234567.pdf']);
    expect(await digital.collectDigitalCopy(second, config)).toEqual({ kind: 'not_ready' });
  });
});

it('says how it is, and asks again after a document', async () => {
  expect(await driver.queryHealth()).toBe('ok');
  expect(printer.requests).toEqual([]);
  printer.state.paper = 'low';
  await driver.printReceipt(dinner());
  expect(await driver.queryHealth()).toBe('paper_low');
  Object.assign(printer.state, { needsZClosure: true });
  expect(await (await connected()).queryHealth()).toBe('needs_z_closure');
  Object.assign(printer.state, { paper: 'out' });
  expect(await (await connected()).queryHealth()).toBe('no_paper');
  Object.assign(printer.state, { outOfService: true });
  expect(await (await connected()).queryHealth()).toBe('out_of_service');
});

describe('its data and settings', () => {
  it('are read', async () => {
    await driver.printReceipt(dinner());
    expect(await driver.readInfo()).toMatchObject({
      serialNumber: '72MU1234567',
      lastZNumber: 0,
      certificateExpiry: '2033-12-31',
      firmware: '3.02',
      rtDateTime: '2026-03-05T20:30:15',
      dayOpen: true,
      dailyDocumentCount: 1,
      dailyTotalCents: 1300,
      unreadable: [],
    });
    const { headerLines, vatRates, unreadable } = await driver.readSettings();
    expect(headerLines).toEqual(['Trattoria La Mora', 'Via Roma 1', 'Torino']);
    expect(vatRates).toHaveLength(11);
    expect(vatRates![1]).toEqual({ index: 2, vatBasisPoints: 1000 });
    expect(unreadable).toEqual([]);
  });

  it('cost a printer that is gone one try', async () => {
    await printer.stop();
    const warn = vi.spyOn(console, 'warn').mockClear();
    expect((await driver.readSettings()).unreadable).toEqual(['dayOpen', 'rtDateTime', 'headerLines', 'vatRates']);
    expect(warn).toHaveBeenCalledTimes(1);
  });

  it.each<{ change: RtConfigChange; result: object }>([
    { change: { kind: 'datetime', at: '2026-10-30T14:05' }, result: { ok: true } },
    { change: { kind: 'vat_rate', index: 2, vatBasisPoints: 950 }, result: { ok: true } },
    { change: { kind: 'vat_rate', index: 9, vatBasisPoints: 950 }, result: { code: 'unsupported' } },
    { change: { kind: 'header', lines: ['Bar & Caffe', 'Via Po 2'] }, result: { ok: true } },
    { change: { kind: 'header', lines: Array<string>(7).fill('x') }, result: { code: 'unsupported' } },
    { change: { kind: 'ereceipt', enabled: true }, result: { ok: true } },
    {
      change: { kind: 'department', department: 1, vatIndex: 1, description: 'Vini' },
      result: { code: 'unsupported' },
    },
  ])('take $change', async ({ change, result }) => {
    expect(await driver.configure(change)).toMatchObject(result);
  });

  it('change on the printer, but not while its day is open', async () => {
    await driver.configure({ kind: 'header', lines: ['Bar & Caffe', 'Via Po 2'] });
    await driver.configure({ kind: 'vat_rate', index: 2, vatBasisPoints: 950 });
    await driver.configure({ kind: 'datetime', at: '2026-10-30T14:05' });
    const { headerLines, vatRates } = await driver.readSettings();
    expect([headerLines, vatRates![1]!.vatBasisPoints]).toEqual([['Bar & Caffe', 'Via Po 2'], 950]);
    expect(printer.settings.clockSetTo).toBe('3010261405');

    await driver.printReceipt(dinner());
    const change = { kind: 'datetime', at: '2026-10-30T14:05' } as const;
    expect(await driver.configure(change)).toEqual({ ok: false, code: 'day_open' });
  });
});

it('doesn’t let anybody in without the password', async () => {
  await expect(connected({ password: null })).rejects.toThrow(
    'Stampante Custom non raggiungibile (127.0.0.1): HTTP 401: Unauthorized',
  );
});
