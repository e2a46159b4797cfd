import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';

/** How a printer was when the till last heard of it. */
export interface PrinterReading {
  printerId: string;
  reachable: boolean;
  /** Null for a ticket printer that nobody has heard of yet. */
  health: PrinterHealth | null;
  /** What a fiscal printer itself says of its trouble. */
  detail: string | null;
  at: string | null;
  /** From then on it takes nothing before its Z; as far as anybody can tell. */
  closureDueAt?: string | null;
}

export interface RtReading extends PrinterReading {
  health: PrinterHealth;
  at: string;
}

/** What was just heard of a fiscal printer. */
export interface HeardOfRt {
  reading: RtReading;
  before: RtReading | null;
  /** It was asked how it is. Otherwise all that is known is that it works, or doesn't. */
  wasAsked: boolean;
}

export interface HealthAnswer {
  health: PrinterHealth;
  detail: string | null;
  /** Absent: as it was. */
  closureDueAt?: string | null;
}

const NOT_READY: ReadonlySet<PrinterHealth> = new Set(['no_paper', 'needs_z_closure', 'out_of_service']);
const UNSERVICEABLE: ReadonlySet<PrinterHealth> = new Set(['no_paper', 'out_of_service']);

/** It would refuse whatever it was given now. */
export const isNotReady = (health: PrinterHealth): boolean => NOT_READY.has(health);

/** Whether a closure would make it print. One that nobody has heard of yet counts as well. */
export const isServiceable = (reading: RtReading | null): boolean =>
  reading === null || (reading.reachable && !UNSERVICEABLE.has(reading.health));

export interface PrinterReadings {
  /** It answers, and is as it was. */
  noteAnswer(printerId: string): void;
  noteHealth(printerId: string, answer: HealthAnswer): void;
  /** It has done what it was told. */
  noteWork(printerId: string): void;
  /**
   * It gets nothing else until it is asked again: another printer may have what it lacks. Without an answer nobody has
   * asked how it is.
   */
  noteRefusal(printerId: string, answer?: HealthAnswer): void;
  noteSilence(printerId: string): void;
  /** Null for one that nobody has talked to yet: it counts as reachable, and as ready. */
  readingOf(printerId: string): RtReading | null;
  all(): RtReading[];
  isReachable(printerId: string): boolean;
  isReady(printerId: string): boolean;
}

const WELL: HealthAnswer = { health: 'ok', detail: null };
const GONE: HealthAnswer = { health: 'out_of_service', detail: null };

export function createPrinterReadings(now: () => Date, onHeard: (heard: HeardOfRt) => void): PrinterReadings {
  const readings = new Map<string, RtReading>();
  const refusing = new Set<string>();
  const readingOf = (printerId: string) => readings.get(printerId) ?? null;
  const isReachable = (printerId: string) => readingOf(printerId)?.reachable ?? true;

  function note(
    printerId: string,
    { health, detail, closureDueAt }: HealthAnswer,
    { reachable = true, wasAsked = false } = {},
  ): void {
    const before = readingOf(printerId);
    const reading = {
      printerId,
      reachable,
      health,
      detail,
      at: now().toISOString(),
      closureDueAt: closureDueAt === undefined ? (before?.closureDueAt ?? null) : closureDueAt,
    };
    readings.set(printerId, reading);
    onHeard({ reading, before, wasAsked });
  }

  function asItWas(printerId: string): HealthAnswer {
    const reading = readingOf(printerId);
    return reading?.reachable ? reading : WELL;
  }

  return {
    readingOf,
    all: () => [...readings.values()],
    isReachable,
    isReady(printerId) {
      const reading = readingOf(printerId);
      return isReachable(printerId) && !refusing.has(printerId) && !(reading && isNotReady(reading.health));
    },
    noteAnswer: (printerId) => note(printerId, asItWas(printerId)),
    noteHealth(printerId, answer) {
      refusing.delete(printerId);
      note(printerId, answer, { wasAsked: true });
    },
    noteWork(printerId) {
      refusing.delete(printerId);
      const before = asItWas(printerId);
      // What came out says nothing about how much paper is left.
      note(printerId, before.health === 'paper_low' ? before : WELL);
    },
    noteRefusal(printerId, answer) {
      refusing.add(printerId);
      note(printerId, answer ?? asItWas(printerId), { wasAsked: answer !== undefined });
    },
    noteSilence(printerId) {
      refusing.delete(printerId);
      note(printerId, GONE, { reachable: false });
    },
  };
}
