import type { FiscalAdapter } from '../../../src/printers/fiscal/fiscal-adapter';

/** Looks of the process at its sockets: who hasn't answered by then says nothing. */
const SILENCE = 5000;

export type Conversations = ReturnType<typeof createConversations>;

/** The printers are real servers, and simulated time stands still while one of them answers. */
export function createConversations() {
  let talks = new Set<object>();

  async function during<Result>(talk: () => Promise<Result>): Promise<Result> {
    const known = talks.add(talk);
    try {
      return await talk();
    } finally {
      known.delete(talk);
    }
  }

  return {
    watched: (adapter: FiscalAdapter): FiscalAdapter =>
      new Proxy(adapter, {
        get(target, name) {
          const member: unknown = Reflect.get(target, name);
          if (typeof member !== 'function') return member;
          return (...given: unknown[]) => during(async () => member.apply(target, given) as unknown);
        },
      }),

    /** The till is dark: nobody waits for the end of what it was saying. */
    breakOff: () => void (talks = new Set()),

    async settled(): Promise<void> {
      let quiet = 0;
      for (let looks = 0; looks < SILENCE && quiet < 2; looks++) {
        await new Promise<void>((resume) => void setImmediate(resume));
        quiet = talks.size === 0 ? quiet + 1 : 0;
      }
    },
  };
}
