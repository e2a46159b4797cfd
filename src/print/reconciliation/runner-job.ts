import { isRecord, parseJson } from '../../domain/json';
import type { PrintLedgerEntry, PrintLedgerStatus, ServerClosing } from '../ledger/ledger-entry';
import { documentNumber } from '../ledger/voided-sale';

/** What was sold, as far as a document and the sale behind it can be compared. */
export interface DocumentFingerprint {
  items: readonly SoldItem[];
  totalCents: number;
  method: 'cash' | 'card' | 'ticket' | 'other';
}

export interface SoldItem {
  description: string;
  quantity: number;
  amountCents: number;
}

export interface DocumentNumber {
  zNumber: number;
  number: number;
}

/** A fiscal document of the ledger, as a check against the printer sees it. */
export interface RunnerJob {
  id: string;
  printerId: string | null;
  sentAt: string | null;
  /** By the house's clock. */
  printedAt: string | null;
  kind: 'sale' | 'void';
  status: PrintLedgerStatus;
  fiscalNumber: number | null;
  zRepNumber: number | null;
  /** The cloud closed it, and no printer has issued it. */
  serverDiscarded: boolean;
  /** Of a sale that may have to be found among the printer's documents. */
  fingerprint: DocumentFingerprint | null;
  voidOf: DocumentNumber | null;
  /** 0 while nobody knows it. */
  amountCents: number;
  amountKnown: boolean;
}

type ConfirmedJob = RunnerJob & { fiscalNumber: number; zRepNumber: number };

/** It is on paper, under numbers of its own. */
export const isConfirmed = (job: RunnerJob): job is ConfirmedJob =>
  job.status === 'completed' && job.fiscalNumber !== null && job.zRepNumber !== null;

/** It may be on paper, and nobody knows under which number. */
export const isInDoubt = (job: RunnerJob): boolean =>
  !job.serverDiscarded && (job.status === 'needs_check' || (job.status === 'completed' && !isConfirmed(job)));

const SENT: readonly PrintLedgerStatus[] = ['completed', 'needs_check', 'printing'];

/** It is on paper, or may be. */
export const isSent = ({ serverDiscarded, status }: RunnerJob): boolean => !serverDiscarded && SENT.includes(status);

const NOT_CLOSED: ServerClosing = { completedBy: null, serverCloseReason: null };

/** Null for a job that is no fiscal document. */
export function runnerJobOf(entry: PrintLedgerEntry, closing = NOT_CLOSED): RunnerJob | null {
  const { id, kind, printerId, sentAt, status, amountCents, voidOfZ, voidOfNumber, completedAt } = entry;
  if (kind !== 'receipt' && kind !== 'void') return null;
  const job: RunnerJob = {
    id,
    printerId,
    sentAt,
    printedAt: completedAt,
    kind: kind === 'void' ? 'void' : 'sale',
    status,
    fiscalNumber: documentNumber(entry.fiscalNumber),
    zRepNumber: documentNumber(entry.zRepNumber),
    serverDiscarded: isServerDiscarded(entry, closing),
    fingerprint: null,
    voidOf: voidOfZ !== null && voidOfNumber !== null ? { zNumber: voidOfZ, number: voidOfNumber } : null,
    amountCents: amountCents ?? 0,
    amountKnown: amountCents !== null,
  };
  return kind === 'receipt' && !isConfirmed(job) ? { ...job, fingerprint: fingerprintOf(entry) } : job;
}

function isServerDiscarded({ fiscalNumber }: PrintLedgerEntry, { completedBy, serverCloseReason }: ServerClosing) {
  if (completedBy !== 'server') return false;
  return serverCloseReason === null ? fiscalNumber === null : serverCloseReason === 'discarded';
}

const METHODS: Partial<Record<string, DocumentFingerprint['method']>> = {
  cash: 'cash',
  card: 'card',
  debit: 'card',
  bankTransfer: 'card',
  gateway: 'card',
  voucher: 'ticket',
};

/** Null once the payload has gone to the cloud. */
function fingerprintOf({ payload, amountCents }: PrintLedgerEntry): DocumentFingerprint | null {
  const job = parseJson(payload);
  const document = isRecord(job) ? job.document : null;
  if (!isRecord(document) || !Array.isArray(document.lines)) return null;
  const { amountCents: total, method } = document;
  return {
    items: document.lines.map(itemOf),
    totalCents: typeof total === 'number' ? total : (amountCents ?? 0),
    method: (typeof method === 'string' && METHODS[method]) || 'other',
  };
}

function itemOf(line: unknown): SoldItem {
  const { description, quantity, grossCents } = isRecord(line) ? line : {};
  return {
    description: typeof description === 'string' ? description : '',
    quantity: typeof quantity === 'number' ? quantity : 0,
    amountCents: typeof grossCents === 'number' ? grossCents : 0,
  };
}
