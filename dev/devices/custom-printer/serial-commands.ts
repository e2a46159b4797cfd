/*
 * Maps each serial command to what it does and what it answers. A row's pattern cuts out the
 * fields and hands them as strings to its Run, which works on the shared SerialPrinter; a Run
 * without a result answers the bare code. Receipt lines gather in printer.open, and close alone
 * turns them into a document in the fiscal memory. Refusals are thrown as PrinterError, which the
 * caller turns into an error answer.
 */
import { digits } from '../digits';
import { drawDocument } from '../fiscal-printer/draw-document';
import type { FiscalDocument, FiscalMemory, VoidedNumbers } from '../fiscal-printer/fiscal-memory';
import { REFUSED } from '../fiscal-printer/printer-error';
import { must, OpenReceipt } from './open-receipt';
import { clockDigits, vatRecord, type PrinterSettings } from './printer-settings';

export interface SerialPrinter {
  memory: FiscalMemory;
  settings: PrinterSettings;
  state: {
    paper: 'ok' | 'out';
    silent: boolean;
    cuts: number;
    /** What it answers to a new time before it takes it. */
    clockDoubts: string[];
  };
  /**
   * Null between documents. The first receipt command puts an OpenReceipt here, and an accepted
   * void its numbers; close or 71010 sets it back to null.
   */
  open: OpenReceipt | { voids: VoidedNumbers } | 'cancelled' | null;
  draftHeader: string[];
  now: () => number;
  show?: (paper: string[]) => void;
}

/** Answers what follows the code. */
type Run = (printer: SerialPrinter, ...fields: string[]) => string | void;

function receiptOf(printer: SerialPrinter): OpenReceipt {
  // A pending void or a cancelled receipt isn't null, so it stays and the next line refuses the
  // command.
  printer.open ??= new OpenReceipt();
  must(printer.open instanceof OpenReceipt, REFUSED.sequence);
  return printer.open;
}

/** A text comes behind its length. */
function textIn(field: string): string {
  const text = field.slice(2);
  // 05LATTE gives LATTE, 04LATTE is refused. The patterns match texts greedily, so this also
  // checks that the digits behind were split off in the right place.
  must(Number(field.slice(0, 2)) === text.length);
  return text;
}

function close(printer: SerialPrinter): void {
  const { open, memory, state } = printer;
  must(open !== null, REFUSED.sequence);
  // Checked before the memory is touched: with the paper out nothing is recorded, and the document
  // stays open for another try.
  must(state.paper === 'ok', REFUSED.offline);
  const finish = (document: FiscalDocument) => printer.show?.(drawDocument(document, memory.serialNumber));
  if (open instanceof OpenReceipt) finish(memory.issue(open.close()));
  else if (open !== 'cancelled') finish(memory.void(open.voids));
  printer.open = null;
}

/** "8" only asks. */
const voidDocument: Run = (printer, z, number, date, mode) => {
  const { memory } = printer;
  const { serialNumber } = memory;
  // 050326 becomes 05032026, the form that the memory's dates are compared in.
  const day = `${date!.slice(0, 4)}20${date!.slice(4)}`;
  const voids = { zNumber: Number(z), number: Number(number), date: day, serialNumber };
  const original = memory.documents.find(
    (document) => document.zNumber === voids.zNumber && document.number === voids.number && document.date === day,
  );
  if (!original) return '0';
  if (original.kind === 'void' || original.voided) return '2';
  // Mode 1 only leaves the void pending; close carries it out.
  if (mode === '1') printer.open = { voids };
  return '1';
};

function lastDocument({ memory }: SerialPrinter): string {
  const { date, number, receipt } = memory.documents.at(-1)!;
  // The century is cut out of the date, so 05032026 goes out as 050326.
  return `${date.slice(0, 4)}${date.slice(6)}0000${digits(number, 4)}${digits(receipt.totalCents, 9)}`;
}

function dailyCounters({ memory: { day } }: SerialPrinter): string {
  const receipts = day.documents.filter(({ kind }) => kind === 'receipt').length;
  const voids = day.documents.length - receipts;
  // Each count trails its own run of zeros: 3 receipts give 0003 and then nine zeros.
  const counter = (count: number, gap: number) => digits(count, 4) + '0'.repeat(gap);
  return counter(receipts, 9) + counter(voids, 9) + counter(0, 22) + counter(0, 9) + counter(0, 0);
}

const dailyTotals: Run = ({ memory: { day } }) => {
  const receipts = day.documents.filter(({ kind }) => kind === 'receipt');
  return `${digits(receipts.length, 4)}${digits(day.totalCents, 9)}0000`;
};

