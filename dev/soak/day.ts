import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createDice } from './clockwork/dice';
import { createConversations } from './fiscal/conversations';
import { startMachines } from './house';
import { createJournal } from './clockwork/journal';
import { FIRST_OPENING, type HousePlan } from './open-house';
import type { Joins } from './roaming';
import { serveEvenings } from './serve-evenings';
import { makeTillFiles } from './till-files';
import type { Trouble } from './troubles/troubles';
import { createTimeline } from './clockwork/timeline';

export interface SimulatedService {
  problems: readonly string[];
  /** What happened on the last evening. */
  journal(): string[];
}

export interface ServicePlan {
  evenings?: number;
  hours?: number;
  /** Who works there with a device of their own. */
  joins?: readonly Joins[];
  /** What befalls the house beside bad lines. */
  troubles?: readonly Trouble[];
  staff?: HousePlan['staff'];
  /** Told after each evening that ended well. */
  onEvening?(day: string): void;
}

/** Some evenings of service, the same for the same seed. On even ones everybody keeps to their own tables. */
export async function simulateService(
  seed: number,
  { evenings = 1, hours = 3, joins = [], troubles = [], staff, onEvening = () => {} }: ServicePlan = {},
): Promise<SimulatedService> {
  const directory = mkdtempSync(join(tmpdir(), 'soak-'));
  const conversations = createConversations();
  const timeline = createTimeline(FIRST_OPENING, conversations.settled);
  const fiscal = await startMachines(createDice(seed), timeline.now);
  try {
    await makeTillFiles(directory, fiscal, seed);
    const journal = createJournal(timeline);
    const house = {
      timeline,
      journal,
      directory,
      seed,
      evenings,
      hours,
      joins,
      troubles,
      staff,
      onEvening,
      fiscal,
      conversations,
    };
    await timeline.ruling(() => journal.keeping(() => serveEvenings(house)));
    return { problems: journal.problems, journal: journal.read };
  } finally {
    for (const { stop } of fiscal.machines) await stop();
    rmSync(directory, { recursive: true });
  }
}

export const simulateDay = (seed: number, plan: Omit<ServicePlan, 'evenings'> = {}) => simulateService(seed, plan);
