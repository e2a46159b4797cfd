import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { changeRefusal, HEADER_LINES, headerRows } from '../custom/settings-rules';
import { notProgrammable, parseVatSlot } from '../custom/vat-slot';
import { CONFIG_OK, printerError, unsupported } from '../readings/config-results';
import { ONLY_ON_EPSON } from '../readings/config-values';
import type { ConfigResult, RtConfigChange } from '../readings/configuration';
import { READ_TIMEOUT_MS } from './find-printer';
import {
  DISCARD_HEADER,
  readVatSlot,
  SAVE_HEADER,
  setClock,
  setDepartment,
  setHeaderLine,
  setVatSlot,
} from './setting-commands';

/** Fails for what the printer refuses. */
type Send = (command: string, timeoutMs?: number) => Promise<string>;

export const settingRefusal = (change: RtConfigChange): string | null =>
  change.kind === 'ereceipt' ? 'scontrino digitale non disponibile sulla Fusion' : changeRefusal(change);

/** For a change that nothing speaks against. */
export async function writeSetting(send: Send, change: RtConfigChange): Promise<ConfigResult> {
  switch (change.kind) {
    case 'datetime':
      return writeClock(send, change.at);
    case 'vat_rate':
      return writeVatRate(send, change.index, change.vatBasisPoints);
    case 'department':
      await send(setDepartment(change.department, change.vatIndex, change.description));
      return CONFIG_OK;
    case 'header':
      return writeHeader(send, change.lines);
    default:
      return unsupported(ONLY_ON_EPSON);
  }
}

/** For a big step the printer wants to hear the new time again, up to twice. */
async function writeClock(send: Send, at: string): Promise<ConfigResult> {
  const command = setClock(at);
  let answer = await send(command);
  for (const wantsItAgain of ['1', '2']) {
    if (answer[4] !== wantsItAgain) break;
    answer = await send(command);
  }
  return answer[4] === '0'
    ? CONFIG_OK
    : printerError(`la RT non ha confermato la data (risposta ${answer}): l'orologio può essere quello di prima`);
}

async function writeVatRate(send: Send, slot: number, basisPoints: number): Promise<ConfigResult> {
  const current = parseVatSlot((await send(readVatSlot(slot), READ_TIMEOUT_MS)).slice(4));
  if (current?.index !== slot) {
    return printerError(`slot IVA ${slot}: la risposta del 7112 non ha il tracciato atteso, niente scritto`);
  }
  if (!current.programmable) return unsupported(notProgrammable(slot));
  await send(setVatSlot(slot, basisPoints, current));
  return CONFIG_OK;
}

async function writeHeader(send: Send, lines: readonly string[]): Promise<ConfigResult> {
  try {
    for (const [index, text] of headerRows(lines, HEADER_LINES).entries()) await send(setHeaderLine(index + 1, text));
    await send(SAVE_HEADER);
    return CONFIG_OK;
  } catch (error) {
    await send(DISCARD_HEADER).catch((again: unknown) => log.warn('[custom-serial] 6303 fallito', messageOf(again)));
    return printerError(`intestazione non salvata: ${messageOf(error)}`);
  }
}
