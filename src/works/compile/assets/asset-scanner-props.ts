import type { ComponentType } from 'react';

/** Reads codes of assets for as long as it is shown. */
export type AssetScannerView = ComponentType<{
  onScan: (code: string, method: 'qr' | 'nfc' | 'manual') => void;
  onClose: () => void;
  /** Drops whatever is read. */
  paused?: boolean;
  progress?: { done: number; expected: number };
  hideFinish?: boolean;
}>;
