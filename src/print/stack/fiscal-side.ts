import type { HubEntry } from './hub-entry';

/** The stack's fiscal printers, as its queue works with them. */
export interface FiscalSide<Job extends { id: string }> {
  /** One conversation at a time with any printer, ticket printers included, in the order in which they were asked for. */
  withDevice<Result>(deviceId: string, work: () => Promise<Result>): Promise<Result>;
  /** Null when the job was refused, or has to wait where it is. */
  admitFiscalJob(entry: HubEntry): Job | null | 'check_with_server';
  /** For a job that is too old to print without asking. */
  checkOldFiscalJob(entry: HubEntry): Promise<Job | null>;
  /** Completes when the job is settled, printed or not. */
  queue: {
    enqueue(job: Job): Promise<void>;
    expedite(jobId: string, at: string): boolean;
    pause(): void;
    resume(): void;
    stop(): void;
    status(): { running: number; pending: number; paused: boolean };
  };
  /** Whether no fiscal printer of this till can be reached. */
  isUnreachable(): boolean;
}
