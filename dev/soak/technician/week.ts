import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { seededClock } from '../../cloud/clock';
import { createCloud } from '../../cloud/cloud';
import { osteria } from '../../cloud/demo/osteria';
import { layOutPaper } from '../books/kitchen-paper';
import { createDice } from '../clockwork/dice';
import { drawIdsFrom } from '../clockwork/drawn-ids';
import { createJournal } from '../clockwork/journal';
import { replacing } from '../clockwork/replacing';
import { createTimeline, DAY, HOUR, type Actor } from '../clockwork/timeline';
import type { SimulatedService } from '../day';
import { carry } from '../lines/line';
import { changeClock, changeWeather } from '../lines/weather';
import { FIRST_OPENING, idTokensAt } from '../open-house';
import type { Roamer } from '../roaming';
import { misleadClock } from '../troubles/clocks';
import { spoilDisk } from '../troubles/disks';
import { joinOnTheRoad } from './bring-technician';
import { createDiary } from './diary';
import { wrongOnInvoices } from './invoice';

/** Two technicians, who share some works, a helper and somebody from the warehouse. The office plans for all of them. */
const TEAM = { bruno: ['dip-anna'], anna: ['dip-bruno', 'dip-irene'], irene: [], piero: [] };

interface SimulatedWeek extends SimulatedService {
  /** What nobody could tell any more: a colleague had closed the work. */
  closedBeforeToldMs: number;
}

const FIRST_MORNING = FIRST_OPENING + 14 * HOUR;
const WORKDAY = 8 * HOUR;
const NIGHT = 2 * HOUR;

/** Some days on the road, the same for the same seed: bad lines, phones that die or are full, and clocks that are off. */
export async function simulateWeek(seed: number, days = 7): Promise<SimulatedWeek> {
  const directory = mkdtempSync(join(tmpdir(), 'week-'));
  const timeline = createTimeline(FIRST_MORNING);
  const journal = createJournal(timeline);
  const dice = createDice(seed);
  const idTokenOf = idTokensAt(timeline);
  let roamers: Roamer[] = [];
  const diaries = Object.values(TEAM).map(createDiary);
  let closedBeforeToldMs = 0;
  const deviceOf = ({ name }: Actor): Roamer => roamers.find((roamer) => roamer.name === name)!;

  async function workWeek(): Promise<void> {
    drawIdsFrom(dice.another());
    const cloud = createCloud(osteria(undefined, FIRST_MORNING), seededClock(dice.between(1, 2 ** 31), timeline.now));
    const getIdToken = async () => idTokenOf(deviceOf(timeline.acting()).userId);
    setGraphqlEndpoint('https://cloud.test/graphql', { getIdToken });
    const fetch = carry(timeline, cloud, (actor) => ({
      faultOf: (query) => deviceOf(actor).faults.of(query),
      delayMs: () => dice.between(5, 400),
    }));
    const team = Object.entries(TEAM).map(([userId, colleagues], place) =>
      joinOnTheRoad(userId, colleagues, diaries[place]),
    );
    await replacing(globalThis, { fetch }, async () => {
      for (let day = 0; day < days && journal.problems.length === 0; day++) {
        const closing = FIRST_MORNING + day * DAY + WORKDAY;
        await timeline.runUntil(closing - WORKDAY);
        journal.turnPage();
        const house = {
          timeline,
          journal,
          cloud,
          kitchen: layOutPaper(),
          tills: [],
          worksAlone: true,
          directory,
          idTokenOf,
        };
        for (const joins of team) {
          const roamer = await joins({ ...house, dice: dice.another() });
          roamers.push(roamer);
          const opening = { timeline, dice: dice.another(), closing };
          changeWeather(opening, roamer);
          changeClock(opening, roamer);
          misleadClock({ ...opening, dice: dice.another() }, roamer);
          spoilDisk({ ...opening, dice: dice.another() }, roamer.disk);
        }
        await timeline.runUntil(closing);
        for (const roamer of roamers) roamer.protect();
        await timeline.runUntil(closing + NIGHT);
        for (const { name, disagreements } of roamers) {
          for (const problem of disagreements()) journal.complain(name, problem);
        }
        for (const problem of wrongOnInvoices(cloud)) journal.complain('invoice', problem);
        closedBeforeToldMs = diaries.reduce((sum, diary) => sum + diary.closedBeforeTold(cloud), 0);
        for (const roamer of roamers) roamer.close();
        roamers = [];
      }
    });
  }

  try {
    await timeline.ruling(() => journal.keeping(workWeek));
    return { problems: journal.problems, journal: journal.read, closedBeforeToldMs };
  } finally {
    rmSync(directory, { recursive: true });
  }
}
