import {
  EMPTY_HEADER,
  intInRange,
  invalidDateTime,
  isPrintableAscii,
  notAscii,
  parseConfigDateTime,
} from '../../readings/config-values';
import type { RtConfigChange } from '../../readings/configuration';
import { DEPARTMENTS, DESCRIPTION_WIDTH, HEADER_LINES, HEADER_WIDTH, VAT_GROUPS } from './limits';

type ChangeOf<Kind extends RtConfigChange['kind']> = Extract<RtConfigChange, { kind: Kind }>;

/** Why an Epson doesn't take a change, in the manager's words; null when it does. */
export function epsonRefusalOf(change: RtConfigChange): string | null {
  switch (change.kind) {
    case 'datetime':
      return parseConfigDateTime(change.at) ? null : invalidDateTime(change.at);
    case 'vat_rate':
      return vatRateRefusal(change);
    case 'department':
      return departmentRefusal(change);
    case 'header':
      return headerRefusal(change.lines);
    case 'paper_saving':
      return intInRange(change.level, 0, 2) ? null : `risparmio carta ${change.level}: Epson accetta 0, 1 o 2`;
    case 'auto_z':
      return /^([01]\d|2[0-3]):[0-5]\d$/.test(change.time) ? null : `ora «${change.time}»: serve HH:MM`;
    case 'ereceipt':
    case 'flag':
      return null;
  }
}

function vatRateRefusal({ index, vatBasisPoints }: ChangeOf<'vat_rate'>): string | null {
  if (!intInRange(index, 1, VAT_GROUPS)) return `gruppo IVA ${index}: Epson ha i gruppi 1-9`;
  return intInRange(vatBasisPoints, 0, 9999) ? null : `aliquota ${vatBasisPoints} bp: Epson accetta da 0,00 a 99,99%`;
}

function departmentRefusal({ department, vatIndex, description }: ChangeOf<'department'>): string | null {
  if (!intInRange(department, 1, DEPARTMENTS)) return `reparto ${department}: Epson ha i reparti 1-99`;
  if (!intInRange(vatIndex, 1, VAT_GROUPS)) {
    return `gruppo IVA ${vatIndex}: un reparto Epson punta a un'aliquota, gruppi 1-9`;
  }
  if (description.length > DESCRIPTION_WIDTH) {
    return `descrizione del reparto di ${description.length} caratteri: Epson ne accetta 20`;
  }
  return isPrintableAscii(description) ? null : notAscii(description);
}

function headerRefusal(lines: readonly string[]): string | null {
  if (lines.length === 0) return EMPTY_HEADER;
  if (lines.length > HEADER_LINES) {
    return `${lines.length} righe d'intestazione: Epson ne accetta al massimo 16`;
  }
  for (const [index, line] of lines.entries()) {
    if (line.length > HEADER_WIDTH) return `riga ${index + 1} di ${line.length} caratteri: Epson ne accetta 40`;
    if (!isPrintableAscii(line)) return notAscii(line);
  }
  return null;
}
