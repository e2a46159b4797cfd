/** How a printer's turn with a document ended. "done" settles the document, whatever became of it. */
export type FiscalRunResult = { status: 'done' } | UnfinishedRun;

export interface UnfinishedRun {
  /**
   * "offline" and "not_ready" keep the document from this printer until it is heard of again. With "not_started" it can't
   * print this document at all.
   */
  status: 'offline' | 'not_ready' | 'not_started';
  reason: string;
}

export const FISCAL_RUN_DONE: FiscalRunResult = { status: 'done' };
