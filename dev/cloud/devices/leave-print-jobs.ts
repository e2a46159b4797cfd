import type { CloudState } from '../state';

interface Move {
  from: string;
  to: string;
  topic: 'order-tickets' | 'payments';
}

/**
 * The new hub prints what the old one never took. What a till was paid itself it has printed by itself, and its own printer
 * voids what it has issued.
 */
export function leavePrintJobs({ fiscalPrinters, printJobs, receipts }: CloudState, { from, to, topic }: Move): void {
  const hasPrinter = [...fiscalPrinters].some(({ terminalId }) => terminalId === from);
  for (const job of printJobs) {
    const { paymentTerminalId, action } = job.message as { paymentTerminalId?: string; action?: string };
    const isItsOwn = paymentTerminalId === from || (hasPrinter && action === 'void_receipt');
    if (job.terminalId !== from || job.topic !== topic || job.isTaken || isItsOwn) continue;
    printJobs.put({ ...job, terminalId: to });
    const receipt = receipts.get(job.id);
    if (receipt) receipts.put({ ...receipt, terminalId: to });
  }
}
