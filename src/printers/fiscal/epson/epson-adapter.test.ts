/*
 * Runs EpsonAdapter against a simulated fiscal printer and checks both sides: what the driver
 * returns, and what the printer holds in memory or state afterwards. Before a test a new printer
 * starts with a fixed clock, its port goes into the configuration and the driver connects. The
 * receipts come from one builder whose sums agree, so a test changes just the part it is about.
 * The last group also replaces the line's post, to give answers too short for the health columns.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  startFiscalPrinter,
  type FiscalFault,
  type FiscalPrinter,
} from '../../../../dev/devices/fiscal-printer/fiscal-printer';
import { networkPrinter } from '../config-fixture';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { FiscalPrinterConfig } from '../printer-config';
import { EpsonAdapter } from './epson-adapter';
import { EpsonLine } from './epson-line';

let printer: FiscalPrinter;
let config: FiscalPrinterConfig;
let driver: EpsonAdapter;

// The port is known once the printer has started, so the configuration comes second. The fixed
// clock is where the fiscal date 05032026 in the expectations comes from.
beforeEach(async () => {
  printer = await startFiscalPrinter({ now: () => Date.parse('2026-03-05T20:30:00+01:00') });
  config = networkPrinter({ vendor: 'epson', port: printer.port, autoOpenDrawer: true });
  driver = new EpsonAdapter();
  await driver.connect(config);
});
afterEach(() => printer.stop());

/**
 * 2 × 1450 is 2900 and 0.25 × 2200 is 550; less the discount of 150 that makes 3300, the amount
 * paid. Whoever changes a price, a quantity or the discount must change the payment too, or the
 * printer refuses the receipt.
 */
const dinner = (changes: Partial<ReceiptDocument> = {}): ReceiptDocument => ({
  operator: '1',
  customerFiscalId: null,
  lotteryCode: null,
  items: [
    {
      description: 'Spaghetti «alle vongole» & pomodorini <freschi>',
      quantity: 2,
      unitPriceCents: 1450,
      department: 2,
    },
    { description: 'Barbera\u000b"La Mora"', quantity: 0.25, unitPriceCents: 2200, department: 1 },
  ],
  discounts: [{ description: 'Sconto\uffffsoci', amountCents: 150, parts: [] }],
  payment: { kind: 'cash', description: 'Contanti', amountCents: 3300 },
  ...changes,
});

it('prints a receipt, opens the drawer for cash and brings back the numbers', async () => {
  expect(await driver.printReceipt(dinner({ lotteryCode: 'ABCD1234' }))).toEqual({
    success: true,
    fiscalNumber: '1',
    zRepNumber: '1',
    fiscalDate: '05032026',
    printerSerialNumber: '99MEY012345',
    amountCents: 3300,
    at: expect.any(String),
  });
  // The printer holds the first description without its bracketed end, and a space where the
  // vertical tab and U+FFFF stood.
  expect(printer.memory.documents).toMatchObject([
    {
      receipt: {
        items: [
          { description: 'Spaghetti «alle vongole» & pomodorini ', amountCents: 2900 },
          { description: 'Barbera "La Mora"', amountCents: 550 },
        ],
        discounts: [{ description: 'Sconto soci', amountCents: 150 }],
        lotteryCode: 'ABCD1234',
        payment: { type: 0, amountCents: 3300 },
        totalCents: 3300,
      },
    },
  ]);
  expect(printer.state.drawerOpenings).toBe(1);

  const payment = { kind: 'invoice_to_follow', description: 'Fattura a seguire', amountCents: 3300 } as const;
  await driver.printReceipt(dinner({ payment, customerFiscalId: { type: 'fiscalCode', value: 'RSSMRA80A01H501U' } }));
  expect(printer.memory.documents[1]!.receipt).toMatchObject({
    customerFiscalId: 'RSSMRA80A01H501U',
    payment: { type: 5 },
  });
  expect(printer.state.drawerOpenings).toBe(1);
});

it('brings back why the printer refuses a receipt', async () => {
  // One cent short of what items and discount come to.
  const payment = { ...dinner().payment, amountCents: 3299 };
  expect(await driver.printReceipt(dinner({ payment }))).toMatchObject({
    success: false,
    error: 'Errore stampante (status: 13): valore errato',
  });
  expect([printer.memory.documents.length, printer.state.drawerOpenings]).toEqual([0, 0]);
});

