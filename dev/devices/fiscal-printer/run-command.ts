/*
 * Carries out one command on a printer and gives back the fields of its answer. The kind picks a
 * table and the first element's name picks the handler in it; documents must also find the printer
 * ready. Refusals travel as PrinterError, past every handler, to whoever called.
 */
import { runDirectIo } from './direct-io';
import { drawDocument } from './draw-document';
import type { FiscalDocument, FiscalMemory } from './fiscal-memory';
import type { PrinterBody, PrinterState } from './printer-body';
import { PrinterError, REFUSED } from './printer-error';
import type { CommandElement, EpsonCommand } from './read-command';
import { readReceipt } from './read-receipt';

/** What an accepted command answers, by the names of its elements. */
export type Answer = Record<string, string | number>;
/**
 * Gets the first element and also the whole list, which only a fiscal receipt needs.
 */
type Run = (printer: PrinterBody, element: CommandElement, elements: readonly CommandElement[]) => Answer;

const flag = (raised: boolean) => (raised ? '1' : '0');

function printed({ memory, settings, show }: PrinterBody, document: FiscalDocument): Answer {
  // Set before drawing, since drawDocument is handed this same object.
  if (settings.ereceiptMode !== '00') document.outcome = '00';
  show?.(drawDocument(document, memory.serialNumber));
  // The date is day, month and year without separators: "05032031" is answered as "5/3/2031", and
  // a total of 1250 cents as "12,50".
  const { date, number, zNumber, receipt } = document;
  return {
    fiscalReceiptNumber: number,
    fiscalReceiptAmount: (receipt.totalCents / 100).toFixed(2).replace('.', ','),
    fiscalReceiptDate: `${Number(date.slice(0, 2))}/${Number(date.slice(2, 4))}/${date.slice(4)}`,
    zRepNumber: zNumber,
    serialNumber: memory.serialNumber,
  };
}

const rtStatus = ({ day }: FiscalMemory): Answer => ({
  rtDailyOpen: flag(day.isOpen),
  rtFileToSend: 0,
  rtFileRejected: 0,
  rtExpiryCD: '20330101',
});

const DOCUMENTS: Record<string, Run> = {
  beginFiscalReceipt(printer, _begin, elements) {
    // Reading and the lottery check both come before issue(), so a refused receipt never reaches
    // the memory.
    const receipt = readReceipt(elements);
    if (printer.state.refusesLottery && receipt.lotteryCode !== null) throw new PrinterError(REFUSED.notActivated);
    return printed(printer, printer.memory.issue(receipt));
  },
  printRecMessage(printer, { attributes: { message = '', messageType } }) {
    // "VOID 0012 0034 05032031 ABC" asks for document 34 of closure 12. Without a match nothing is
    // destructured, and the missing date leads to the refusal.
    const [, z, number, date, serialNumber] = /^VOID (\d{4}) (\d{4}) (\d{8}) (\S+)$/.exec(message) ?? [];
    if (!date || !serialNumber || messageType !== '4') throw new PrinterError(REFUSED.wrongValue);
    return printed(printer, printer.memory.void({ zNumber: Number(z), number: Number(number), date, serialNumber }));
  },
  printXReport: () => ({}),
  printZReport({ memory, state }) {
    state.needsZClosure = false;
    return { zRepNumber: memory.close() };
  },
};

/** Year, month, day, hour and minute where the printer stands. */
const partsOf = (instant: number) =>
  new Date(instant).toLocaleString('sv-SE', { timeZone: 'Europe/Rome' }).split(/\D/).slice(0, 5);

const COMMANDS: Record<string, Run> = {
  queryPrinterStatus: ({ memory }, { attributes }) =>
    attributes.statusType === '1' ? rtStatus(memory) : { cpuRel: '07.00' },
  openDrawer({ state }) {
    state.drawerOpenings++;
    return {};
  },
  getSerialNumber: ({ memory }) => ({ serialNumber: memory.serialNumber }),
  getDate({ memory, settings }) {
    const [year, month, day, hour, minute] = partsOf(memory.now() + settings.clockOffsetMs);
    return { day: day!, month: month!, year: year!, hour: hour!, minute: minute! };
  },
  setDate({ memory, settings }, { attributes: { year, month, day, hour, minute } }) {
    // The clock stays as it is while a day is open.
    if (memory.day.isOpen) throw new PrinterError(REFUSED.notNow);
    const wanted = Date.parse(`${year}-${month}-${day}T${hour}:${minute}Z`);
    const [nowYear, nowMonth, nowDay, nowHour, nowMinute] = partsOf(memory.now());
    // Both times are read as if they were UTC, so the zone drops out and whole minutes remain:
    // 12:05 wanted at 12:00 gives 300000. The present time is taken without the old offset, so
    // setting the clock twice doesn't add up.
    settings.clockOffsetMs = wanted - Date.parse(`${nowYear}-${nowMonth}-${nowDay}T${nowHour}:${nowMinute}Z`);
    return {};
  },
  directIO: (printer, { attributes: { command = '', data = '' } }) => ({
    responseCommand: command,
    responseData: runDirectIo(printer, command, data),
  }),
};

const KINDS: Record<string, Record<string, Run>> = {
  printerFiscalReceipt: DOCUMENTS,
  printerFiscalReport: DOCUMENTS,
  printerCommand: COMMANDS,
};

/**
 * Compares the table itself, not its contents: a kind given a copy of DOCUMENTS would skip the
 * readiness check.
 */
export const isDocument = ({ kind }: EpsonCommand): boolean => KINDS[kind] === DOCUMENTS;

export function runCommand(printer: PrinterBody, command: EpsonCommand): Answer {
  const [first] = command.elements;
  const run = first && KINDS[command.kind]?.[first.name];
  if (!run) throw new PrinterError(REFUSED.unknownCommand);
  // Only documents wait for this; the drawer opens and the status is answered even without paper.
  if (isDocument(command)) mustBeReady(printer.state, first.name);
  return run(printer, first, command.elements);
}

function mustBeReady({ paper, outOfService, needsZClosure }: PrinterState, document: string): void {
  if (outOfService || paper === 'out') throw new PrinterError(REFUSED.offline);
  // The Z report has to pass, as it is what clears needsZClosure. Low paper stops nothing.
  if (needsZClosure && document !== 'printZReport') throw new PrinterError(REFUSED.notNow);
}
