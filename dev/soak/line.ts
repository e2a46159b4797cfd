import type { RequestHeaders } from '../cloud/caller';
import type { Cloud } from '../cloud/cloud';
import type { Fault } from '../cloud/faults';
import { refusal } from '../cloud/refusal';
import { HOUSE_CLOCK, type Actor, type Timeline } from './timeline';

/** What stands between one till and the cloud. */
export interface Line {
  faultOf(query: string): Fault | null;
  /** How long a call is on its way in one direction. */
  delayMs(): number;
}

type Answer = (response: Pick<Response, 'headers' | 'json' | 'ok' | 'status'>) => void;

/** Carries the calls that the till's own transport makes to a cloud in this process, as well as the line lets it. */
export function carry(timeline: Timeline, cloud: Cloud, lineOf: (till: Actor) => Line): typeof fetch {
  return async (_address, request) => {
    const till = timeline.acting();
    const { faultOf, delayMs } = lineOf(till);
    const { headers, body, signal } = request!;
    const { query, variables } = JSON.parse(body as string);
    const fault = faultOf(query);
    const answeredLate = fault?.kind === 'late' ? fault.ms : 0;

    const work = () => {
      if (fault?.kind === 'refused') return { errors: [refusal(fault.code, fault.rule)] };
      return cloud.execute({ headers: Object.fromEntries(headers as Headers) as RequestHeaders, query, variables });
    };

    return new Promise((answer, fail) => {
      const broken = () => fail(new TypeError('fetch failed'));
      const reply = (ms: number, run: () => void) => timeline.after(ms, till, run);
      signal!.addEventListener('abort', () => fail(signal!.reason));
      if (fault?.kind === 'cut') return void reply(delayMs(), broken);

      // Half of what is late was late on its way there: the till has given up by then, and may have asked again.
      timeline.after(delayMs() + answeredLate / 2, HOUSE_CLOCK, () => {
        const status = fault?.kind === 'status' ? fault.status : 200;
        const text = status === 200 ? JSON.stringify(work()) : '';
        if (fault?.kind === 'lost') return reply(delayMs(), broken);
        reply(delayMs() + answeredLate / 2, () =>
          (answer as Answer)(responseOf(status, text, fault?.kind === 'stalled')),
        );
      });
    });
  };
}

const responseOf = (status: number, text: string, isStalled: boolean) => ({
  ok: status === 200,
  status,
  headers: new Headers(),
  json: () => (isStalled ? new Promise<never>(() => {}) : Promise.resolve(JSON.parse(text))),
});
