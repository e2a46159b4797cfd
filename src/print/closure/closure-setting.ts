/*
 * Keeps the location's closure setting and decides whether this till may act on it. The stored
 * copy serves from the start, and `refresh` replaces it when the cloud answers. The obstacle is
 * worked out anew at each question, since printers and hub may change meanwhile.
 */
import { parseJsonRecord } from '../../domain/json';
import { isText } from '../../domain/json-shape';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { MAKES } from '../../printers/fiscal/makes';
import { readSetting, writeSetting } from '../../store/settings/settings';
import { isWithin } from '../fiscal/is-within';
import type { ClosureSetting, RtClosureDeps } from './closure-deps';

const REFRESH_MS = 900_000;
/** Later the printers' day would end first, and earlier guests are still at their tables. */
const CLOSURE_TIME = /^23:[0-5]\d$/;

type Deps = Pick<
  RtClosureDeps,
  'db' | 'locationId' | 'now' | 'readSetting' | 'printers' | 'sitePrinters' | 'isFiscalHub'
>;

export type LocationSetting = ReturnType<typeof createLocationSetting>;

/** Whether, and when, the location's day is closed by this till. */
export function createLocationSetting(deps: Deps) {
  const { db, locationId, now } = deps;
  const key = `rtClosureSetting:${locationId}`;
  let setting = readKept(readSetting(db, key));
  let askedAt: number | null = null;
  let toldReason: string | null = null;

  /** Why a closure that somebody wants can't be made from here; null also when nobody wants it. */
  function obstacle(): string | null {
    // The hub comes first: a till that isn't it has no obstacle to tell of, and isn't active
    // either.
    if (!setting?.enabled || !deps.isFiscalHub()) return null;
    if (!CLOSURE_TIME.test(setting.time)) {
      return `ora di chiusura ${setting.time} fuori dalla finestra 23:00-23:59`;
    }
    const driven = deps.printers();
    if (driven.length === 0) return null;
    const site = deps.sitePrinters();
    // One printer of unknown make is enough to stop the closure for the whole location.
    if (site.some(({ vendor }) => vendor === null || !MAKES[vendor].closedByTill)) return 'la sede ha RT non Epson';
    const isDriven = ({ id }: { id: string }) => driven.some((rt) => rt.id === id);
    return site.every(isDriven) ? null : 'la sede ha RT guidate da un’altra cassa';
  }

  return {
    get time() {
      return setting?.time ?? null;
    },

    // The printers are counted here because `obstacle` also gives null when this till drives none.
    isActive: (): boolean =>
      setting?.enabled === true && deps.isFiscalHub() && deps.printers().length > 0 && obstacle() === null,

    async refresh(): Promise<void> {
      if (askedAt !== null && isWithin(REFRESH_MS, askedAt, now().getTime())) return;
      // Noted before the request, so overlapping calls don't ask twice, and a failed one also
      // waits 15 minutes; the earlier setting stays in force.
      askedAt = now().getTime();
      try {
        setting = await deps.readSetting();
        writeSetting(db, key, JSON.stringify(setting));
      } catch (error) {
        log.info('chiusura automatica: impostazione della sede non letta', messageOf(error));
      }
    },

    /** Once for each reason. */
    tellObstacle(): void {
      const reason = obstacle();
      if (reason !== null && reason !== toldReason) log.warn('chiusura automatica: non parte,', reason);
      // Null is kept too, so a reason that went away and came back is told again.
      toldReason = reason;
    },
  };
}

function readKept(text: string | null): ClosureSetting | null {
  // Anything but a literal true counts as off, and without a text for the time the whole setting
  // is dropped.
  const { enabled, time } = parseJsonRecord(text);
  return isText(time) ? { enabled: enabled === true, time } : null;
}
