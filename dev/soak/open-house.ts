import { seededClock } from '../cloud/clock';
import { createCloud, type Cloud } from '../cloud/cloud';
import { osteria } from '../cloud/demo/osteria';
import { isLive } from '../cloud/floor/table';
import { signToken } from '../cloud/sign-in/jwt';
import { layOutPaper, type KitchenPaper } from './books/kitchen-paper';
import { createCardCorner, type CardCorner } from './cards/card-corner';
import { createDice, type Dice } from './clockwork/dice';
import { drawIdsFrom } from './clockwork/drawn-ids';
import type { Shift } from './evening';
import type { Conversations } from './fiscal/conversations';
import { CARD_TERMINALS, furnish, spareOf, TILLS, type FiscalCorner } from './house';
import type { Journal } from './clockwork/journal';
import { HOUSE } from './people/menu';
import { createWaiter } from './people/waiter';
import type { Joins, Roamer } from './roaming';
import { createTill, type Till } from './till';
import type { Trouble } from './troubles/troubles';
import { DAY, SECOND, type Actor, type Timeline } from './clockwork/timeline';
import { someClockOffMs } from './lines/weather';

export const FIRST_OPENING = Date.parse('2026-03-06T17:30:00.000Z');

/** Who serves in place of the usual waiters, on tills that nothing ends, and what they know when all is over. */
export interface Staff {
  hire: typeof createWaiter;
  disagreements(): string[];
}

export interface HousePlan {
  staff?(cloud: Cloud): Staff;
  timeline: Timeline;
  journal: Journal;
  directory: string;
  seed: number;
  evenings: number;
  hours: number;
  joins: readonly Joins[];
  troubles: readonly Trouble[];
  onEvening(day: string): void;
  fiscal: FiscalCorner;
  conversations: Conversations;
}

/** What stays from one evening to the next. */
export interface House extends Omit<HousePlan, 'staff'> {
  staff: Staff | null;
  cloud: Cloud;
  cards: CardCorner;
  kitchen: KitchenPaper;
  dice: Dice;
  shifts: readonly Shift[];
  tills: Till[];
  roamers: Roamer[];
  worksAlone: boolean;
  /** On which nobody came, so far. */
  daysClosed: number;
  /** When the first evening opened whose books nobody has compared yet, and what fiscal day each printer was on. */
  uncompared: { since: number; fiscalDays: readonly number[] } | null;
  idTokenOf(userId: string): string;
  /** What there is between the house and the cloud this evening. */
  internet: { isCut(): boolean; hearTill(topic: string): void };
}

/** Nobody seats guests at a table that others push together or share. */
const tablesOf = ({ state }: Cloud) =>
  state.tables.where('locationId', HOUSE).filter((table) => table.kind === 'physical' && isLive(table));

/** The house before its first evening. */
export function openHouse(plan: HousePlan): House {
  const { timeline, journal, directory, seed, fiscal, conversations } = plan;
  const dice = createDice(seed);
  drawIdsFrom(dice.another());
  const cloud = createCloud(osteria(undefined, FIRST_OPENING), seededClock(dice.between(1, 2 ** 31), timeline.now));
  furnish(cloud, fiscal);
  const tables = dice.shuffled(tablesOf(cloud).map(({ id }) => id));
  const worksAlone = seed % 2 === 0;
  const staff = plan.staff?.(cloud) ?? null;
  const hire = staff?.hire ?? createWaiter;
  const idTokenOf = idTokensAt(timeline);
  const publish = async (topic: string) => house.internet.hearTill(topic);
  const kitchen = layOutPaper();
  const hangUp = (app: Actor) => cards.breakOff(app);

  const setUp = ({ name, terminalId, userId }: Pick<Till, 'name' | 'terminalId' | 'userId'>) => {
    const clockOffMs = someClockOffMs(dice);
    const facts = { name, terminalId, userId, clockOffMs };
    const around = { directory, idTokenOf, conversations, publish, kitchen, hangUp };
    return createTill(timeline, dice.another(), { ...facts, ...around });
  };

  const shifts = TILLS.map((place, index): Shift => {
    const { name, manager } = place;
    const till = setUp(place);
    const waiter = hire(dice.another(), {
      // Where they don't keep to their own tables, everybody seats guests at the first ones.
      tables: tables.filter((_, place) => place % TILLS.length === index || (!worksAlone && place < 3)),
      manager,
      worksAlone,
      note: (...facts) => journal.note(name, ...facts),
      complain: (problem) => journal.complain(name, problem),
    });
    return { till, waiter };
  });
  const tills = shifts.map(({ till }) => till);
  if (plan.troubles.includes('tablets')) tills.push(setUp(spareOf(seed)));
  const sentCharge = ({ name }: Actor) => tills.find((till) => till.name === name)!.sentCharge();
  const cards = createCardCorner(timeline, dice.another(), CARD_TERMINALS, sentCharge);
  const internet = { isCut: () => false, hearTill() {} };
  const house: House = {
    ...plan,
    staff,
    cloud,
    cards,
    kitchen,
    dice,
    shifts,
    tills,
    roamers: [],
    worksAlone,
    daysClosed: 0,
    uncompared: null,
    idTokenOf,
    internet,
  };
  return house;
}

/** Everybody signs in anew each day. */
export function idTokensAt(timeline: Timeline): (userId: string) => string {
  const tokens = new Map<string, string>();
  return (userId) => {
    const day = FIRST_OPENING + Math.floor((timeline.now() - FIRST_OPENING) / DAY) * DAY;
    const key = `${userId} ${day}`;
    const known = tokens.get(key);
    if (known) return known;
    const token = signToken({ sub: userId, token_use: 'id', iat: day / SECOND, exp: (day + DAY) / SECOND });
    tokens.set(key, token);
    return token;
  };
}
