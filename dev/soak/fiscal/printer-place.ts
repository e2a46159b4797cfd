import { MACHINES, type Machine, type Make } from './machines';

/** Its first Z has the number of the old printer's last. */
const CLOSURES_BEHIND = 1;

export interface PrinterPlace extends Machine {
  hasPaper(): boolean;
  /** The Z reports made here, by whichever printer. */
  closes(): number;
  /** The printer breaks down, and another one of the same make, which has served elsewhere, comes to stand here. */
  replace(): Promise<void>;
}

/** Where a fiscal printer stands in the house. */
export async function createPrinterPlace(make: Make, now: () => number): Promise<PrinterPlace> {
  let current = await MACHINES[make]({ now });
  const machines = [current];
  let madeElsewhere = 0;
  let hasPaper = true;
  return {
    get record() {
      return current.record;
    },
    get memory() {
      return current.memory;
    },
    loseNextAnswer: () => current.loseNextAnswer(),
    hasPaper: () => hasPaper,
    setPaper(isThere) {
      hasPaper = isThere;
      current.setPaper(isThere);
    },
    documentAt: (url) => machines.map((machine) => machine.documentAt(url)).find(Boolean) ?? null,
    ...(current.serialLink && { serialLink: () => current.serialLink!() }),
    closes: () => machines.reduce((sum, { memory }) => sum + memory.closures, -madeElsewhere),
    async replace() {
      const closures = Math.max(0, current.memory.closures - CLOSURES_BEHIND);
      current = await MACHINES[make]({ now, serialNumber: `99MEY0${20_000 + machines.length}` });
      current.memory.closures = closures;
      madeElsewhere += closures;
      machines.push(current);
    },
    async stop() {
      for (const { stop } of machines) await stop();
    },
  };
}
