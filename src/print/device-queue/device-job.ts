import type { CatalogPrinter } from '../../store/catalogue/records';

/** One sheet for one ticket printer. */
export interface DeviceJob {
  /** The job of the ledger that it belongs to. */
  ledgerId: string | null;
  printer: CatalogPrinter;
  data: Uint8Array;
  /** What it is, in a few words. With its printer it names the sheet among those of its job, also after a restart. */
  label: string;
}

/** Where whoever draws sheets puts them. */
export interface DeviceJobQueue {
  enqueue(job: DeviceJob): void;
}
