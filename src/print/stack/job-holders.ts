export type JobHolder =
  /** Brings it to a printer, until it is settled how that ended. */
  | 'lane'
  /** Asks the cloud about a document that waited too long, on its way to a lane. */
  | 'age_check'
  /** Somebody has decided about it, and the cloud is yet to say what is to become of it. Nothing prints it. */
  | 'operator';

/** What `release` takes back. */
export interface JobHold {
  readonly id: string;
  readonly holder: JobHolder;
}

export type JobHolders = ReturnType<typeof createJobHolders>;

/** Who has each print job in hand: one at a time. */
export function createJobHolders() {
  const holds = new Map<string, JobHold>();

  const holderOf = (id: string): JobHolder | null => holds.get(id)?.holder ?? null;

  return {
    holderOf,

    isOnItsWay(id: string): boolean {
      const holder = holderOf(id);
      return holder === 'lane' || holder === 'age_check';
    },

    /** Whoever had it has it no longer. */
    take(id: string, holder: JobHolder): JobHold {
      const hold = { id, holder };
      holds.set(id, hold);
      return hold;
    },

    /** False when somebody else has taken it since: it stays theirs. */
    release(hold: JobHold): boolean {
      return holds.get(hold.id) === hold && holds.delete(hold.id);
    },
  };
}
