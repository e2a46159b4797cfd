import { drawDocument } from './draw-document';
import type { FiscalDocument, FiscalMemory } from './fiscal-memory';
import { PrinterError, REFUSED } from './printer-error';
import type { CommandElement, EpsonCommand } from './read-command';
import { readReceipt } from './read-receipt';

export interface PrinterState {
  paper: 'ok' | 'low' | 'out';
  outOfService: boolean;
  needsZClosure: boolean;
  drawerOpenings: number;
}

/** The printer behind its network interface. */
export interface PrinterBody {
  memory: FiscalMemory;
  state: PrinterState;
  show?: (paper: string[]) => void;
}

/** What an accepted command answers, by the names of its elements. */
export type Answer = Record<string, string | number>;
type Run = (printer: PrinterBody, element: CommandElement, elements: readonly CommandElement[]) => Answer;

const flag = (raised: boolean) => (raised ? '1' : '0');
const PAPER = { ok: '0', low: '2', out: '3' };

function printed({ memory, show }: PrinterBody, document: FiscalDocument): Answer {
  show?.(drawDocument(document, memory.serialNumber));
  const { date, number, zNumber, receipt } = document;
  return {
    fiscalReceiptNumber: number,
    fiscalReceiptAmount: (receipt.totalCents / 100).toFixed(2).replace('.', ','),
    fiscalReceiptDate: `${Number(date.slice(0, 2))}/${Number(date.slice(2, 4))}/${date.slice(4)}`,
    zRepNumber: zNumber,
    serialNumber: memory.serialNumber,
  };
}

const STATUS: Record<string, (printer: PrinterBody) => string> = {
  1074: ({ state }) => `${'0'.repeat(12)}${PAPER[state.paper]}0000`,
  1138: ({ state }) => `${'0'.repeat(8)}${flag(state.needsZClosure)}${'0'.repeat(35)}${flag(state.outOfService)}`,
};

const rtStatus = ({ day }: FiscalMemory): Answer => ({
  rtDailyOpen: flag(day.isOpen),
  rtFileToSend: 0,
  rtFileRejected: 0,
  rtExpiryCD: '20330101',
});

const DOCUMENTS: Record<string, Run> = {
  beginFiscalReceipt: (printer, _begin, elements) => printed(printer, printer.memory.issue(readReceipt(elements))),
  printRecMessage(printer, { attributes: { message = '', messageType } }) {
    const [, z, number, date, serialNumber] = /^VOID (\d{4}) (\d{4}) (\d{8}) (\S+)$/.exec(message) ?? [];
    if (!date || !serialNumber || messageType !== '4') throw new PrinterError(REFUSED.wrongValue);
    return printed(printer, printer.memory.void({ zNumber: Number(z), number: Number(number), date, serialNumber }));
  },
  printXReport: () => ({}),
  printZReport({ memory, state }) {
    memory.closures++;
    state.needsZClosure = false;
    return { zRepNumber: memory.closures };
  },
};

const COMMANDS: Record<string, Run> = {
  queryPrinterStatus: ({ memory }, { attributes }) =>
    attributes.statusType === '1' ? rtStatus(memory) : { cpuRel: '07.00' },
  openDrawer({ state }) {
    state.drawerOpenings++;
    return {};
  },
  directIO(printer, { attributes: { command = '' } }) {
    if (!Object.hasOwn(STATUS, command)) throw new PrinterError(REFUSED.unknownCommand);
    return { responseCommand: command, responseData: STATUS[command]!(printer) };
  },
};

const KINDS: Record<string, Record<string, Run>> = {
  printerFiscalReceipt: DOCUMENTS,
  printerFiscalReport: DOCUMENTS,
  printerCommand: COMMANDS,
};

export const isDocument = ({ kind }: EpsonCommand): boolean => KINDS[kind] === DOCUMENTS;

export function runCommand(printer: PrinterBody, command: EpsonCommand): Answer {
  const [first] = command.elements;
  const run = first && KINDS[command.kind]?.[first.name];
  if (!run) throw new PrinterError(REFUSED.unknownCommand);
  if (isDocument(command)) mustBeReady(printer.state, first.name);
  return run(printer, first, command.elements);
}

function mustBeReady({ paper, outOfService, needsZClosure }: PrinterState, document: string): void {
  if (outOfService || paper === 'out') throw new PrinterError(REFUSED.offline);
  if (needsZClosure && document !== 'printZReport') throw new PrinterError(REFUSED.notNow);
}
