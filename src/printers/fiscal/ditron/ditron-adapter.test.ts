/*
 * Runs the DitronAdapter against a simulated printer on a local port, so that a test can compare
 * what the driver reports with what the printer has in its memory. Each test starts with a new
 * printer, a new printer id and a connected driver, while the database and its disk are shared by
 * the whole file. The tests go through receipts, voids and closures, lost or odd answers, a
 * different printer at the same address, and the judgement of health.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  startDitronPrinter,
  type DitronFault,
  type DitronPrinter,
} from '../../../../dev/devices/ditron-printer/ditron-printer';
import { FailingDisk } from '../../../store/db/failing-disk-fixture';
import { openTillDb } from '../../../store/db/open-till';
import { readNewPrinterCertificate, takePrinterCertificate } from '../../../store/settings/printer-certificates';
import { networkPrinter } from '../config-fixture';
import type { ReceiptDocument } from '../documents/receipt-document';
import { REAL_TIME } from '../driver-time';
import type { FiscalPrinterConfig } from '../printer-config';
import type { PrinterHealth } from '../readings/printer-health';
import { DitronAdapter } from './ditron-adapter';

let printer: DitronPrinter;
let config: FiscalPrinterConfig;
let driver: DitronAdapter;
let now: Date;
let printers = 0;
const disk = new FailingDisk();
const db = openTillDb(':memory:', undefined, disk.open);
/**
 * `now` is looked up at each call, so a test moves the driver's clock by assigning to the
 * variable.
 */
const time = { ...REAL_TIME, now: () => now };

/**
 * A second adapter on the same database and the same printer id acts as a reconnection: the
 * conversation starts anew, but what the till remembers of that printer carries over.
 */
const newDriver = async (changes: Partial<FiscalPrinterConfig> = {}) => {
  const adapter = new DitronAdapter(db, time);
  await adapter.connect({ ...config, ...changes });
  return adapter;
};

beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Months count from 0, so this is 5 March, the 05032026 that the results expect.
  now = new Date(2026, 2, 5, 20, 30);
  printer = await startDitronPrinter({ now: () => now.getTime() });
  // The till remembers each printer for as long as it runs.
  config = networkPrinter({ id: `rt-${printers++}`, vendor: 'ditron', port: printer.port });
  driver = await newDriver();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await printer.stop();
});

/**
 * Two at 3.50 and a free one make 700 cents; less the discount of 100 that is 600, the amount
 * paid. A test that changes the items has to work out its total again.
 */
const lunch = (changes: Partial<ReceiptDocument> = {}): ReceiptDocument => ({
  operator: '1',
  customerFiscalId: null,
  lotteryCode: null,
  items: [
    { description: "Pane all'aglio", quantity: 2, unitPriceCents: 350, department: 1 },
    { description: 'Amaro della casa', quantity: 1, unitPriceCents: 0, department: 2 },
  ],
  discounts: [{ description: 'Sconto', amountCents: 100, parts: [] }],
  payment: { kind: 'cash', description: 'Contanti', amountCents: 600 },
  ...changes,
});

it('prints a receipt and brings back its numbers', async () => {
  expect(await driver.printReceipt(lunch())).toEqual({
    success: true,
    fiscalNumber: '0001',
    zRepNumber: '0001',
    fiscalDate: '05032026',
    printerSerialNumber: '72MU0012345',
    amountCents: 600,
    at: now.toISOString(),
  });
  // The receipt is the last batch but one, because the driver sends another after it. The expected
  // lines show that a quantity of 1 is left out, that an apostrophe in a name becomes a double
  // quote, and that an item at price zero is marked OMAGGIO.
  expect(printer.batches.at(-2)).toEqual([
    'CLEAR',
    'RESPRN',
    'CHIAVE REG',
    "VEND REP=1, PRE=3.50, QTY=2, DES='Pane all\"aglio'",
    "VEND REP=2, PRE=0.00, DES='Amaro della casa', OMAGGIO",
    'SUBTOT',
    'SCONTO VAL=1.00',
    'CHIUS T=1',
  ]);
  expect(printer.memory.day.totalCents).toBe(600);
});

