import type { FieldExpectedAsset } from '../../../domain/works/field-work';
import type { FieldAsset } from '../store/field-assets';
import { normalizeCode } from './scanned-code';

/** What a code says to somebody at work on site. */
export type ScanJudgement =
  | { kind: 'open'; assetId: string; workProductId: string | null; firstScan: boolean }
  | { kind: 'warn'; reason: 'unknown' }
  | { kind: 'warn'; reason: 'alreadyRead' | 'otherCustomer'; assetId: string };

export type ScanWarning = Extract<ScanJudgement, { kind: 'warn' }>['reason'];

export type FindLocalAsset = (code: string) => FieldAsset | null | undefined;

interface ScanContext {
  /** In the work's order. */
  expected: readonly FieldExpectedAsset[];
  /** The assets that are done in this work. */
  done: ReadonlySet<string>;
  findLocal: FindLocalAsset;
}

export function judgeScan(text: string, { expected, done, findLocal }: ScanContext): ScanJudgement {
  const code = normalizeCode(text);
  if (code === '') return { kind: 'warn', reason: 'unknown' };
  const isCode = (other: string | null) => other?.toLowerCase() === code.toLowerCase();
  const asset = expected.find((candidate) => isCode(candidate.code) || isCode(candidate.shortLinkCode));
  if (!asset) {
    const other = findLocal(code);
    return other ? { kind: 'warn', reason: 'otherCustomer', assetId: other.id } : { kind: 'warn', reason: 'unknown' };
  }
  const { assetId, workProductId } = asset;
  return done.has(assetId)
    ? { kind: 'warn', reason: 'alreadyRead', assetId }
    : { kind: 'open', assetId, workProductId: workProductId ?? null, firstScan: done.size === 0 };
}

export const SCAN_WARNING_TEXT: Readonly<Record<ScanWarning, { title: string; text: string }>> = {
  unknown: {
    title: 'Codice sconosciuto',
    text: 'Questo codice non è di un bene della tua azienda. Controlla l’etichetta e riprova.',
  },
  otherCustomer: {
    title: 'Bene di un altro cliente',
    text: 'Questo bene non è tra quelli di questo intervento. Puoi continuare, ma controlla di aver letto l’etichetta giusta.',
  },
  alreadyRead: { title: 'Bene già letto', text: 'Hai già salvato questo bene in questo intervento.' },
};
