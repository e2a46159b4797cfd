import type { Cloud } from '../../cloud/cloud';
import type { KitchenPaper } from '../books/kitchen-paper';
import type { CardCorner } from '../cards/card-corner';
import type { Journal } from '../clockwork/journal';
import type { Shift } from '../evening';
import type { FiscalCorner } from '../house';
import type { Opening } from '../lines/weather';
import { tidyUp } from '../people/office';
import type { Device } from '../roaming';
import type { Till } from '../till';
import { emptyBattery } from './batteries';
import { misleadClock } from './clocks';
import { spoilDisk } from './disks';
import { moveHub } from './hub';
import { replaceTablet } from './tablets';

interface Troubled {
  seed: number;
  daysClosed: number;
  journal: Pick<Journal, 'note'>;
  /** Everybody keeps to their own tables, and nothing may change by itself. */
  worksAlone: boolean;
  cloud: Cloud;
  kitchen: KitchenPaper;
  roamers: readonly Device[];
  tills: Till[];
  shifts: readonly Shift[];
  fiscal: FiscalCorner;
  cards: CardCorner;
}

/** What a house can have beside bad lines, each with luck of its own. */
export const TROUBLES = {
  batteries: (opening, { tills }) => forEach(tills, opening, emptyBattery),
  clocks: (opening, { tills, roamers }) => forEach([...tills, ...roamers], opening, misleadClock),
  disks: (opening, { tills, roamers }) =>
    forEach([...tills, ...roamers], opening, (its, { disk }) => spoilDisk(its, disk)),
  hub: moveHub,
  office: (opening, { cloud, journal, worksAlone }) =>
    worksAlone || tidyUp(opening, cloud, (what) => journal.note('office', what)),
  // Where everybody keeps to their own tables, nothing may change by itself, and the broken one brings news.
  tablets: (opening, house) => house.worksAlone || replaceTablet(opening, house),
} satisfies Record<string, (opening: Opening, house: Troubled) => unknown>;

export type Trouble = keyof typeof TROUBLES;

export const ALL_TROUBLES = Object.keys(TROUBLES) as Trouble[];

function forEach<One>(devices: readonly One[], opening: Opening, befall: (its: Opening, device: One) => void) {
  for (const device of devices) befall({ ...opening, dice: opening.dice.another() }, device);
}
