import type { FiscalAdapter } from '../../../src/printers/fiscal/fiscal-adapter';

/** Looks of the process at its sockets: who hasn't answered by then says nothing. */
const SILENCE = 5000;

/** The printers are real servers, and simulated time stands still while one of them answers. */
export function createConversations() {
  let talking = 0;

  async function during<Result>(talk: () => Promise<Result>): Promise<Result> {
    talking++;
    try {
      return await talk();
    } finally {
      talking--;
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

    async settled(): Promise<void> {
      let quiet = 0;
      for (let looks = 0; looks < SILENCE && quiet < 2; looks++) {
        await new Promise<void>((resume) => void setImmediate(resume));
        quiet = talking === 0 ? quiet + 1 : 0;
      }
    },
  };
}
