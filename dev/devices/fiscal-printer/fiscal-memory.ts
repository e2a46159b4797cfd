import { randomUUID } from 'node:crypto';
import { PrinterError, REFUSED } from './printer-error';
import type { Receipt } from './read-receipt';

export interface FiscalDocument {
  kind: 'receipt' | 'void';
  /** Counts from 1 on each fiscal day. */
  number: number;
  zNumber: number;
  /** DDMMYYYY. */
  date: string;
  at: number;
  /** What was sold, or taken back. */
  receipt: Receipt;
  /** The receipt that a void cancels. */
  voidOf: { zNumber: number; number: number } | null;
  voided: boolean;
  /** In the public address of its digital form. */
  id: string;
  /** What the e-receipt service made of it: "00" has it, "01" will get it, "03" refused it, "05" knows nothing of it. */
  outcome: string;
  /** The service's own word on that. */
  code: string;
}

export interface ZReport {
  zNumber: number;
  at: number;
  grossCents: number;
  documentCount: number;
}

export interface VoidedNumbers {
  zNumber: number;
  number: number;
  date: string;
  serialNumber: string;
}

/** DDMMYYYY where the printer stands. */
const dateOf = (instant: number) =>
  new Intl.DateTimeFormat('it-IT', { timeZone: 'Europe/Rome', day: '2-digit', month: '2-digit', year: 'numeric' })
    .format(instant)
    .replaceAll('/', '');

/** What no till can change: every document since the printer was sealed. */
export class FiscalMemory {
  readonly serialNumber: string;
  readonly documents: FiscalDocument[] = [];
  closures = 0;
  lastZReport: ZReport | null = null;
  readonly now: () => number;

  constructor(serialNumber: string, now: () => number) {
    this.serialNumber = serialNumber;
    this.now = now;
  }

  get grandTotalCents(): number {
    return this.documents.reduce(
      (total, { kind, receipt }) => total + (kind === 'receipt' ? receipt.totalCents : 0),
      0,
    );
  }

  /** Ends the fiscal day and answers its number. */
  close(): number {
    const { documents, totalCents: grossCents } = this.day;
    this.closures++;
    const report = { zNumber: this.closures, at: this.now(), grossCents, documentCount: documents.length };
    this.lastZReport = report;
    return this.closures;
  }

  /** The documents since the last Z closure, and what they come to. */
  get day() {
    const documents = this.documents.filter(({ zNumber }) => zNumber === this.closures + 1);
    const sum = (wanted: FiscalDocument['kind']) =>
      documents.reduce((total, { kind, receipt }) => total + (kind === wanted ? receipt.totalCents : 0), 0);
    return { documents, isOpen: documents.length > 0, totalCents: sum('receipt'), voidCents: sum('void') };
  }

  issue(receipt: Receipt): FiscalDocument {
    return this.record('receipt', receipt);
  }

  void({ zNumber, number, date, serialNumber }: VoidedNumbers): FiscalDocument {
    const original = this.documents.find(
      (document) => document.zNumber === zNumber && document.number === number && document.date === date,
    );
    if (!original || serialNumber !== this.serialNumber) throw new PrinterError(REFUSED.missing);
    if (original.kind === 'void') throw new PrinterError(REFUSED.notVoidable);
    if (original.voided) throw new PrinterError(REFUSED.alreadyVoided);
    original.voided = true;
    return this.record('void', original.receipt, { zNumber, number });
  }

  private record(
    kind: FiscalDocument['kind'],
    receipt: Receipt,
    voidOf: FiscalDocument['voidOf'] = null,
  ): FiscalDocument {
    const at = this.now();
    const document: FiscalDocument = {
      kind,
      number: this.day.documents.length + 1,
      zNumber: this.closures + 1,
      date: dateOf(at),
      at,
      receipt,
      voidOf,
      voided: false,
      id: randomUUID(),
      outcome: '05',
      code: '',
    };
    this.documents.push(document);
    return document;
  }
}
