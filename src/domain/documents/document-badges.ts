export interface DocumentBadge {
  label: string;
  tone: 'danger' | 'neutral' | 'primary' | 'success' | 'warning';
}

const VOIDED: DocumentBadge = { label: 'Annullato', tone: 'danger' };
const FAILED: DocumentBadge = { label: 'Errore', tone: 'danger' };
const ISSUED: DocumentBadge = { label: 'Emessa', tone: 'success' };
const DELIVERED: DocumentBadge = { label: 'Consegnata', tone: 'success' };
const REJECTED: DocumentBadge = { label: 'Scartata', tone: 'danger' };

const RECEIPTS = new Map<string, DocumentBadge>([
  ['issued', { label: 'Emesso', tone: 'success' }],
  ['failed', FAILED],
]);

export const receiptBadge = ({ status, voidedAt }: { status: string; voidedAt: string | null }): DocumentBadge =>
  voidedAt === null ? (RECEIPTS.get(status) ?? { label: 'In attesa', tone: 'neutral' }) : VOIDED;

const INVOICES = new Map<string, DocumentBadge>([
  ['pending', { label: 'Bozza', tone: 'primary' }],
  ['sending', { label: 'In invio', tone: 'warning' }],
  ['voided', { label: 'Stornata', tone: 'danger' }],
  ['failed', FAILED],
  ['awaiting_signature', { label: 'Da firmare', tone: 'warning' }],
]);

/** Where an invoice that has left stands on its way through the tax office. */
const SENT_INVOICES = new Map<string | null, DocumentBadge>([
  ['delivered', DELIVERED],
  ['accepted', DELIVERED],
  ['rejected', REJECTED],
  ['refused', REJECTED],
  ['error', REJECTED],
  ['deadline_passed', { label: 'Termini scaduti', tone: 'warning' }],
]);

export const invoiceBadge = ({ status, sdiStatus }: { status: string; sdiStatus: string | null }): DocumentBadge =>
  INVOICES.get(status) ?? SENT_INVOICES.get(sdiStatus) ?? ISSUED;
