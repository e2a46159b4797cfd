import type { CatalogPrinter } from '../../store/catalogue/records';

/** One sheet for one ticket printer. */
export interface DeviceJob {
  /** The job of the ledger that it belongs to. */
  ledgerId: string | null;
  printer: CatalogPrinter;
  /**
   * The sheet as it is when its printer takes it; null when nothing that it was for is wanted any more. It may be on paper
   * already when an earlier try ended without an answer.
   */
  draw(mayBeOnPaper?: boolean): Uint8Array | null;
  /** What it is, in a few words. With its printer it names the sheet among those of its job, also after a restart. */
  label: string;
}

/** Where whoever draws sheets puts them. */
export interface DeviceJobQueue {
  enqueue(job: DeviceJob): void;
}
