import { CONFIG_OK, printerError } from '../../readings/config-results';
import { parseConfigDateTime, twoDigits } from '../../readings/config-values';
import type { ConfigResult, RtConfigChange, RtSwitchFlag } from '../../readings/configuration';
import { isAccepted, refusalCodeOf, refusalOf, responseDataOf } from '../answer';
import { directIo, setDate } from '../commands';
import { SHORT_BUDGET_MS, type EpsonLine } from '../epson-line';
import { DESCRIPTION_WIDTH, HEADER_WIDTH } from './limits';

export const ON_CLOSED_DAY: ReadonlySet<RtConfigChange['kind']> = new Set([
  'datetime',
  'vat_rate',
  'department',
  'header',
]);

const bit = (on: boolean) => (on ? '1' : '0');

const FLAGS: Record<RtSwitchFlag, (on: boolean) => [code: string, data: string]> = {
  receipt_json: (on) => ['4034', `090100${bit(on)}`.padEnd(70)],
  x_before_z: (on) => ['4014', `53${bit(on)}`],
  local_pdf_copy: (on) => ['4014', `69${bit(on)}`],
};

/** Sets what `epsonRefusalOf` has found nothing against. */
export async function writeChange(line: EpsonLine, change: RtConfigChange): Promise<ConfigResult> {
  switch (change.kind) {
    case 'datetime': {
      const answer = await line.post(setDate(parseConfigDateTime(change.at)!));
      return isAccepted(answer) ? CONFIG_OK : printerError(refusalOf(answer));
    }
    case 'vat_rate':
      return writeVatRate(line, change.index, change.vatBasisPoints);
    case 'department':
      return writeDepartment(line, change);
    case 'header':
      return writeHeader(line, change.lines);
    case 'ereceipt':
      return write(line, '1133', `01${change.enabled ? '01' : '00'}01`);
    case 'flag':
      return write(line, ...FLAGS[change.flag](change.enabled));
    case 'paper_saving':
      return write(line, '4015', `18${String(change.level).padStart(3, '0')}`);
    case 'auto_z': {
      const kept = (await line.readDirectIo('9213', ''))[1] === '2' ? '2' : '1';
      return write(line, '9013', `${bit(change.enabled)}${kept}${change.time.replace(':', '')}`);
    }
  }
}

async function write(line: EpsonLine, code: string, data: string): Promise<ConfigResult> {
  const answer = await line.post(directIo(code, data));
  return isAccepted(answer) ? CONFIG_OK : printerError(`${code} rifiutato: ${refusalOf(answer)}`);
}

async function writeVatRate(line: EpsonLine, group: number, basisPoints: number): Promise<ConfigResult> {
  const answer = await line.post(directIo('4005', twoDigits(group) + String(basisPoints).padStart(4, '0')));
  if (isAccepted(answer)) return CONFIG_OK;
  const { code, status } = refusalCodeOf(answer);
  const isWrongValue = code === 'PRINTER ERROR' && Number(status) === 13;
  const hint = isWrongValue
    ? "La RT ha rifiutato l'aliquota (errore 13, valore errato): di solito la stessa percentuale è già su un altro gruppo IVA, e la RT non ne accetta due uguali. "
    : '';
  return printerError(hint + refusalOf(answer));
}

/** Everything that a department is: its own number, its name, its limits, its VAT group, and more that stays as it is. */
const DEPARTMENT_RECORD = /^\d{2}.{20}\d{27}[01]\d{2}\d{9}\d{2}\d{2}.{2}[01]\d{2}\d{2}$/;

async function writeDepartment(
  line: EpsonLine,
  { department, description, vatIndex }: Extract<RtConfigChange, { kind: 'department' }>,
): Promise<ConfigResult> {
  const number = twoDigits(department);
  const answer = await line.post(directIo('4202', number), SHORT_BUDGET_MS);
  if (!isAccepted(answer)) {
    return printerError(`reparto ${department} non letto (4202), niente scritto: ${refusalOf(answer)}`);
  }
  const record = responseDataOf(answer) ?? '';
  if (!DEPARTMENT_RECORD.test(record) || !record.startsWith(number)) {
    return printerError(
      `reparto ${department}: la risposta del 4202 non ha il tracciato atteso (72 caratteri), niente scritto`,
    );
  }
  const changed = `${number}${description.padEnd(DESCRIPTION_WIDTH)}${record.slice(22, 50)}${twoDigits(vatIndex)}${record.slice(52)}`;
  return write(line, '4002', changed);
}

async function writeHeader(line: EpsonLine, lines: readonly string[]): Promise<ConfigResult> {
  for (const [index, text] of lines.entries()) {
    const result = await write(line, '3016', twoDigits(index + 1) + text.padEnd(HEADER_WIDTH));
    if (!result.ok && result.code === 'printer_error') {
      return printerError(`riga ${index + 1} dell'intestazione rifiutata, niente salvato: ${result.detail}`);
    }
  }
  // Only this makes the printer take the lines.
  return write(line, '3016', `99${' '.repeat(HEADER_WIDTH)}`);
}