/**
 * Voids are left out of the sum, not subtracted from it.
 */
const grandTotal: Run = ({ memory }) =>
  digits(
    memory.documents.reduce((sum, { kind, receipt }) => sum + (kind === 'receipt' ? receipt.totalCents : 0), 0),
    10,
  );

/**
 * The caller takes the first row that fits. Numbers have fixed widths and a text brings its own
 * length: 33011, 000001500, 001, 05LATTE, 000000250 and 00, joined together, sell 1500 thousandths
 * of LATTE in department 1 at 250 cents.
 */
export const COMMANDS: readonly (readonly [RegExp, Run])[] = [
  [/^1013$/, () => 'FUSION 1.07  '],
  [/^1008$/, ({ memory }) => memory.serialNumber],
  [/^1001$/, ({ now }) => clockDigits(now()).slice(0, 10)],
  [/^1017$/, lastDocument],
  [/^1104$/, ({ memory }) => digits(memory.closures, 4)],
  [/^1004$/, dailyTotals],
  [/^1105$/, grandTotal],
  [/^1115$/, dailyCounters],
  [/^15140$/, () => '000000003'],
  [/^1529$/, () => '00150627'],
  [/^1023$/, ({ settings }) => digits(settings.vatSlots.length, 2)],

  [/^3019(\d\d.*)$/, (printer, code) => receiptOf(printer).play(textIn(code!))],
  [/^3010B(\d\d.*)$/, (printer, id) => receiptOf(printer).name(textIn(id!))],
  [
    /^33011(\d{9})(\d{3})(\d\d.*)(\d{9})00$/,
    (printer, thousandths, department, description, price) =>
      receiptOf(printer).sell({
        thousandths: Number(thousandths),
        department: Number(department),
        description: textIn(description!),
        unitPriceCents: Number(price),
      }),
  ],
  [
    /^330130{9}(\d{3})(\d\d.*)(\d{9})00$/,
    (printer, department, description, amount) =>
      receiptOf(printer).takeOff(textIn(description!), Number(amount), Number(department)),
  ],
  [
    /^3007(\d\d)0[01](\d\d.*)(\d{9})$/,
    (printer, type, description, amount) =>
      receiptOf(printer).pay({
        type: Number(type),
        description: textIn(description!),
        amountCents: Number(amount),
      }),
  ],
  [
    /^330180000000000010000000000000$/,
    (printer) => {
      must(printer.open !== null, REFUSED.sequence);
      // Stays until 3011 ends it without issuing a document, or 71010 clears it; sales are refused
      // meanwhile.
      printer.open = 'cancelled';
    },
  ],
  [/^3011$/, close],
  [/^3013$/, ({ state }) => void state.cuts++],
  [/^7101A(\d{4})(\d{4})(\d{6})([18])$/, voidDocument],
  [/^71010$/, (printer) => void (printer.open = null)],
  [/^2003$/, () => ''],
  [/^20020$/, ({ memory }) => void memory.closures++],

  [/^7112(\d\d)$/, ({ settings }, slot) => vatRecord(settings, Number(slot))],
  [
    /^7113(\d\d)(\d{4})(.)(\d\d.*)$/,
    ({ settings }, slot, rate, exemptCode, description) => {
      const current = settings.vatSlots[Number(slot) - 1]!;
      // The slot's other facts are overwritten as well.
      Object.assign(current, { vatBasisPoints: Number(rate), exemptCode, description: textIn(description!) });
    },
  ],
  [
    /^7009(\d\d)(\d\d.*)00000(\d\d)$/,
    ({ settings }, department, description, vatIndex) =>
      void settings.departments.set(Number(department), {
        description: textIn(description!),
        vatIndex: Number(vatIndex),
      }),
  ],
  [/^6302(\d)1(\d\d.*)$/, (printer, row, text) => void (printer.draftHeader[Number(row) - 1] = textIn(text!))],
  [
    /^6303([01])$/,
    (printer, save) => {
      if (save === '1') printer.settings.headerRows = printer.draftHeader;
      // The old array may now be the saved header, and later rows would otherwise write into it.
      printer.draftHeader = [];
    },
  ],
  [
    /^2001(\d{10})$/,
    ({ settings, state }, dateTime) => {
      // Each attempt uses up one doubt: with a single one queued, the first command answers it and
      // leaves the clock alone, the second sets the clock and answers 0.
      const doubt = state.clockDoubts.shift();
      if (doubt === undefined) settings.clockSetTo = dateTime!;
      return doubt ?? '0';
    },
  ],
];
