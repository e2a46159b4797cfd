import type { Cloud } from '../cloud/cloud';
import type { Faults } from '../cloud/faults';
import type { Dice } from './dice';
import type { Journal } from './journal';
import type { Till } from './till';
import type { Timeline } from './timeline';

/** The house as somebody finds it who comes with a device of their own. */
export interface OpenHouse {
  timeline: Timeline;
  journal: Journal;
  cloud: Cloud;
  tills: readonly Till[];
  /** Their own: what they do changes nobody else's luck. */
  dice: Dice;
  /** Where devices keep their files. */
  directory: string;
  idTokenOf(userId: string): string;
}

/** A device that works beside the tills, on somebody's belt or on the road. */
export interface Roamer {
  name: string;
  userId: string;
  /** What its line does to its calls; the house changes the weather on it as on the tills'. */
  faults: Faults;
  /** Somebody sets its clock, or the network does. */
  setClock(offMs: number): void;
  /** The day is over: from now on it doesn't die, and whoever holds it starts nothing new. */
  protect(): void;
  /** What it, the cloud and the tills tell differently when all is over. */
  disagreements(): string[];
  close(): void;
}

export type Joins = (house: OpenHouse) => Promise<Roamer>;
