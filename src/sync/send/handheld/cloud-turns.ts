import { msSince, thisMoment, type Moment } from '../../../platform/steady-clock';
import { backoffMs } from '../../engine/pass-loop';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import type { SendOutcome } from '../send-outcome';

/**
 * When the cloud is tried by a handheld whose mother till is near. While a call goes unanswered the kitchen gets nothing: so
 * it is one call at a time, and less and less often.
 */
export function createCloudTurns() {
  let setbacks = 0;
  let restsSince: Moment | null = null;
  let lastSeq = 0;

  return {
    /** It didn't answer the last time. */
    areInVain: () => setbacks > 0,

    /** The commands in their order from the one that is next; none while the cloud has a rest. */
    take(heads: readonly QueuedCommand[]): readonly QueuedCommand[] {
      if (restsSince !== null && msSince(restsSince) < backoffMs(setbacks)) return [];
      const next = heads.findIndex(({ seq }) => seq > lastSeq);
      return next > 0 ? [...heads.slice(next), ...heads.slice(0, next)] : heads;
    },

    note({ seq }: QueuedCommand, outcome: SendOutcome): void {
      const isUnanswered = outcome === 'unanswered';
      setbacks = isUnanswered ? setbacks + 1 : 0;
      restsSince = isUnanswered ? thisMoment() : null;
      lastSeq = isUnanswered ? seq : 0;
    },
  };
}
