import type { RequestHeaders } from '../../cloud/caller';
import type { Cloud } from '../../cloud/cloud';
import type { Fault } from '../../cloud/faults';
import { refusal } from '../../cloud/refusal';
import { HOUSE_CLOCK, type Actor, type Timeline } from '../clockwork/timeline';

/** What stands between one till and the cloud. */
export interface Line {
  faultOf(query: string): Fault | null;
  /** How long a call is on its way in one direction. */
  delayMs(): number;
}

/** Carries the calls of the tills' own transport to a cloud in this process, as well as each till's line lets it. */
export function carry(timeline: Timeline, cloud: Cloud, lineOf: (till: Actor) => Line): typeof fetch {
  return async (_address, request) => {
    const till = timeline.acting();
    const { faultOf, delayMs } = lineOf(till);
    const { headers, body, signal } = request as { headers: Headers; body: string; signal: AbortSignal };
    const { query, variables } = JSON.parse(body);
    const fault = faultOf(query);
    const lateMs = fault?.kind === 'late' ? fault.ms : 0;
    const isGivenUp = new Promise<never>((_, fail) => signal.addEventListener('abort', () => fail(signal.reason)));

    const answered = new Promise<Pick<Response, 'headers' | 'json' | 'ok' | 'status'>>((answer, fail) => {
      const comeBack = (ms: number, run: () => void) => timeline.after(ms, till, run);
      const breakOff = () => comeBack(delayMs(), () => fail(new TypeError('fetch failed')));
      if (fault?.kind === 'cut') return void breakOff();

      // Half of what is late was late on its way there: the till has given up by then, and may have asked again.
      timeline.after(delayMs() + lateMs / 2, HOUSE_CLOCK, () => {
        const status = fault?.kind === 'status' ? fault.status : 200;
        const call = { headers: Object.fromEntries(headers) as RequestHeaders, query, variables };
        const result =
          fault?.kind === 'refused'
            ? { errors: [refusal(fault.code, fault.rule)] }
            : status === 200 && cloud.execute(call);
        // Its double comes when the till has gone on. One of a refused call might be taken then, and no till could know.
        if (fault?.kind === 'doubled' && result && !result.errors)
          timeline.after(delayMs() * 10, HOUSE_CLOCK, () => cloud.execute(call));
        if (fault?.kind === 'lost') return breakOff();
        const text = JSON.stringify(result);
        const json = () => (fault?.kind === 'stalled' ? isGivenUp : Promise.resolve(JSON.parse(text)));
        const date = new Date(timeline.now()).toUTCString();
        comeBack(delayMs() + lateMs / 2, () =>
          answer({ ok: status === 200, status, headers: new Headers({ date }), json }),
        );
      });
    });
    return (await Promise.race([answered, isGivenUp])) as Response;
  };
}
