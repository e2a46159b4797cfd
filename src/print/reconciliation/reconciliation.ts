import type { RtReconciliationInputRow } from '../../api/operations/payments/receipts';
import type { RtCounters } from '../../printers/fiscal/readings/records';
import type { FoundVoid } from '../fiscal/run/already-voided';
import type { RtBaseline } from './judge-counters';
import type { RtDocument } from './match-documents';
import type { RunnerJob } from './runner-job';

/** What a check of the printers against the ledger works with. Printers are named by their ids. */
export interface ReconciliationDeps {
  /** The order of things. */
  now(): Date;
  sleep(ms: number): Promise<void>;
  queue(): { running: number; pending: number };
  readCounters(rt: string): Promise<RtCounters>;
  /** The date is DDMMYY. Null: it can't be read. */
  readDocument(rt: string, zNumber: number, number: number, date: string): Promise<RtDocument | 'not_found' | null>;
  /** `serial` is the printer's that stands there, if it could be asked. */
  jobsOn(rt: string, serial?: string | null): RunnerJob[];
  /** Recorded within the time, and taken by no printer yet; `before` null is open. */
  unsent(since: string, before: string | null): RunnerJob[];
  /** Answers whether the document could be closed. */
  markEmitted(job: RunnerJob, emitted: EmittedDocument): boolean;
  /** `found`: the document that a void may be already. */
  requeue(job: RunnerJob, found: FoundVoid | null): void;
}

export interface EmittedDocument {
  zNumber: number;
  number: number;
  /** DDMMYYYY. */
  fiscalDate: string | null;
  amountCents: number | null;
  serialNumber: string | null;
}

/** The printer that stood there at the last check: another one may have come in its place. */
export interface StandingPrinter {
  serialNumber: string;
  /** What was sent before went to the one before; empty for the first. */
  since: string;
  /** How many it had made by then. */
  closures?: number;
}

export interface ReconciliationInput {
  printers: readonly string[];
  baselines: Readonly<Record<string, RtBaseline>>;
  /** How many closures a printer had after the last one that the till knows of, and when that was. */
  zDoneClosures: Readonly<Record<string, number>>;
  zDoneAt: Readonly<Record<string, string>>;
  standing: Readonly<Record<string, StandingPrinter>>;
  /** Those whose counters are taken as they are. */
  rebase: readonly string[];
  siteSince: string;
  holdSince: string | null;
  heldCount: number;
}

export interface RtCheckOutcome {
  printerId: string;
  reading: RtCounters | null;
  outcome: 'balanced' | 'unbalanced' | 'over' | 'unreadable';
  inDoubt: number;
  needsCheck: number;
  /** Null while nobody knows its serial number. */
  standing: StandingPrinter | null;
  /** When the till's first document of its current day came out, by the house's clock. */
  firstPrintedAt: string | null;
  /** Its closures, when somebody else has made one since the till's last. */
  foreignZClosures: number | null;
}

export interface ReconciliationDone {
  status: 'done';
  site: 'balanced' | 'unbalanced' | 'over';
  rts: readonly RtCheckOutcome[];
  baselines: Record<string, RtBaseline>;
  /** Something could be told if somebody looked again in a moment. */
  retrySoon: boolean;
  rows: readonly RtReconciliationInputRow[];
}

/** Documents go before: a check that meets one gives up. */
export type ReconciliationResult = { status: 'suspended' } | ReconciliationDone;
