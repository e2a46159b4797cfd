import { digits } from '../digits';
import type { FiscalDocument } from './fiscal-memory';
import type { PrinterBody } from './printer-body';
import { PrinterError, REFUSED } from './printer-error';
import { readHeader, readOption, writeDepartment, writeHeader, writeOption, writeVatRate } from './rt-settings';

/** Public addresses of digital documents. */
export const ERECEIPTS = 'https://ereceipt.test/';

type Answer = (printer: PrinterBody, data: string) => string;

const flag = (raised: boolean) => (raised ? '1' : '0');
const PAPER = { ok: '0', low: '2', out: '3' };

/** A text of which only some columns say something. */
const columns = (length: number, values: Record<number, string>): string =>
  Object.entries(values).reduce(
    (text, [at, value]) => text.slice(0, Number(at)) + value + text.slice(Number(at) + value.length),
    '0'.repeat(length),
  );

const DAILY: Record<string, (day: PrinterBody['memory']['day']) => number> = {
  2400: ({ documents }) => documents.length,
  2800: ({ totalCents }) => totalCents,
  3600: () => 0,
  3700: ({ voidCents }) => voidCents,
};

function dailyCounter({ memory: { day } }: PrinterBody, data: string): string {
  const count = DAILY[data];
  if (!count) throw new PrinterError(REFUSED.unknownCommand);
  // There is no day to count before its first document.
  if (!day.isOpen) throw new PrinterError(REFUSED.notNow);
  return columns(24, { 0: data, 14: '+', 15: digits(count(day), 9) });
}

function ereceiptOf({ memory }: PrinterBody, data: string): string {
  const document = memory.documents.find(
    ({ zNumber, number, date }) =>
      data.slice(8, 22) === digits(zNumber, 4) + digits(number, 4) + date.slice(0, 4) + date.slice(6),
  );
  const { outcome, code, id }: Pick<FiscalDocument, 'outcome' | 'code' | 'id'> = document ?? {
    outcome: '05',
    code: '',
    id: '',
  };
  const link = outcome === '00' ? ERECEIPTS : '';
  return columns(454, { 22: outcome, 24: code.padEnd(5), 29: '05', 159: id.padEnd(40), 199: link.padEnd(255) });
}

const READS: Record<string, Answer> = {
  1074: ({ state }) => columns(17, { 12: PAPER[state.paper] }),
  1138: ({ state }) => columns(45, { 8: flag(state.needsZClosure), 44: flag(state.outOfService) }),
  1070: ({ memory }) => `01${digits(memory.day.documents.length + 1, 4)}0`,
  2050: dailyCounter,
  2052: ({ memory }) => digits(memory.grandTotalCents, 14) + digits(memory.closures, 4),
  1131: ({ memory, settings }) => {
    const countOf = (wanted: string) => memory.documents.filter(({ outcome }) => outcome === wanted).length;
    return columns(36, { 22: digits(countOf('01'), 4), 30: digits(countOf('03'), 4), 34: settings.ereceiptMode });
  },
  4202({ settings }, data) {
    const record = settings.departments[Number(data) - 1];
    if (!record) throw new PrinterError(REFUSED.missing);
    return record;
  },
  4205: ({ settings }, data) => data + digits(settings.vatRates[Number(data) - 1] ?? 0, 4),
  3216: ({ settings }, data) => readHeader(settings, data),
  1333: ({ settings }, data) => `${data}${settings.ereceiptMode}01`,
  4234: ({ settings }, data) => `${data}00${flag(settings.savesZReport)}`.padEnd(70),
  4215: ({ settings }, data) => readOption(settings, data),
  4214: ({ settings }, data) => readOption(settings, data),
  9213: ({ settings }) => settings.autoZ,
  9226: ereceiptOf,
};

type Write = (settings: PrinterBody['settings'], data: string) => void;

const ON_CLOSED_DAY: Record<string, Write> = { 4005: writeVatRate, 4002: writeDepartment, 3016: writeHeader };

const WRITES: Record<string, Write> = {
  1133: (settings, data) => void (settings.ereceiptMode = data.slice(2, 4)),
  4034: (settings, data) => void (settings.savesZReport = data[6] === '1'),
  4015: writeOption,
  4014: writeOption,
  9013: (settings, data) => void (settings.autoZ = data),
};

/** The printer's commands by number. Answers the data that a read brings back. */
export function runDirectIo(printer: PrinterBody, command: string, data: string): string {
  if (Object.hasOwn(READS, command)) return READS[command]!(printer, data);
  if (command === '4034' && data.startsWith('0198')) {
    printer.restart();
    return '';
  }
  const write = WRITES[command] ?? ON_CLOSED_DAY[command];
  if (!write) throw new PrinterError(REFUSED.unknownCommand);
  if (Object.hasOwn(ON_CLOSED_DAY, command) && printer.memory.day.isOpen) throw new PrinterError(REFUSED.notNow);
  write(printer.settings, data);
  return '';
}
