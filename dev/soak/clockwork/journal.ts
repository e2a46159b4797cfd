import { log } from '../../../src/platform/log';
import { DiskError } from '../../../src/store/db/disk-error';
import { TillDied } from './mortal-db';
import { replacing } from './replacing';
import type { Timeline } from './timeline';

/** What happened in a simulated day, and what went wrong in it. */
export function createJournal(timeline: Pick<Timeline, 'acting' | 'now'>) {
  let entries: { at: number; who: string; facts: unknown[] }[] = [];
  const problems: string[] = [];

  const note = (who: string, ...facts: unknown[]) => void entries.push({ at: timeline.now(), who, facts });

  function complain(who: string, problem: string): void {
    note(who, 'PROBLEM', problem);
    problems.push(`${who}: ${problem}`);
  }

  function onFailure(error: unknown): void {
    if (error instanceof TillDied) return;
    // Nobody waits for it. What it left undone is in the books.
    if (error instanceof DiskError) return note(timeline.acting().name, error);
    complain(timeline.acting().name, error instanceof Error ? error.stack! : String(error));
  }

  return {
    problems,
    note,
    complain,
    /** Another day begins. What is past is forgotten, unless it went wrong. */
    turnPage: () => void (entries = []),

    /** Takes what the tills log while `day` lasts, and what fails in it, with nobody waiting for it too. */
    async keeping(day: () => Promise<void>): Promise<void> {
      const fromLog = (...facts: unknown[]) => note(timeline.acting().name, ...facts);
      const others = process.listeners('unhandledRejection');
      process.removeAllListeners('unhandledRejection').on('unhandledRejection', onFailure);
      try {
        await replacing(log, { info: fromLog, warn: fromLog, error: fromLog }, day);
      } catch (error) {
        // The day has broken off, whatever it was: nothing of what came after was served or compared.
        complain(timeline.acting().name, error instanceof Error ? error.stack! : String(error));
      } finally {
        process.removeAllListeners('unhandledRejection');
        for (const other of others) process.on('unhandledRejection', other);
      }
    },

    read: (): string[] =>
      entries.map(({ at, who, facts }) =>
        [new Date(at).toISOString().slice(0, 23), who, ...facts.map(asText)].join(' '),
      ),
  };
}

export type Journal = ReturnType<typeof createJournal>;

function asText(fact: unknown): string {
  if (typeof fact === 'string') return fact;
  return fact instanceof Error ? `${fact.name}: ${fact.message}` : JSON.stringify(fact);
}
