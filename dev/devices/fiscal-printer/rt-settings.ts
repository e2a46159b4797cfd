import { digits } from '../digits';
import { PrinterError, REFUSED } from './printer-error';

/** 72 columns, of which a till changes the name and the VAT group. */
const departmentRecord = (number: number, name: string, vatGroup: number) =>
  `${digits(number, 2)}${name.padEnd(20)}${'9'.repeat(27)}0${digits(vatGroup, 2)}${'9'.repeat(9)}0000  00000`;

const SOLD = ['Bar', 'Cucina', 'Pane e latte', 'Esente'];

export type RtSettings = ReturnType<typeof factorySettings>;

/** What is programmed into a printer when it arrives. */
export const factorySettings = () => ({
  /** Basis points of the VAT groups from 1 on. */
  vatRates: [2200, 1000, 400, 500, 0, 0, 0, 0, 0],
  departments: Array.from({ length: 10 }, (_, index) =>
    departmentRecord(index + 1, SOLD[index] ?? `Reparto ${index + 1}`, index < 3 ? index + 1 : 10),
  ),
  header: ['TRATTORIA DA PROVA', 'Via Roma 1', 'P.IVA 01234567897'],
  /** Lines written since the header was last closed. */
  nextHeader: [] as string[],
  /** "00" is paper. */
  ereceiptMode: '00',
  savesZReport: false,
  paperSaving: '000',
  xBeforeZ: '0',
  localPdfCopy: '0',
  autoZ: '012330',
  /** How far the printer's clock is from the right time. */
  clockOffsetMs: 0,
});

/** The settings that are switched under a number of their own. */
const OPTIONS: Record<string, 'paperSaving' | 'xBeforeZ' | 'localPdfCopy'> = {
  18: 'paperSaving',
  53: 'xBeforeZ',
  69: 'localPdfCopy',
};

function optionAt(data: string) {
  const option = OPTIONS[data.slice(0, 2)];
  if (!option) throw new PrinterError(REFUSED.unknownCommand);
  return option;
}

export const readOption = (settings: RtSettings, data: string): string => data.slice(0, 2) + settings[optionAt(data)];

export function writeOption(settings: RtSettings, data: string): void {
  settings[optionAt(data)] = data.slice(2);
}

export function writeVatRate({ vatRates }: RtSettings, data: string): void {
  const index = Number(data.slice(0, 2)) - 1;
  const rate = Number(data.slice(2));
  const isTaken = rate !== 0 && vatRates.some((other, at) => at !== index && other === rate);
  if (isTaken || !(index in vatRates)) throw new PrinterError(REFUSED.wrongValue);
  vatRates[index] = rate;
}

export function writeDepartment({ departments }: RtSettings, data: string): void {
  const index = Number(data.slice(0, 2)) - 1;
  if (data.length !== 72 || !(index in departments)) throw new PrinterError(REFUSED.wrongValue);
  departments[index] = data;
}

const HEADER_LINES = 9;

/** Lines count only once the header is closed with "99". */
export function writeHeader(settings: RtSettings, data: string): void {
  const number = Number(data.slice(0, 2));
  if (data.length !== 42 || (number > HEADER_LINES && number !== 99)) throw new PrinterError(REFUSED.wrongValue);
  if (number !== 99) {
    settings.nextHeader[number - 1] = data.slice(2).trimEnd();
    return;
  }
  settings.header = settings.nextHeader;
  settings.nextHeader = [];
}

export function readHeader({ header }: RtSettings, data: string): string {
  if (Number(data) > HEADER_LINES) throw new PrinterError(REFUSED.missing);
  return data + (header[Number(data) - 1] ?? '').padEnd(40);
}
