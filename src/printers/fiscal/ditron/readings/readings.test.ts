import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startDitronPrinter, type DitronPrinter } from '../../../../../dev/devices/ditron-printer/ditron-printer';
import { HttpFailure } from '../../../../platform/http/send-once';
import { openTillDb } from '../../../../store/db/open-till';
import { networkPrinter } from '../../config-fixture';
import type { RtConfigChange } from '../../readings/configuration';
import { ditronRefusalOf } from '../changes';
import { DitronAdapter } from '../ditron-adapter';
import { WecLine } from '../wire/wec-line';
import { entriesIn, vatRatesIn } from './entries';

let printer: DitronPrinter;
const db = openTillDb(':memory:');
const configOf = (ereceiptEnabled = false) =>
  networkPrinter({ id: 'readings', vendor: 'ditron', port: printer.port, ereceiptEnabled });

async function connected(ereceiptEnabled = false) {
  const driver = new DitronAdapter(db);
  await driver.connect(configOf(ereceiptEnabled));
  return driver;
}

beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  printer = await startDitronPrinter({ now: () => new Date(2026, 2, 5, 20, 30).getTime() });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await printer.stop();
});

const espresso = {
  operator: '1',
  customerFiscalId: null,
  lotteryCode: null,
  items: [{ description: 'Caffè', quantity: 1, unitPriceCents: 130, department: 1 }],
  discounts: [],
  payment: { kind: 'card', description: 'Carta', amountCents: 130 },
} as const;

it('says what it knows of itself', async () => {
  const driver = await connected();
  await driver.printReceipt({ ...espresso, items: [...espresso.items], discounts: [] });
  expect(await driver.readInfo()).toMatchObject({
    serialNumber: '72MU0012345',
    firmware: '4.02',
    dayOpen: true,
    lastZNumber: 0,
    lastDocumentNumber: 1,
    lastZDate: '05032026',
    pendingAdeFiles: 0,
    dailyDocumentCount: 1,
    dailyTotalCents: 130,
    ereceipt: { enabled: false, pending: 0, rejected: null },
    unreadable: [],
  });
});

const FIRST_EIGHT = ['S', '4.0', 'x', '01230045', '05/03/26', '4', '7', '0'];

it.each<[what: string, lines: string[], known: object, unreadable: string[]]>([
  [
    'five lines',
    FIRST_EIGHT.slice(0, 5),
    { serialNumber: 'S', lastZNumber: 122, lastDocumentNumber: 45, lastZDate: '05032026', ereceipt: null },
    ['pendingAdeFiles', 'dailyDocumentCount', 'dailyTotalCents', 'ereceipt', 'dayOpen'],
  ],
  [
    'an error after the entries',
    [...FIRST_EIGHT, '2,100', '# fine', 'ERRORE 3'],
    { pendingAdeFiles: 7, dailyTotalCents: 100, dailyDocumentCount: null },
    ['ereceipt', 'dayOpen', 'dailyDocumentCount'],
  ],
  [
    'a document number alone',
    [...FIRST_EIGHT.with(3, '145'), '3,1', '2,100', '1', '5'],
    { lastZNumber: null, lastDocumentNumber: 145, ereceipt: { enabled: true, pending: 5, rejected: null } },
    ['dayOpen', 'lastZNumber'],
  ],
])('takes what it can from %s', async (_what, lines, known, unreadable) => {
  const driver = await connected();
  vi.spyOn(WecLine.prototype, 'send').mockResolvedValue(lines.join('\r\n'));
  expect(await driver.readInfo()).toMatchObject({ ...known, unreadable });
});

it('lists its VAT slots only when it has told all of them', () => {
  const slots = ['901,22.00', '902, 10.00 # ridotta', '902,05.50', ...[3, 4, 5, 6, 7, 8].map((n) => `90${n},0.00`)];
  expect(vatRatesIn(entriesIn(slots))).toEqual([
    { index: 1, vatBasisPoints: 2200 },
    { index: 2, vatBasisPoints: 550 },
  ]);
  expect(vatRatesIn(entriesIn(slots.slice(0, -1)))).toBeNull();
});

