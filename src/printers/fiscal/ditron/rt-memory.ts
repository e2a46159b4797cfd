/** What must outlive a conversation: a driver object serves only one. */
export interface RtMemory {
  /** Faults with which the printer has refused documents, as flags; they block it until they are gone. */
  blockingFaults: number;
  /** Readings in a row in which the printer declared itself closed. */
  closedReadings: number;
  /** What was last logged of its state, and of the lines that nobody asked for, by reading: only changes are logged. */
  loggedStatus: string;
  ignoredLines: Map<string, string>;
}

const memories = new Map<string, RtMemory>();

export function memoryOf(printerId: string): RtMemory {
  const memory = memories.get(printerId) ?? {
    blockingFaults: 0,
    closedReadings: 0,
    loggedStatus: '',
    ignoredLines: new Map(),
  };
  memories.set(printerId, memory);
  return memory;
}
