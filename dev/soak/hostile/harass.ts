import { messageOf } from '../../../src/domain/message-of';
import { log } from '../../../src/platform/log';
import { createDice } from '../clockwork/dice';
import { replacing } from '../clockwork/replacing';
import { hostileTalk, type HostileTalk } from './hostile-talk';
import type { Listener } from './listener';
import { LISTENERS } from './listeners';

/** A finger that touches the till while it listens mustn't notice. Where every core is at work, each takes twice as long. */
const LONGEST_FREEZE_MS = 100;
/** The log is for whoever looks for a fault, and lies on the till's own disk. */
const MOST_LOG_LINES = 2000;

/** How long the longest piece kept the till busy. Other programs on this machine don't count. */
async function busyMs({ meet }: Listener, { chunks }: HostileTalk): Promise<number> {
  const meeting = await meet();
  let longest = 0;
  for (const chunk of chunks) {
    const begun = process.threadCpuUsage();
    await meeting.hear(chunk);
    const { user, system } = process.threadCpuUsage(begun);
    longest = Math.max(longest, (user + system) / 1000);
  }
  await meeting.end?.();
  if (meeting.isUnchanged?.() === false) throw new Error('it was believed');
  return longest;
}

/** Talks to everything that listens on a till, and answers what that did to it. The same for the same seed. */
export async function harass(seed: number, rounds: number): Promise<string[]> {
  let lines = 0;
  const count = () => void lines++;
  return replacing(log, { info: count, warn: count, error: count }, () => talkToAll(seed, rounds, () => lines));
}

async function talkToAll(seed: number, rounds: number, logged: () => number): Promise<string[]> {
  const dice = createDice(seed);
  const problems: string[] = [];
  for (const [name, open] of Object.entries(LISTENERS)) {
    const listener = await open();
    for (let round = 0; round < rounds; round++) {
      const talk = hostileTalk(dice, listener);
      const problem = (what: string) => problems.push(`${name}, ${talk.kind} (seme ${seed}, giro ${round}): ${what}`);
      const before = logged();
      try {
        // What is slow only the first time is the machine getting warm.
        const slow = async () => (await busyMs(listener, talk)) > LONGEST_FREEZE_MS;
        if ((await slow()) && (await slow()) && (await slow()))
          problem(`ferma la cassa per più di ${LONGEST_FREEZE_MS} ms`);
      } catch (error) {
        problem(messageOf(error));
      }
      if (logged() - before > MOST_LOG_LINES) problem('riempie il log');
    }
    await listener.close?.();
  }
  return problems;
}