it('changes its settings, the fiscal ones only on a closed day', async () => {
  const driver = await connected();
  const vatRate: RtConfigChange = { kind: 'vat_rate', index: 4, vatBasisPoints: 500 };
  const fiscal: RtConfigChange[] = [
    vatRate,
    { kind: 'department', department: 3, vatIndex: 1, description: 'Dolci' },
    { kind: 'datetime', at: '2026-03-05T20:42' },
  ];
  for (const change of fiscal) expect(await driver.configure(change)).toEqual({ ok: true });
  expect(printer.batches.at(-1)).toContain('INP NUM=050326, TERM=145');
  expect(printer.state.departments.get(3)).toBe('Dolci');

  await driver.printReceipt({ ...espresso, items: [...espresso.items], discounts: [] });
  expect(await driver.configure(vatRate)).toEqual({ ok: false, code: 'day_open' });
  expect(await driver.configure({ kind: 'ereceipt', enabled: true })).toEqual({ ok: true });
  expect(await driver.readSettings()).toMatchObject({
    dayOpen: true,
    vatRates: [{ vatBasisPoints: 2200 }, {}, {}, { index: 4, vatBasisPoints: 500 }],
    switches: { ereceipt: true },
    unreadable: [],
  });
  await printer.stop();
  expect(await driver.readSettings()).toMatchObject({
    switches: { ereceipt: null },
    unreadable: ['dayOpen', 'vatRates', 'ereceipt'],
  });
});

it.each<[RtConfigChange, string]>([
  [{ kind: 'vat_rate', index: 9, vatBasisPoints: 2200 }, 'slot IVA 9'],
  [{ kind: 'vat_rate', index: 1, vatBasisPoints: 550 }, 'aliquota 550 bp'],
  [{ kind: 'department', department: 1, vatIndex: 1, description: "Pane all'aglio" }, 'un apice'],
  [{ kind: 'department', department: 1, vatIndex: 1, description: 'Caffè' }, 'solo caratteri ASCII'],
  [{ kind: 'paper_saving', level: 1 }, 'solo sulle Epson'],
])('refuses %o before it asks the printer anything', (change, reason) => {
  expect(ditronRefusalOf(change)).toContain(reason);
});

it('switches digital receipts back on, but never off', async () => {
  expect(await (await connected(false)).verifySettings()).toEqual({ status: 'in_sync' });
  expect(await (await connected(true)).verifySettings()).toMatchObject({ status: 'diverged', reapplied: { ok: true } });
  expect(printer.state.isDigital).toBe(true);
  expect(await (await connected(false)).verifySettings()).toEqual({ status: 'kept', setting: 'ereceipt' });
});

it('fetches the picture of a document once the printer has made it', async () => {
  const driver = await connected();
  await driver.printReceipt({ ...espresso, items: [...espresso.items], discounts: [] });
  const receipt = { fiscalNumber: '0001', zRepNumber: '0001', fiscalDate: '05032026', printerSerialNumber: 'S' };
  const collect = () => new DitronAdapter(db).collectDigitalCopy(receipt, configOf());
  expect(await collect()).toEqual({ kind: 'not_ready' });
  expect(await collect()).toMatchObject({
    kind: 'file',
    contentType: 'image/png',
    base64: expect.stringMatching(/^iVBOR/),
  });

  const get = vi.spyOn(WecLine.prototype, 'get');
  const answers: [status: number, answer: object][] = [
    [503, { kind: 'not_ready' }],
    [403, { kind: 'failed', reason: expect.stringContaining('la lettura delle memorie è disabilitata') }],
    [400, { kind: 'failed', reason: 'Export dello scontrino digitale rifiutato dalla RT (HTTP 400)' }],
    [200, { kind: 'failed', reason: 'La RT ha dato un PNG vuoto' }],
  ];
  for (const [status, answer] of answers) {
    get.mockResolvedValueOnce({ status, body: new Uint8Array() });
    expect(await collect()).toEqual(answer);
  }
  get.mockRejectedValueOnce(new HttpFailure('unsent', 'ECONNREFUSED'));
  expect(await collect()).toEqual({ kind: 'not_ready' });
});