it('charges for half a kilo, not for a whole one', async () => {
  const items = [
    { description: 'Parmigiano', quantity: 0.5, unitPriceCents: 2199, department: 1 },
    { description: 'Prosciutto', quantity: 2.4, unitPriceCents: 1000, department: 1 },
  ];
  await driver.printReceipt(lunch({ items, discounts: [] }));
  // Half of 2199 is 1099.5, rounded up to 1100, and 2.4 times 1000 is 2400. A quantity taken as a
  // whole one would show in the day's total.
  expect(printer.memory.day.totalCents).toBe(1100 + 2400);
});

it('lets no name and no code work the printer', async () => {
  const description = 'Acqua\nCLEAR\nx\u007f';
  const items = [...lunch().items, { description, quantity: 1, unitPriceCents: 100, department: 1 }];
  await driver.printReceipt(lunch({ items, lotteryCode: 'ABCD1234' }));
  // Each line break and control character in the name has become a space, so CLEAR is printed as
  // text and not run as a command. The total is the usual 600 plus 100 for the added item.
  expect(printer.memory.documents[0]!.receipt).toMatchObject({
    items: [{}, {}, { description: 'Acqua CLEAR x ' }],
    lotteryCode: 'ABCD1234',
    totalCents: 700,
  });
  // This code would close its own quotes and go on with commands on new lines. The printer still
  // has just the first document and no closure.
  await driver.printReceipt(lunch({ lotteryCode: "A', TERM=145\nazzgio tipo=2\n'" }));
  expect([printer.memory.documents.length, printer.memory.closures]).toEqual([1, 0]);
});

it('voids a receipt once', async () => {
  await driver.printReceipt(lunch());
  const receipt = {
    fiscalNumber: '0001',
    zRepNumber: '0001',
    fiscalDate: '05032026',
    printerSerialNumber: '72MU0012345',
    lotteryCode: 'ABCD1234',
  };
  // The second attempt is refused by the printer itself, and the day's voids stay at 600, the
  // amount of one receipt.
  expect(await driver.printVoid(receipt)).toMatchObject({ success: true, fiscalNumber: '0002' });
  expect(await driver.printVoid(receipt)).toMatchObject({ success: false, error: expect.stringMatching(/^ERRORE/) });
  expect(printer.memory.day.voidCents).toBe(600);
});

// Taken for a refusal, or for something that was never sent, any of these would print the receipt again.
it.each<{ fault: DitronFault['kind']; printed: number }>([
  { fault: 'silent', printed: 0 },
  { fault: 'http_500', printed: 0 },
  { fault: 'cut', printed: 1 },
  { fault: 'mute', printed: 1 },
  { fault: 'gone', printed: 1 },
])('leaves open what became of a receipt when the printer is $fault', async ({ fault, printed }) => {
  // `printed` is what the printer really did: 0 when it failed before printing, 1 when the receipt
  // came out and only the answer was lost. The driver can't tell these apart, so both must end in
  // an error that doesn't claim `neverSent`.
  printer.next({ kind: fault } as DitronFault);
  // The rejection is caught as a value. Had the print resolved instead, its result wouldn't be an
  // Error and the next check would fail.
  const error = await driver.printReceipt(lunch()).catch((failure: unknown) => failure);
  expect(error).toBeInstanceOf(Error);
  expect(error).not.toMatchObject({ neverSent: true });
  expect(printer.memory.documents).toHaveLength(printed);
});

