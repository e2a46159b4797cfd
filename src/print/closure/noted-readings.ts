import type { RtCounters } from '../../printers/fiscal/readings/records';

/** What the closure last saw of a printer's counters. */
export interface NotedReading {
  count: number;
  closures: number;
  needsClosure: boolean;
  at: number;
}

export type NotedReadings = ReturnType<typeof createNotedReadings>;

const wallClock = (milliseconds: number) => new Date(milliseconds).toISOString().slice(0, 19);

/**
 * The printers' counters, and the clock that their fiscal days go by: "2026-03-05T23:57:00", as it hangs on the wall. It is
 * reckoned by the house's time, which stands whatever somebody sets the device's clock to.
 */
export function createNotedReadings(houseNow: () => Date) {
  const readings = new Map<string, NotedReading>();
  let aheadMs: number | null = null;

  return {
    of: (rt: string): NotedReading | null => readings.get(rt) ?? null,
    countOf: (rt: string): number => readings.get(rt)?.count ?? 0,

    note(rt: string, { count, closures, needsClosure, rtDateTime }: RtCounters): void {
      const at = houseNow().getTime();
      readings.set(rt, { count, closures, needsClosure, at });
      const ahead = Date.parse(`${rtDateTime.slice(0, 19)}Z`) - at;
      if (!Number.isNaN(ahead)) aheadMs = ahead;
    },
    noteDocument(rt: string): void {
      const reading = readings.get(rt);
      if (reading) reading.count++;
    },

    /** Null until a printer was read. */
    clock: (): string | null => (aheadMs === null ? null : wallClock(houseNow().getTime() + aheadMs)),
    /** What the printers' clock showed at an instant of the house's. */
    clockAt: (instant: string): string => wallClock(Date.parse(instant) + (aheadMs ?? 0)),
  };
}
