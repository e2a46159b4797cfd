import type { GraphqlExecutor } from '../../api/graphql-executor';
import { currentRequestDeviceId } from '../../api/request-identity';
import { messageOf } from '../../domain/message-of';
import { fetchIotAccess } from '../../links/iot/broker-access';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import { TerminalClaimedElsewhereError } from '../../store/session/terminal-holder';
import { readSelectedTerminalId } from '../../store/settings/session-choice';

/** A till that nobody touches calls the cloud every two minutes. */
const OFF_AFTER_MS = 300_000;
const ASK_EVERY_MS = 60_000;

/**
 * Tells whether the mother till of this handheld is off, and hasn't been on for so many milliseconds. The cloud knows when it
 * last heard from her, and is asked only while somebody wants to know.
 */
export function watchMotherSilence(executor: GraphqlExecutor, db: LocalDb, locationId: string) {
  let askedMs = -Infinity;
  let lastUsedMs = -Infinity;
  let isOff = false;

  async function ask(): Promise<void> {
    askedMs = steadyNow();
    const terminalId = readSelectedTerminalId(db) ?? '';
    try {
      // To whoever isn't the till it says who is. Nobody is, if it lets a handheld in.
      await fetchIotAccess(executor, { locationId, terminalId, deviceId: currentRequestDeviceId() ?? '' });
      lastUsedMs = -Infinity;
    } catch (error) {
      if (!(error instanceof TerminalClaimedElsewhereError)) {
        log.info('problemi: non si sa se la cassa è accesa', messageOf(error));
        return;
      }
      const { lastUsedAt, claimedAt } = error.holder;
      lastUsedMs = Date.parse(lastUsedAt ?? claimedAt ?? '') || -Infinity;
    }
    isOff = houseNow().getTime() - lastUsedMs > OFF_AFTER_MS;
  }

  return (sinceMs: number): boolean => {
    if (houseNow().getTime() - lastUsedMs < sinceMs) return false;
    if (steadyNow() - askedMs >= ASK_EVERY_MS) void ask();
    return isOff;
  };
}