// The first column is the printer's answer about its last document, the second either the numbers
// read from it or the message of the error. An answer of 42 counts as document 0042 of closure
// 0000.
it.each([
  ['42', { zRepNumber: '0000', fiscalNumber: '0042' }],
  ['', "numero dell'ultimo documento non letto"],
  ['012300', "numero dell'ultimo documento non letto"],
  // The one from before: whatever became of ours, its numbers aren't these.
  ['00010000', 'la RT non ha un documento nuovo'],
])('a last document given as "%s" becomes %o', async (answer, outcome) => {
  // The cast gets at the private conversation, so that only the line's `send` is replaced. The
  // question about the last document gets the answer under test and every other batch an empty
  // one.
  const { line } = (driver as unknown as { conversation: { line: { send(batch: string[]): Promise<string> } } })
    .conversation;
  vi.spyOn(line, 'send').mockImplementation(async ([first]) => (first === 'INFO CODICE=10' ? answer : ''));
  const print = driver.printReceipt(lunch());
  if (typeof outcome === 'string') return expect(print).rejects.toThrow(outcome);
  await expect(print).resolves.toMatchObject(outcome);
  // The replaced `send` is still in place, so the closure finds no number for itself. It has to
  // leave the number undefined and not make one up.
  expect((await driver.printZReport()).zRepNumber).toBeUndefined();
});

it('knows from the number of the day that a closure without an answer was made', async () => {
  expect(await driver.printZReport()).toMatchObject({ success: true, zRepNumber: '0001', fiscalDate: '05032026' });
  expect((await driver.readInfo()).lastZNumber).toBe(1);
  // The closure is made but its answer is cut off. The driver still reports success with 0002, one
  // more than the closure before.
  printer.next({ kind: 'cut' });
  expect(await driver.printZReport()).toMatchObject({ success: true, zRepNumber: '0002' });
  // This time no closure is made: the error comes through and the printer's count stays at 2.
  printer.next({ kind: 'http_500' });
  await expect(driver.printZReport()).rejects.toThrow('HTTP 500');
  expect(printer.memory.closures).toBe(2);
});

it('doesn’t connect to one that is off or out of service', async () => {
  // Only the states 4 and 6 count as in service, so 2 makes the connection fail; the adapter puts
  // the address in front of the message.
  printer.state.service = 2;
  await expect(newDriver()).rejects.toThrow(
    'Stampante Ditron non raggiungibile (127.0.0.1): Ditron non in servizio (stato=2)',
  );
  await printer.stop();
  await expect(newDriver()).rejects.toThrow(/refused/i);
});

it('says nothing to another printer in its place until somebody takes it for ours', async () => {
  const { port } = config;
  const asked = () => readNewPrinterCertificate(db, config.id);
  const putInPlace = async (serialNumber?: string) => {
    await printer.stop();
    printer = await startDitronPrinter({ port, serialNumber });
  };
  // Same port, other serial number: the new driver is turned away, and the one that was already
  // connected fails with `neverSent`. The empty list of batches shows that neither of them got a
  // command through.
  await putInPlace('72MU0099999');
  await expect(newDriver()).rejects.toThrow('certificato nuovo');
  await expect(driver.printReceipt(lunch())).rejects.toMatchObject({ neverSent: true });
  expect(printer.batches).toEqual([]);

  // The old one is back, and there is nothing left to ask.
  expect(asked()).not.toBeNull();
  // Without a serial number the simulated printer is the first one again. Connecting to it clears
  // the pending question without anybody answering it.
  await putInPlace();
  await newDriver();
  expect(asked()).toBeNull();

  await putInPlace('72MU0099999');
  await expect(newDriver()).rejects.toThrow('certificato nuovo');
  // Taking the pending certificate makes the other printer ours. From then on the first one is the
  // stranger, which the last two lines check.
  takePrinterCertificate(db, config.id, asked()!);
  expect(await (await newDriver()).printReceipt(lunch())).toMatchObject({ success: true });
  await putInPlace();
  await expect(newDriver()).rejects.toThrow('certificato nuovo');
});

