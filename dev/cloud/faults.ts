import { seededRandom } from './seeded-random';

export type Fault =
  /** The line breaks before the cloud hears the call. */
  | { kind: 'cut' }
  /** The cloud does the work, and the line breaks before the answer. */
  | { kind: 'lost' }
  /** The answer begins, and its end never comes. */
  | { kind: 'stalled' }
  | { kind: 'late'; ms: number }
  /** Something on the way sends the call a second time. */
  | { kind: 'doubled' }
  /** With whatever else the cloud tells about its "no": its `details`, or the `status` of a service behind it. */
  | { kind: 'refused'; code: string; rule?: string; details?: object; status?: number }
  | { kind: 'status'; status: number };

export interface RandomFaults {
  /** From 0, never, to 1, always. */
  rate: number;
  seed: number;
  /** Each as likely as the others. */
  faults: readonly Fault[];
}

/** A file on its way, as `of` is asked about it. */
export const UPLOAD = 'form Upload';

/** What goes wrong between the tills and the cloud: nothing, until a test asks for it. */
export function createFaults() {
  let planned: { fault: Fault; operation?: string }[] = [];
  let drawn: () => Fault | null = () => null;

  return {
    /** How far the cloud's clock is off. */
    clockOffMs: 0,

    /** The next call goes wrong, or the next one of an operation such as "RecordPayment"; files are sent as "Upload". */
    next(fault: Fault, operation?: string): void {
      planned.push({ fault, operation });
    },

    /** From now on calls go wrong at random, the same ones for the same seed. */
    atRandom({ rate, seed, faults }: RandomFaults): void {
      const random = seededRandom(seed);
      drawn = () => (random() < rate ? faults[Math.floor(random() * faults.length)]! : null);
    },

    stop(): void {
      planned = [];
      drawn = () => null;
    },

    /** What happens to this call. */
    of(query: string): Fault | null {
      const operation = /^\s*\w+\s+(\w+)/.exec(query)?.[1];
      const index = planned.findIndex((plan) => plan.operation === undefined || plan.operation === operation);
      return index < 0 ? drawn() : planned.splice(index, 1)[0]!.fault;
    },
  };
}

export type Faults = ReturnType<typeof createFaults>;