// Taken for a refusal, any of these would send the receipt again.
it.each<{ fault: FiscalFault['kind']; says: string; printed: number }>([
  { fault: 'silent', says: 'nessuna risposta entro 3000 ms', printed: 0 },
  { fault: 'cut', says: 'risposta della RT incompleta', printed: 1 },
  { fault: 'blank', says: 'risposta della RT incompleta', printed: 1 },
  { fault: 'half', says: 'risposta della RT incompleta', printed: 1 },
])('leaves open what became of a receipt when the answer is $fault', async ({ fault, says, printed }) => {
  // With "silent" nothing was printed; with the other three the receipt is in memory although its
  // answer is unusable. The driver rejects in both cases with neverSent false.
  printer.next({ kind: fault } as FiscalFault);
  await expect(driver.printReceipt(dinner())).rejects.toMatchObject({ message: says, neverSent: false });
  expect(printer.memory.documents).toHaveLength(printed);
});

it('knows that a receipt for which there was no connection is not on paper', async () => {
  await printer.stop();
  await expect(driver.printReceipt(dinner())).rejects.toMatchObject({ neverSent: true });
  await expect(new EpsonAdapter().connect(config)).rejects.toThrow(/^Stampante non raggiungibile \(127\.0\.0\.1\): /);
});

it('voids a receipt once, and closes the day', async () => {
  await driver.printReceipt(dinner());
  const receipt = {
    fiscalNumber: '0001',
    zRepNumber: '0001',
    fiscalDate: '05032026',
    printerSerialNumber: '99MEY012345',
  };
  expect(await driver.printVoid(receipt)).toMatchObject({ success: true, fiscalNumber: '2' });
  // A void doesn't lower the day's total: the 3300 stay, and the same sum stands beside them as
  // voided.
  expect(printer.memory.day).toMatchObject({ totalCents: 3300, voidCents: 3300 });
  // The queue knows a void that was already out by this number.
  expect(await driver.printVoid(receipt)).toMatchObject({
    success: false,
    error: expect.stringContaining('(status: 39)'),
  });

  const write = async () => ({ ok: true }) as const;
  // While the day is open the write's own result doesn't come back; after the Z report the same
  // call gets through.
  expect(await driver.afterClosedDay(write)).toEqual({ ok: false, code: 'day_open' });
  expect(await driver.printZReport()).toMatchObject({ success: true, zRepNumber: '1' });
  expect(await driver.afterClosedDay(write)).toEqual({ ok: true });
});

describe('its health', () => {
  it('is what the printer says', async () => {
    expect(await driver.queryHealth()).toBe('ok');
    // The states pile up from here without a reset, so the answers also show which one wins: the
    // closure over low paper, missing paper over the closure, out of service over the rest.
    printer.state.paper = 'low';
    expect(await driver.queryHealth()).toBe('paper_low');
    printer.state.needsZClosure = true;
    expect(await driver.queryHealth()).toBe('needs_z_closure');
    printer.state.paper = 'out';
    expect(await driver.queryHealth()).toBe('no_paper');
    printer.state.outOfService = true;
    expect(await driver.queryHealth()).toBe('out_of_service');
  });

  it('may be half told before a document, but not after it', async () => {
    const post = vi.spyOn(EpsonLine.prototype, 'post');
    // Column 8 of the 1138 answer, counted from 0, is the 1 that asks for a closure; other
    // commands get no responseData. The driver has already connected through the real post.
    const sayShortly = () =>
      post.mockImplementation(async (command) =>
        command.includes('1138') ? '<responseData>0000000010</responseData>' : '<response success="true"/>',
      );
    sayShortly();
    expect(await driver.queryHealth()).toBe('needs_z_closure');
    // The X report counts as a document sent, so the empty 1074 answer accepted a moment ago is
    // now an error.
    await driver.printXReport();
    await expect(driver.queryHealth()).rejects.toThrow('stato stampante (1074) senza il campo di stato: «»');
    post.mockRestore();
  });
});
