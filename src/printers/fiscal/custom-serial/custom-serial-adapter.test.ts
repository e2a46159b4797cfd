import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createSerialPort } from '../../../../dev/devices/custom-printer/serial-port';
import { startSerialPrinter, type SerialFault } from '../../../../dev/devices/custom-printer/serial-printer';
import { createSerialLink } from '../../transports/create-serial-link';
import { networkPrinter } from '../config-fixture';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { RtConfigChange } from '../readings/configuration';
import { CustomSerialAdapter } from './custom-serial-adapter';
import type { PortMemory } from './find-printer';

const now = () => Date.parse('2026-03-05T20:30:15+01:00');
const PRINTER_PORT = '/dev/ttyHS1';

const config = networkPrinter({ vendor: 'custom', connection: 'internal', ip: '', port: null, timeoutMs: 10_000 });

let printer: Awaited<ReturnType<typeof startSerialPrinter>>;
let serial: ReturnType<typeof createSerialPort>;
let memory: PortMemory;
let driver: CustomSerialAdapter;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  printer = await startSerialPrinter({ now });
  serial = createSerialPort({ ports: { [PRINTER_PORT]: printer.port }, patienceMs: 1000 });
  memory = { port: null };
  driver = newDriver();
  await driver.connect(config);
  printer.commands.length = 0;
});
afterEach(async () => {
  await driver.disconnect();
  await printer.stop();
});

const newDriver = () => new CustomSerialAdapter(createSerialLink(serial.port), { memory });

const dinner = (changes: Partial<ReceiptDocument> = {}): ReceiptDocument => ({
  operator: '1',
  customerFiscalId: null,
  lotteryCode: null,
  items: [
    { description: 'Caffè “lungo” – l’ultimo ~ €', quantity: 2, unitPriceCents: 1000, department: 2 },
    { description: 'Barbera\u0003', quantity: 0.5, unitPriceCents: 600, department: 1 },
  ],
  // More than the wine costs: it can't all come off that.
  discounts: [
    {
      description: 'Sconto',
      amountCents: 500,
      parts: [
        { department: 2, amountCents: 435 },
        { department: null, amountCents: 65 },
      ],
    },
  ],
  payment: { kind: 'ticket', description: 'Buono', amountCents: 1800 },
  ...changes,
});

const NUMBERS = { zRepNumber: '1', fiscalDate: '05032026', printerSerialNumber: '72FS7654321' };
const FIRST = { ...NUMBERS, fiscalNumber: '0001', zRepNumber: '0001' };

it('finds the printer’s port once for all drivers', async () => {
  await driver.disconnect();
  driver = newDriver();
  await driver.connect(config);
  expect(serial.opened).toEqual(['/dev/ttyHSL1', PRINTER_PORT, PRINTER_PORT]);

  printer.state.silent = true;
  await expect(newDriver().connect(config)).rejects.toThrow('La stampante interna non risponde: è accesa?');
  const elsewhere = new CustomSerialAdapter(createSerialLink(null), { memory: { port: null } });
  await expect(elsewhere.connect(config)).rejects.toThrow('Porta interna della stampante non trovata');
});

it('prints a receipt and its void, and brings back the numbers of both', async () => {
  expect(await driver.printReceipt(dinner({ lotteryCode: 'ABCD1234' }))).toEqual({
    ...NUMBERS,
    success: true,
    fiscalNumber: '0001',
    amountCents: 1800,
    at: expect.any(String),
  });
  expect(printer.memory.documents).toMatchObject([
    {
      receipt: {
        items: [{ description: "Caffe ?lungo? - l'ultimo ? ?" }, { description: 'Barbera?', amountCents: 300 }],
        discounts: [{ amountCents: 435 }, { amountCents: 65 }],
        lotteryCode: 'ABCD1234',
        totalCents: 1800,
      },
    },
  ]);

  expect(await driver.printVoid(FIRST)).toMatchObject({ ...NUMBERS, success: true, fiscalNumber: '0002' });
  expect(printer.memory.day).toMatchObject({ totalCents: 1800, voidCents: 1800 });
  expect(await driver.printVoid(FIRST)).toMatchObject({
    success: false,
    error: 'La stampante non permette questo annullo.',
  });
  expect(await driver.printZReport()).toMatchObject({ success: true, zRepNumber: '1' });
});

it('leaves no receipt open when the printer refuses one', async () => {
  const payment = { ...dinner().payment, amountCents: 1799 };
  expect(await driver.printReceipt(dinner({ payment }))).toMatchObject({
    success: false,
    error: 'Errore stampante (ERR13)',
  });
  const customerFiscalId = { type: 'fiscalCode', value: 'RSSMRA80A01H501U' } as const;
  expect(await driver.printReceipt(dinner({ customerFiscalId }))).toMatchObject({ success: true });
  expect(printer.memory.documents).toHaveLength(1);
});

