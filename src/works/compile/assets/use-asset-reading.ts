import { useState } from 'react';
import { currentFix } from '../../../platform/position';
import { useTill } from '../../../ui/navigation/till';
import { judgeScan, type ScanWarning } from '../../data/assets/judge-scan';
import { normalizeCode } from '../../data/assets/scanned-code';
import { useFindFieldAsset } from '../../data/on-device/use-field-works';
import type { CompileStepProps } from '../step-props';
import { recordReading } from './asset-records';
import { readingProgress } from './reading-progress';

const FIX_MS = 4000;
const METHOD = { qr: 'QR', nfc: 'NFC', manual: 'MANUAL' } as const;

export interface OpenAsset {
  assetId: string;
  code: string;
  isExpected: boolean;
}

/** What a code that was read can't be taken for, and the asset that may be meant all the same. */
interface Warning {
  reason: ScanWarning;
  asset: OpenAsset | null;
}

/** The assets of a work, one read after the other. */
export function useAssetReading({ work, gestures }: CompileStepProps) {
  const findLocal = useFindFieldAsset(useTill().locationId);
  /** In this visit, the last one last. */
  const [saved, setSaved] = useState<readonly OpenAsset[]>([]);
  const [open, setOpen] = useState<OpenAsset | null>(null);
  const [warning, setWarning] = useState<Warning | null>(null);
  const progress = readingProgress(work, new Set(saved.map(({ assetId }) => assetId)));

  function read(code: string, method: keyof typeof METHOD): void {
    const verdict = judgeScan(code, { expected: work.expectedAssets, done: progress.through, findLocal });
    if (verdict.kind === 'warn') {
      const other = verdict.reason === 'otherCustomer' ? findLocal(normalizeCode(code)) : null;
      const asset = other && { assetId: other.id, code: other.code ?? other.id, isExpected: false };
      return setWarning({ reason: verdict.reason, asset });
    }
    const { assetId, firstScan } = verdict;
    const expected = work.expectedAssets.find((candidate) => candidate.assetId === assetId);
    recordReading(gestures, work, { assetId, method: METHOD[method], fix: firstScan ? currentFix(FIX_MS) : null });
    setOpen({ assetId, code: expected?.code ?? assetId, isExpected: true });
  }

  return {
    progress,
    lastSaved: saved.at(-1) ?? null,
    open,
    warning,
    read,
    dropWarning: () => setWarning(null),
    /** Takes the asset of another customer, as whoever stands before it says: it counts once its page is saved. */
    readAnyway(asset: OpenAsset): void {
      setWarning(null);
      setOpen(asset);
    },
    close(isSaved: boolean): void {
      if (isSaved && open) setSaved([...saved, open]);
      setOpen(null);
    },
  };
}
