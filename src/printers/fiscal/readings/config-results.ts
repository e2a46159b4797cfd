import { messageOf } from '../../../domain/message-of';
import type { ConfigResult } from './configuration';

export const CONFIG_OK: ConfigResult = { ok: true };
export const unsupported = (detail: string): ConfigResult => ({ ok: false, code: 'unsupported', detail });
export const printerError = (detail: string): ConfigResult => ({ ok: false, code: 'printer_error', detail });

export const NOT_CONNECTED = 'Stampante non connessa';
export const DAY_STATE_UNREAD = 'stato della giornata non letto';

/** Why a setting that may only change after a Z closure can't change now; null when it can. */
export async function closedDayRefusal(readDayOpen: () => Promise<boolean | null>): Promise<ConfigResult | null> {
  try {
    const open = await readDayOpen();
    if (open === null) return printerError(DAY_STATE_UNREAD);
    return open ? { ok: false, code: 'day_open' } : null;
  } catch (error) {
    return printerError(`${DAY_STATE_UNREAD}: ${messageOf(error)}`);
  }
}
