import { isAccepted } from '../epson/answer';
import { CONFIG_OK, printerError, unsupported } from '../readings/config-results';
import { ONLY_ON_EPSON } from '../readings/config-values';
import type { ConfigResult, RtConfigChange } from '../readings/configuration';
import { isBusy, refusalOf, textOf } from './answer';
import { GET_DIGITAL, GET_HEADER_LINE_COUNT, getVatRate, setClock, setHeaderLine, setVatRate } from './commands';
import { READ_BUDGET_MS, type CustomLine } from './custom-line';
import { headerLineCountOf } from './header-line';
import { changeRefusal, customDateTime, headerRows } from './settings-rules';
import { notProgrammable, parseVatSlot } from './vat-slot';

const NO_DEPARTMENTS =
  'i reparti di una Custom in rete non si programmano: il comando (7009) esiste solo sulla seriale';

export const settingRefusal = (change: RtConfigChange): string | null =>
  change.kind === 'department' ? NO_DEPARTMENTS : changeRefusal(change);

/** For a change that nothing speaks against. */
export async function writeSetting(line: CustomLine, change: RtConfigChange): Promise<ConfigResult> {
  switch (change.kind) {
    case 'datetime':
      return write(line, setClock(customDateTime(change.at)));
    case 'vat_rate':
      return writeVatRate(line, change.index, change.vatBasisPoints);
    case 'header':
      return writeHeader(line, change.lines);
    case 'ereceipt':
      // Each document is switched by itself; here is only to find out whether that will work.
      return change.enabled ? probeDigital(line) : CONFIG_OK;
    default:
      return unsupported(ONLY_ON_EPSON);
  }
}

async function write(line: CustomLine, command: string): Promise<ConfigResult> {
  const reply = await line.post(command);
  return isAccepted(reply) ? CONFIG_OK : printerError(refusalOf(reply));
}

async function writeVatRate(line: CustomLine, slot: number, basisPoints: number): Promise<ConfigResult> {
  const reply = await line.post(getVatRate(slot), READ_BUDGET_MS);
  if (!isAccepted(reply)) {
    return printerError(`slot IVA ${slot} non letto (getVatRate), niente scritto: ${refusalOf(reply)}`);
  }
  const current = parseVatSlot(textOf(reply, 'responseBuf') ?? '');
  if (current?.index !== slot) {
    return printerError(`slot IVA ${slot}: la risposta di getVatRate non ha il tracciato atteso, niente scritto`);
  }
  return current.programmable ? write(line, setVatRate(slot, basisPoints)) : unsupported(notProgrammable(slot));
}

async function writeHeader(line: CustomLine, lines: readonly string[]): Promise<ConfigResult> {
  const reply = await line.post(GET_HEADER_LINE_COUNT, READ_BUDGET_MS);
  const count = headerLineCountOf(reply);
  if (count === null) {
    const why = isAccepted(reply) ? '' : `: ${refusalOf(reply)}`;
    return printerError(`righe d'intestazione della RT non lette (getHeaderLineCount), niente scritto${why}`);
  }
  if (lines.length > count) {
    return unsupported(`questa RT ha ${count} righe d'intestazione, ne sono arrivate ${lines.length}`);
  }
  for (const [index, text] of headerRows(lines, count).entries()) {
    const written = await write(line, setHeaderLine(index + 1, text));
    if (!written.ok) {
      const why = 'detail' in written ? written.detail : '';
      return printerError(`riga ${index + 1} dell'intestazione rifiutata (le precedenti sono scritte): ${why}`);
    }
  }
  return CONFIG_OK;
}

async function probeDigital(line: CustomLine): Promise<ConfigResult> {
  const reply = await line.post(GET_DIGITAL, READ_BUDGET_MS);
  if (isAccepted(reply) || isBusy(reply)) return CONFIG_OK;
  return unsupported(`questa RT non gestisce lo scontrino digitale (getDematerialized rifiutato: ${refusalOf(reply)})`);
}
