/*
 * Holds the settings that commands may change while the printer runs, and writes the clock and a
 * VAT slot in the printer's fixed-width form. factorySettings builds fresh objects at each call,
 * so one printer's changes in place don't reach another's.
 */
import { digits } from '../digits';

const ROME = new Intl.DateTimeFormat('it-IT', {
  timeZone: 'Europe/Rome',
  day: '2-digit',
  month: '2-digit',
  year: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
});

/** DDMMYYHHMMSS where the printer stands. */
export const clockDigits = (instant: number): string => ROME.format(instant).replace(/\D/g, '');

export interface VatSlot {
  vatBasisPoints: number;
  exemptCode: string;
  programmable: boolean;
  description: string;
}

/**
 * Fills the first four slots; the seven after them get rate 0 and exempt codes 1 to 7.
 */
const RATES = [2200, 1000, 400, 500];

/** What a technician or the back office sets, apart from the sealed memory. */
export const factorySettings = () => ({
  vatSlots: Array.from({ length: 11 }, (_, index): VatSlot => ({
    vatBasisPoints: RATES[index] ?? 0,
    exemptCode: index < RATES.length ? '0' : String(index - RATES.length + 1),
    programmable: index < RATES.length,
    description: index < RATES.length ? `IVA ${index + 1}` : 'ESENTE',
  })),
  headerRows: ['Trattoria La Mora', 'Via Roma 1', 'Torino', ' ', ' ', ' '],
  departments: new Map<number, { description: string; vatIndex: number }>(),
  /** The last time it was set to. */
  clockSetTo: null as string | null,
});

export type PrinterSettings = ReturnType<typeof factorySettings>;

/**
 * Slots count from 1. With factory settings slot 1 gives 01220001IVA 1, and slot 5, the first
 * exempt one, 05000010ESENTE.
 */
export function vatRecord({ vatSlots }: PrinterSettings, index: number): string {
  const { vatBasisPoints, exemptCode, programmable, description } = vatSlots[index - 1]!;
  return `${digits(index, 2)}${digits(vatBasisPoints, 4)}${exemptCode}${programmable ? 1 : 0}${description}`;
}
