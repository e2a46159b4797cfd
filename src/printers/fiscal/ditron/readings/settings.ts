import { messageOf } from '../../../../domain/message-of';
import { log } from '../../../../platform/log';
import type { RtSettings } from '../../readings/records';
import { beforeError, dayOpenIn } from '../wire/answers';
import { ENTRIES, INFO } from '../wire/info-commands';
import { SHORT_LIMIT_MS, WecError, type WecLine } from '../wire/wec-line';
import { entriesIn, vatRatesIn } from './entries';
import { readEreceiptSetting } from './ereceipt-setting';

export async function readSettings(line: WecLine): Promise<RtSettings> {
  const { lines, isGone } = await readProgrammed(line);
  const dayOpen = dayOpenIn(lines[0]);
  const vatRates = vatRatesIn(entriesIn(lines.slice(1)));
  const switches: RtSettings['switches'] = isGone ? { ereceipt: null } : await readSwitches(line);
  const unreadable = [
    ...(dayOpen === null ? ['dayOpen'] : []),
    ...(vatRates === null ? ['vatRates'] : []),
    ...(switches.ereceipt === null ? ['ereceipt'] : []),
  ];
  return {
    readAt: line.time.now().toISOString(),
    rtDateTime: null,
    dayOpen,
    headerLines: null,
    vatRates,
    departments: null,
    switches,
    unreadable,
  };
}

/** Whether the day is open, then the entries. */
async function readProgrammed(line: WecLine): Promise<{ lines: string[]; isGone: boolean }> {
  try {
    const text = await line.send([INFO.dayState, ENTRIES, 'CLEAR'], SHORT_LIMIT_MS);
    const { lines, error } = beforeError(text);
    if (error !== null && lines.length > 1) line.noteIgnored('readSettings', [error]);
    return { lines, isGone: false };
  } catch (error) {
    log.warn('[ditron] readSettings: INFO 4 / LEGGI NF=100 falliti', messageOf(error));
    return { lines: [], isGone: !(error instanceof WecError) };
  }
}

async function readSwitches(line: WecLine): Promise<RtSettings['switches']> {
  try {
    return { ereceipt: (await readEreceiptSetting(line)).enabled };
  } catch (error) {
    log.warn('[ditron] readSettings: DI 93 non letto', messageOf(error));
    return error instanceof WecError ? {} : { ereceipt: null };
  }
}
