import type { PrintJobRecord } from '../orders/records';
import type { CloudState } from '../state';

interface Delivery {
  isHeard(topic: string): boolean;
  publish(topic: string, message: object): void;
}

const topicOf = ({ locationId, terminalId, topic }: PrintJobRecord) =>
  `locations/${locationId}/terminals/${terminalId}/${topic}`;

/** Brings every job to the till that is to print it, again and again until the till says that it has it. */
export function createPrintJobDelivery({ printJobs }: Pick<CloudState, 'printJobs'>, { isHeard, publish }: Delivery) {
  /** When each was last sent. A job that is given to another till is a new record, and goes out at once. */
  const sentIn = new WeakMap<PrintJobRecord, number>();
  let round = 0;

  function deliver(): void {
    for (const job of printJobs) {
      const topic = topicOf(job);
      if (job.isTaken || round - (sentIn.get(job) ?? -2) < 2 || !isHeard(topic)) continue;
      sentIn.set(job, round);
      publish(topic, job.message);
      // Nobody answers to a plea for haste.
      if (job.id.startsWith('urgent:')) printJobs.delete(job.id);
    }
  }

  return {
    deliver,

    /** What waited longest without an answer goes out once more. */
    nextRound(): void {
      round += 1;
      deliver();
    },

    /** The till has come back: whatever it was sent before may be lost. */
    listenerCame(topic: string): void {
      for (const job of printJobs) if (topicOf(job) === topic) sentIn.delete(job);
      deliver();
    },

    acknowledged(topic: string, id: string): void {
      const job = printJobs.get(id);
      if (!job || topicOf(job) !== topic) return;
      // A receipt stays until it is printed: the hub may have to print it instead.
      if (job.topic === 'payments') printJobs.put({ ...job, isTaken: true });
      else printJobs.delete(id);
    },
  };
}
