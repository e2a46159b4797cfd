import { PrinterError, REFUSED } from './printer-error';
import type { Receipt } from './read-receipt';

export interface FiscalDocument {
  kind: 'receipt' | 'void';
  /** Counts from 1 on each fiscal day. */
  number: number;
  zNumber: number;
  /** DDMMYYYY. */
  date: string;
  /** What was sold, or taken back. */
  receipt: Receipt;
  voided: boolean;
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
  private readonly now: () => number;

  constructor(serialNumber: string, now: () => number) {
    this.serialNumber = serialNumber;
    this.now = now;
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
    return this.record('void', original.receipt);
  }

  private record(kind: FiscalDocument['kind'], receipt: Receipt): FiscalDocument {
    const document = {
      kind,
      number: this.day.documents.length + 1,
      zNumber: this.closures + 1,
      date: dateOf(this.now()),
      receipt,
      voided: false,
    };
    this.documents.push(document);
    return document;
  }
}