it('leaves no receipt in doubt because the disk doesn’t say who the printer is', async () => {
  // With the disk refusing, the receipt must fail before it is sent. The next one gets number
  // 0001, so the failed attempt left nothing on the printer.
  disk.refuses = () => true;
  await expect(driver.printReceipt(lunch())).rejects.toMatchObject({ neverSent: true });
  disk.clear();
  expect(await driver.printReceipt(lunch())).toMatchObject({ success: true, fiscalNumber: '0001' });
});

describe('its health', () => {
  const CUTTER_OPEN = 1 << 10;
  const DEVICE_CLOSED = 1 << 21;
  // The order matters: healthDetail only returns what the latest queryHealth has left behind.
  const ask = async (adapter = driver) => [await adapter.queryHealth(), await adapter.healthDetail()];

  it.each<[flags: number, health: PrinterHealth, detail: string | null]>([
    [0, 'ok', null],
    [1 << 15, 'paper_low', null],
    [1 << 16, 'no_paper', null],
    [1 << 17, 'no_paper', 'coperchio aperto'],
    [CUTTER_OPEN, 'ok', 'taglierina aperta; non blocca finché stampa'],
  ])('with the flags %i is %s', async (flags, ...expected) => {
    // The flags are set before the driver is made, because the status is read while connecting.
    printer.state.flags = flags;
    expect(await ask(await newDriver())).toEqual(expected);
  });

  // An open cutter alone doesn't count. After a refusal it does, and a new driver for the same
  // printer still knows it. A reading without the flag wipes that memory, so the same flag later
  // is harmless again.
  it('counts a fault only once a document was refused with it, and then until it is gone', async () => {
    printer.state.flags = CUTTER_OPEN;
    const refused = await newDriver();
    printer.next({ kind: 'refused', text: '12' });
    expect(await refused.printReceipt(lunch())).toMatchObject({ success: false, error: 'ERRORE 12' });
    expect(await ask(refused)).toEqual(['out_of_service', 'taglierina aperta']);
    expect(await refused.documentAfterRefusal()).toEqual({ fate: 'unchanged', before: '00010000', after: '00010000' });
    expect(await ask(await newDriver())).toEqual(['out_of_service', 'taglierina aperta']);
    printer.state.flags = 0;
    expect(await ask(await newDriver())).toEqual(['ok', null]);
    printer.state.flags = CUTTER_OPEN;
    expect((await ask(await newDriver()))[0]).toBe('ok');
  });

  it('believes it the third time that it declares itself closed', async () => {
    // The count goes on across the three drivers because they share the printer's id. The first
    // two readings show up only in the detail.
    printer.state.flags = DEVICE_CLOSED;
    const closed = 'si dichiara chiusa («Device closed»)';
    expect(await ask(await newDriver())).toEqual(['ok', `${closed}, lettura 1 di 3`]);
    expect(await ask(await newDriver())).toEqual(['ok', `${closed}, lettura 2 di 3`]);
    expect(await ask(await newDriver())).toEqual(['out_of_service', closed]);
  });

  it('wants a closure only while the day is open, and when the till knows that it has been for too long', async () => {
    // Only closure number 1 counts as overdue, which separates the day before the closure from the
    // one after it.
    const isOverdue = vi.fn((zNumber: number) => zNumber === 1);
    now = new Date(2026, 2, 15, 20, 31);
    // The number is overdue here but no day is open, so no closure is wanted. After the receipt it
    // takes both the open day and the till's judgement: without `isOverdue` the health stays ok.
    expect(await driver.queryHealth(isOverdue)).toBe('ok');
    await driver.printReceipt(lunch());
    expect(await driver.queryHealth()).toBe('ok');
    expect(await driver.queryHealth(isOverdue)).toBe('needs_z_closure');
    await driver.printZReport();
    expect(await driver.queryHealth(isOverdue)).toBe('ok');
    // After the closure the driver asks about number 2, so it has read the printer's last document
    // again.
    expect(isOverdue).toHaveBeenLastCalledWith(2);
  });
});
