import type { CloudState } from '../state';

interface Move {
  from: string;
  to: string;
  topic: 'order-tickets' | 'payments';
}

/** The new hub prints what the old one never took. What a till was paid itself it has printed by itself. */
export function leavePrintJobs({ printJobs, receipts }: CloudState, { from, to, topic }: Move): void {
  for (const job of printJobs) {
    const isItsOwn = (job.message as { paymentTerminalId?: string }).paymentTerminalId === from;
    if (job.terminalId !== from || job.topic !== topic || job.isTaken || isItsOwn) continue;
    printJobs.put({ ...job, terminalId: to });
    const receipt = receipts.get(job.id);
    if (receipt) receipts.put({ ...receipt, terminalId: to });
  }
}
