import { rememberIn, type AppMemory } from '../../../src/platform/app-memory';
import { runningClock } from '../../../src/platform/running-clock/index';
import { replacing } from './replacing';

/** Whose turn it is. Their clock may be off. */
export interface Actor {
  name: string;
  clockOffMs: number;
  /** When their device was last switched on. */
  bootedAt?: number;
  /** What they still meant to do doesn't happen. */
  isGone?: boolean;
}

/** For all that no till does. */
export const HOUSE_CLOCK: Actor = { name: 'house', clockOffMs: 0 };

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

interface Happening {
  at: number;
  actor: Actor;
  run: () => unknown;
}

/**
 * All that happens in a simulated day, one thing after the other. While the day runs, the process's own clock and timers
 * are this one's: the till's code runs as it stands, and the same seed meets the same instants on every machine.
 */
export function createTimeline(startsAt: number, settled = everythingSettled) {
  /** The next one last. */
  const ahead: Happening[] = [];
  let now = startsAt;
  let acting = HOUSE_CLOCK;
  /** Apps that run in one process know nothing of each other. */
  const memories = new WeakMap<Actor, AppMemory>();

  function after(ms: number, actor: Actor, run: Happening['run']): Happening {
    const happening = { at: now + Math.max(ms, 0), actor, run };
    // What is due at the same instant happens in the order in which it was asked for.
    ahead.splice(ahead.findLastIndex(({ at }) => at > happening.at) + 1, 0, happening);
    return happening;
  }

  function letAct(actor: Actor): void {
    const memory = memories.get(actor) ?? new Map();
    memories.set(actor, memory);
    rememberIn(memory);
    runningClock.boot = `boot ${actor.bootedAt}`;
    acting = actor;
  }

  function forget(happening?: Happening): void {
    const place = happening ? ahead.indexOf(happening) : -1;
    if (place >= 0) ahead.splice(place, 1);
  }

  function again(run: () => void, ms: number): { next: Happening } {
    const repeated = () => {
      timer.next = after(ms, acting, repeated);
      run();
    };
    const timer = { next: after(ms, acting, repeated) };
    return timer;
  }

  class SimulatedDate extends Date {
    constructor(...facts: []) {
      super(...((facts.length > 0 ? facts : [SimulatedDate.now()]) as []));
    }
    static override now = () => now + acting.clockOffMs;
  }

  return {
    now: () => now,
    acting: () => acting,
    after,

    async runUntil(end: number): Promise<void> {
      for (let next = ahead.at(-1); next && next.at <= end; next = ahead.at(-1)) {
        ahead.pop();
        if (next.actor.isGone) continue;
        now = next.at;
        letAct(next.actor);
        try {
          next.run();
        } catch (error) {
          // As in any app: nobody catches it, and whatever comes next comes.
          void Promise.reject(error);
        }
        await settled();
      }
      now = end;
      letAct(HOUSE_CLOCK);
    },

    async ruling<Result>(day: () => Promise<Result>): Promise<Result> {
      // No clock change reaches these two.
      const performance = { now: () => now - startsAt };
      const running = { now: () => now - (acting.bootedAt ?? startsAt), boot: '' };
      return replacing(runningClock, running, () =>
        replacing(
          globalThis,
          {
            Date: SimulatedDate,
            performance,
            setTimeout: <Given extends unknown[]>(run: (...given: Given) => void, ms = 0, ...given: Given) =>
              after(ms, acting, () => run(...given)),
            clearTimeout: forget,
            setInterval: again,
            clearInterval: (timer?: { next: Happening }) => forget(timer?.next),
          },
          day,
        ),
      );
    },
  };
}

export type Timeline = ReturnType<typeof createTimeline>;

/** A turn is over when every promise that it settled has been followed up. */
const everythingSettled = () => new Promise<void>((resume) => void setImmediate(resume));