it.each<SerialFault & { result: 'printed' | 'refused' | 'open'; printed: number }>([
  { at: '33011', kind: 'garbled', result: 'printed', printed: 1 },
  { at: '33011', kind: 'nack', result: 'printed', printed: 1 },
  { at: '33011', kind: 'silent', result: 'refused', printed: 0 },
  { at: '3011', kind: 'crossed', result: 'printed', printed: 1 },
  { at: '3011', kind: 'nack', result: 'refused', printed: 0 },
  { at: '3011', kind: 'refused', result: 'refused', printed: 0 },
  // Sent again, or taken for a refusal, these would print a second receipt.
  { at: '3011', kind: 'garbled', result: 'open', printed: 1 },
  { at: '3011', kind: 'mute', result: 'open', printed: 1 },
])('a receipt whose $at is answered $kind counts as $result', async ({ at, kind, result, printed }) => {
  printer.next({ at, kind });
  const outcome = driver.printReceipt(dinner()).then(
    ({ success }) => (success ? 'printed' : 'refused'),
    () => 'open',
  );
  expect(await outcome).toBe(result);
  expect(printer.memory.documents).toHaveLength(printed);
});

it.each<SerialFault & { answers: object }>([
  { at: '3019', kind: 'refused', answers: { neverSent: false, lotteryRefused: true } },
  { at: '33011', kind: 'refused', answers: { neverSent: false, lotteryRefused: false } },
  { at: '3011', kind: 'refused', answers: { neverSent: false, lotteryRefused: false } },
  { at: '3019', kind: 'silent', answers: { neverSent: true, lotteryRefused: false } },
  { at: '3007', kind: 'silent', answers: { neverSent: true, lotteryRefused: false } },
])('tells a lottery code that is refused from other trouble: $at $kind', async ({ at, kind, answers }) => {
  printer.next({ at, kind });
  const result = await driver.printReceipt(dinner({ lotteryCode: 'ABCD1234' }));
  expect(result).toMatchObject({ success: false, ...answers });
});

it('leaves open what became of a void whose answer is lost', async () => {
  await driver.printReceipt(dinner());
  printer.next({ at: '3011', kind: 'mute' });
  await expect(driver.printVoid(FIRST)).rejects.toThrow('La stampante non ha risposto');
  expect(printer.memory.day.voidCents).toBe(1800);
});

describe('its data and settings', () => {
  it('are read', async () => {
    await driver.printReceipt(dinner());
    expect(await driver.readInfo()).toMatchObject({
      serialNumber: '72FS7654321',
      firmware: 'FUSION 1.07',
      rtDateTime: '2026-03-05T20:30:00',
      dayOpen: true,
      dailyDocumentCount: 1,
      dailyTotalCents: 1800,
      lastZNumber: 0,
      grandTotalCents: 1800,
      pendingAdeFiles: 3,
      rejectedAdeFiles: 0,
      periodicCheckDue: '2027-06-15',
      unreadable: [],
    });
    printer.settings.vatSlots.length = 3;
    expect(await driver.readSettings()).toMatchObject({
      dayOpen: true,
      vatRates: [
        { index: 1, vatBasisPoints: 2200 },
        { index: 2, vatBasisPoints: 1000 },
        { index: 3, vatBasisPoints: 400 },
      ],
      unreadable: [],
    });
  });

  it('cost a silent printer one try', async () => {
    printer.state.silent = true;
    const warn = vi.spyOn(console, 'warn').mockClear();
    expect((await driver.readSettings()).unreadable).toEqual(['dayOpen', 'rtDateTime', 'vatRates']);
    expect(warn).toHaveBeenCalledTimes(1);
  });

  it.each<{ change: RtConfigChange; result: object }>([
    { change: { kind: 'vat_rate', index: 9, vatBasisPoints: 950 }, result: { code: 'unsupported' } },
    { change: { kind: 'header', lines: ['Caffè'] }, result: { code: 'unsupported' } },
    {
      change: { kind: 'ereceipt', enabled: true },
      result: { detail: 'scontrino digitale non disponibile sulla Fusion' },
    },
    { change: { kind: 'paper_saving', level: 1 }, result: { code: 'unsupported' } },
  ])('don’t take $change', async ({ change, result }) => {
    expect(await driver.configure(change)).toMatchObject({ ok: false, ...result });
  });

  it('change on the printer, but not while its day is open', async () => {
    const { settings } = printer;
    printer.state.clockDoubts = ['1', '2'];
    const changes: RtConfigChange[] = [
      { kind: 'datetime', at: '2026-10-30T14:05' },
      { kind: 'vat_rate', index: 2, vatBasisPoints: 950 },
      { kind: 'department', department: 3, vatIndex: 2, description: 'Vini' },
      { kind: 'header', lines: ['Bar Centrale', 'Via Po 2'] },
    ];
    for (const change of changes) expect(await driver.configure(change)).toEqual({ ok: true });
    expect(settings.clockSetTo).toBe('3010261405');
    expect(settings.vatSlots[1]).toMatchObject({ vatBasisPoints: 950, exemptCode: '0', description: 'IVA 2' });
    expect(settings.departments.get(3)).toEqual({ description: 'Vini', vatIndex: 2 });
    expect(settings.headerRows).toEqual(['Bar Centrale', 'Via Po 2', ...Array<string>(7).fill(' ')]);

    await driver.printReceipt(dinner());
    expect(await driver.configure(changes[0]!)).toEqual({ ok: false, code: 'day_open' });
  });

  it('don’t pass for saved when the printer stops halfway', async () => {
    printer.next({ at: '63025', kind: 'refused' });
    expect(await driver.configure({ kind: 'header', lines: ['Bar Centrale'] })).toEqual({
      ok: false,
      code: 'printer_error',
      detail: 'intestazione non salvata: Errore stampante (ERR17)',
    });
    expect(printer.settings.headerRows[0]).toBe('Trattoria La Mora');
    expect(printer.commands.at(-1)).toBe('63030');
  });
});
