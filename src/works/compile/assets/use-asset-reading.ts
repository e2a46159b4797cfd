import { useState } from 'react';
import { log } from '../../../platform/log';
import { currentFix } from '../../../platform/position';
import { assetProgress, doneAssetIds } from '../../data/assets/done-assets';
import { judgeScan } from '../../data/assets/judge-scan';
import type { ScanWarning } from '../../data/assets/judge-scan';
import { normalizeCode } from '../../data/assets/scanned-code';
import { useFindFieldAsset } from '../../data/on-device/use-field-works';
import type { CompileStepProps } from '../step-props';
import { recordReading } from './asset-records';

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
export function useAssetReading({ work, gestures, locationId }: CompileStepProps) {
  const findLocal = useFindFieldAsset(locationId);
  /** In this visit, the last one last. */
  const [saved, setSaved] = useState<readonly OpenAsset[]>([]);
  const [open, setOpen] = useState<OpenAsset | null>(null);
  const [warning, setWarning] = useState<Warning | null>(null);
  const done = new Set([...doneAssetIds(work), ...saved.map(({ assetId }) => assetId)]);

  function record({ assetId }: OpenAsset, method: keyof typeof METHOD, needsFix: boolean): void {
    const scan = { assetId, method: METHOD[method] };
    if (!needsFix) return recordReading(gestures, work, { ...scan, fix: null });
    currentFix(FIX_MS)
      .then((fix) => recordReading(gestures, work, { ...scan, fix }))
      .catch((error) => log.error('beni: lettura non registrata', error));
  }

  function read(code: string, method: keyof typeof METHOD): void {
    const verdict = judgeScan(code, { expected: work.expectedAssets, done, findLocal });
    if (verdict.kind === 'warn') {
      const other = verdict.reason === 'otherCustomer' ? findLocal(normalizeCode(code)) : null;
      const asset = other && { assetId: other.id, code: other.code ?? other.id, isExpected: false };
      return setWarning({ reason: verdict.reason, asset });
    }
    const { assetId, firstScan } = verdict;
    const expected = work.expectedAssets.find((candidate) => candidate.assetId === assetId);
    const asset = { assetId, code: expected?.code ?? assetId, isExpected: true };
    record(asset, method, firstScan);
    setOpen(asset);
  }

  return {
    done,
    progress: assetProgress(work.expectedAssets, done),
    lastSaved: saved.at(-1) ?? null,
    open,
    warning,
    read,
    dropWarning: () => setWarning(null),
    /** Takes the asset of another customer, as whoever stands before it says. */
    readAnyway(asset: OpenAsset): void {
      setWarning(null);
      record(asset, 'manual', false);
      setOpen(asset);
    },
    close(isSaved: boolean): void {
      if (isSaved && open) setSaved([...saved, open]);
      setOpen(null);
    },
  };
}
