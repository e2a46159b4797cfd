import { log } from '../../platform/log';

/** What the till knows of its own traffic with the cloud. */
export interface SyncStatus {
  /** Whether the cloud answered the last time it was tried. */
  online: boolean;
  /** Whether it was tried at all since the start: before that, being offline is no news. */
  contacted: boolean;
  /** Commands on their way. */
  pending: number;
  /** Commands that wait for a person. */
  flagged: number;
  lastAttemptAt: string | null;
  lastError: string | null;
}

export type SyncStatusListener = (status: SyncStatus) => void;

/** Holds the status, and tells of it only when it has changed: every screen draws anew. */
export function createStatusBoard(initial: SyncStatus) {
  let status = initial;
  const listeners = new Set<SyncStatusListener>();

  return {
    status: () => status,

    subscribe(listener: SyncStatusListener): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },

    publish(changes: Partial<SyncStatus>): void {
      const next = { ...status, ...changes };
      if ((Object.keys(next) as (keyof SyncStatus)[]).every((field) => next[field] === status[field])) return;
      status = next;
      for (const listener of listeners) {
        try {
          listener(next);
        } catch (error) {
          log.error('sync: un listener dello stato ha lanciato', error);
        }
      }
    },
  };
}
