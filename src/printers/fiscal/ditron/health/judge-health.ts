import { healthOf, type PrinterHealth } from '../../readings/printer-health';
import type { RtMemory } from '../rt-memory';
import { faultsIn, faultTexts, FLAG, flagsIn } from './faults';

const DEVICE_CLOSED_READINGS_TO_BLOCK = 3;

interface Reading {
  /** The printer's flags, as it answered. */
  status: string | undefined;
  /** The flags from before the document, when the printer has refused it. */
  refusedWith: number | null;
  needsZClosure: boolean;
}

/**
 * How the printer is. It raises flags for faults that it prints in spite of, so a fault only counts once a document was
 * refused while it was there; then it counts until it is gone.
 */
export function judgeHealth(
  { status, refusedWith, needsZClosure }: Reading,
  memory: RtMemory,
): { health: PrinterHealth; detail: string | null } {
  const flags = flagsIn(status);
  const has = (flag: number) => ((flags ?? 0) & flag) !== 0;
  const details: string[] = [];
  let outOfService = false;

  if (flags !== null) {
    const faults = faultsIn(flags);
    memory.blockingFaults = (memory.blockingFaults | (refusedWith ?? 0)) & faults;
    if (faults !== 0) {
      outOfService = memory.blockingFaults !== 0;
      details.push(`${faultTexts(faults).join(', ')}${outOfService ? '' : '; non blocca finché stampa'}`);
    }
    if (has(FLAG.coverOpen)) details.push('coperchio aperto');
    const closed = closedReadings(has(FLAG.closed), refusedWith, memory);
    if (closed >= DEVICE_CLOSED_READINGS_TO_BLOCK) outOfService = true;
    if (closed > 0) {
      const reading = closed < DEVICE_CLOSED_READINGS_TO_BLOCK ? `, lettura ${closed} di 3` : '';
      details.push(`si dichiara chiusa («Device closed»)${reading}`);
    }
    if (has(FLAG.busy)) details.push('occupata in un lavoro lungo');
  }

  const health = healthOf({
    outOfService,
    noPaper: has(FLAG.paperOut | FLAG.coverOpen),
    needsZClosure,
    paperLow: has(FLAG.paperLow),
  });
  return { health, detail: details.join(', ') || null };
}

function closedReadings(isClosed: boolean, refusedWith: number | null, memory: RtMemory): number {
  const wasClosedAtRefusal = ((refusedWith ?? 0) & FLAG.closed) !== 0;
  const before = wasClosedAtRefusal
    ? Math.max(memory.closedReadings, DEVICE_CLOSED_READINGS_TO_BLOCK - 1)
    : memory.closedReadings;
  memory.closedReadings = isClosed ? before + 1 : 0;
  return memory.closedReadings;
}
