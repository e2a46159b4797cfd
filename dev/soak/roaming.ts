import type { FailingDisk } from '../../src/store/db/failing-disk-fixture';
import type { TicketPrinter } from '../../src/sync/gestures/kitchen/ticket-printer';
import type { Cloud } from '../cloud/cloud';
import type { Faults } from '../cloud/faults';
import type { KitchenPaper } from './books/kitchen-paper';
import type { Dice } from './clockwork/dice';
import type { Journal } from './clockwork/journal';
import type { Till } from './till';
import type { Timeline } from './clockwork/timeline';

/** The house as somebody finds it who comes with a device of their own. */
export interface OpenHouse {
  timeline: Timeline;
  journal: Journal;
  cloud: Cloud;
  tills: readonly Till[];
  /** Their own: what they do changes nobody else's luck. */
  dice: Dice;
  /** Nobody touches anybody else's orders. */
  worksAlone: boolean;
  kitchen: KitchenPaper;
  /** Where devices keep their files. Yesterday's are still there. */
  directory: string;
  idTokenOf(userId: string): string;
}

/** Whatever speaks with the cloud. Its line is found by its name, which is also that of the actor who acts on it. */
export interface Device {
  name: string;
  userId: string;
  /** What its line does to its calls; the house changes the weather on each. */
  faults: Faults;
  disk: FailingDisk;
  /** It has a line of its own, and hears nothing of a cut in the house. */
  isOnTheRoad?: boolean;
  /** Somebody sets its clock, or the network does. */
  setClock(offMs: number): void;
  /** Whether it has reached the cloud lately, as its own engine knows. */
  isOnline?(): boolean;
  /** The sheets of whoever sends orders to the kitchen from it. */
  printTicket?: TicketPrinter;
}

/** A device that works beside the tills, on somebody's belt or on the road. */
export interface Roamer extends Device {
  /** The day is over: from now on it doesn't die, and whoever holds it starts nothing new. */
  protect(): void;
  /** What it, the cloud and the tills tell differently when all is over. */
  disagreements(): string[];
  close(): void;
}

/** Asked every evening anew. */
export type Joins = (house: OpenHouse) => Promise<Roamer>;
