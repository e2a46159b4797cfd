/*
 * Judges whether a Custom printer can take a change of its settings, and puts accepted values into
 * the printer's form. changeRefusal picks the check by the kind of change; null means that nothing
 * stands against it, a string is the reason. The checks for VAT rates, headers and departments can
 * also be called on their own. customDateTime relies on a time that has already passed the
 * datetime check.
 */
import {
  EMPTY_HEADER,
  intInRange,
  invalidDateTime,
  isPrintableAscii,
  notAscii,
  ONLY_ON_EPSON,
  parseConfigDateTime,
  twoDigits,
} from '../readings/config-values';
import type { RtConfigChange } from '../readings/configuration';

// What every printer of this make takes as a setting, on the network or built in. A reason is what the manager reads.

export const VAT_SLOTS = 11;
export const HEADER_LINES = 9;
/**
 * In hundredths of a percent, so 9999 is 99.99%. It is also the largest rate that fits the four
 * digits of a stored slot.
 */
const VAT_BASIS_POINTS_MAX = 9999;
const HEADER_LINE_MAX_CHARS = 44;
const DEPARTMENT_MAX = 99;
const DEPARTMENT_DESCRIPTION_MAX_CHARS = 16;

/**
 * An `ereceipt` change is accepted by changeRefusal but isn't in this set.
 */
export const ON_CLOSED_DAY: ReadonlySet<RtConfigChange['kind']> = new Set([
  'datetime',
  'vat_rate',
  'department',
  'header',
]);

/**
 * Kinds without a case of their own end in the default and are refused, and so would a kind added
 * later.
 */
export function changeRefusal(change: RtConfigChange): string | null {
  switch (change.kind) {
    case 'datetime':
      return parseConfigDateTime(change.at) ? null : invalidDateTime(change.at);
    case 'vat_rate':
      return vatRateRefusal(change.index, change.vatBasisPoints);
    case 'department':
      return departmentRefusal(change.department, change.vatIndex, change.description);
    case 'header':
      return headerRefusal(change.lines);
    case 'ereceipt':
      return null;
    default:
      return ONLY_ON_EPSON;
  }
}

/**
 * Zero is tested before the range, because it gets a reason of its own. For slot 1, 2200 passes
 * and 10000 is refused as too high.
 */
export function vatRateRefusal(slot: number, basisPoints: number): string | null {
  if (!intInRange(slot, 1, VAT_SLOTS)) return `slot IVA ${slot}: Custom ha gli slot 1-11`;
  if (basisPoints === 0) {
    return 'aliquota zero: su Custom uno slot a zero è un’esenzione con il suo codice natura, e da qui non si programma';
  }
  return intInRange(basisPoints, 1, VAT_BASIS_POINTS_MAX)
    ? null
    : `aliquota ${basisPoints} bp: Custom accetta fino a 99,99%`;
}

/**
 * Stops at the first row that fails and names it counting from 1. A row of 44 characters passes,
 * one of 45 doesn't, and a single space counts as a filled row.
 */
export function headerRefusal(lines: readonly string[]): string | null {
  if (lines.length === 0) return EMPTY_HEADER;
  if (lines.length > HEADER_LINES) {
    return `${lines.length} righe d'intestazione: Custom ne accetta al massimo ${HEADER_LINES}`;
  }
  for (const [index, line] of lines.entries()) {
    const row = index + 1;
    if (line === '') return `riga ${row} vuota: Custom vuole da 1 a 44 caratteri (uno spazio va bene)`;
    if (line.length > HEADER_LINE_MAX_CHARS) return `riga ${row} di ${line.length} caratteri: Custom ne accetta 44`;
    if (!isPrintableAscii(line)) return notAscii(line);
  }
  return null;
}

/**
 * The lower bound of 1 on the length is what refuses an empty description.
 */
export function departmentRefusal(department: number, vatIndex: number, description: string): string | null {
  if (!intInRange(department, 1, DEPARTMENT_MAX)) return `reparto ${department}: Custom ha i reparti 1-99`;
  if (!intInRange(vatIndex, 1, VAT_SLOTS)) return `slot IVA ${vatIndex} del reparto: Custom ha gli slot 1-11`;
  if (!intInRange(description.length, 1, DEPARTMENT_DESCRIPTION_MAX_CHARS)) {
    return `descrizione del reparto di ${description.length} caratteri: Custom ne accetta da 1 a 16`;
  }
  return isPrintableAscii(description) ? null : notAscii(description);
}

/** All the rows of a printer's header: those without a line of their own are blanked. */
export const headerRows = (lines: readonly string[], count: number): string[] =>
  Array.from({ length: count }, (_, index) => lines[index] ?? ' ');

/** DDMMYYHHMM, from a time that can be set. */
export function customDateTime(at: string): string {
  // The assertion holds only for a time that parses; with another one the destructuring throws. 5
  // March 2026 at 20:30 becomes 0503262030.
  const { day, month, year, hour, minute } = parseConfigDateTime(at)!;
  return [day, month, year % 100, hour, minute].map(twoDigits).join('');
}
