import { log } from '../../../platform/log';
import { MAKES } from '../../../printers/fiscal/makes';
import type { FiscalVendor } from '../../../printers/fiscal/printer-config';
import type { LocalDb } from '../../../store/local-db';
import type { FiscalNumbers } from '../../ledger/ledger-moves';
import { ledgerLastFiscalOnPrinter } from '../../ledger/ledger-reads';
import type { FiscalJob } from '../fiscal-job';

/** A document of a printer, as its own memory names it. */
export interface FoundVoid {
  zNumber: number;
  number: number;
  /** DDMMYYYY. */
  fiscalDate: string;
  serialNumber: string | null;
}

interface RefusedVoid {
  printerId: string;
  vendor: FiscalVendor;
  error: string | undefined;
  /** How often the document went to a printer before. */
  requeuesSoFar: number;
}

/** Whether the printer refused a void because the receipt has one. */
export const hasItsVoid = ({ kind }: Pick<FiscalJob, 'kind'>, error: string | undefined): boolean =>
  kind === 'void' && error?.includes('(status: 39)') === true;

export type AlreadyVoided = ReturnType<typeof createAlreadyVoided>;

/** Voids that were sent once more because nobody was sure of them, and that the printer had made the first time. */
export function createAlreadyVoided(db: LocalDb) {
  const requeued = new Map<string, FoundVoid | null>();
  return {
    /** A check has sent the void back to its printer. `found` is the document that it took for it, if any. */
    noteRequeued: (jobId: string, found: FoundVoid | null) => void requeued.set(jobId, found),

    /** Null for a refusal that says anything else. The numbers are missing when nobody has seen the document. */
    numbersOf(job: FiscalJob, { printerId, vendor, error, requeuesSoFar }: RefusedVoid): FiscalNumbers | null {
      const found = requeued.get(job.id);
      requeued.delete(job.id);
      // After a restart of the till only the ledger remembers that this isn't the first try.
      const isSecondTry = found !== undefined || (MAKES[vendor].provesEarlierVoid && requeuesSoFar > 0);
      if (!isSecondTry || !hasItsVoid(job, error)) return null;
      log.info('stampa fiscale: annullo già emesso (status 39), chiuso come emesso', job.id);
      if (!found) return {};
      return {
        fiscalNumber: String(found.number),
        zRepNumber: String(found.zNumber),
        fiscalDate: found.fiscalDate || undefined,
        printerSerialNumber: found.serialNumber ?? ledgerLastFiscalOnPrinter(db, printerId)?.printerSerial,
      };
    },
  };
}
