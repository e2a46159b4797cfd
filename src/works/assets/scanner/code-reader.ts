import { createScanDebounce } from '../../data/assets/scan-debounce';
import { scannedCodeOf } from '../../data/assets/scanned-code';

/** How a code came in: by the camera, from a tag, or typed. */
export type ReadMethod = 'qr' | 'nfc' | 'manual';

export const NOT_AN_ASSET_TEXT = 'Questo codice non è di un bene: inquadra l’etichetta del bene.';

/** Tells what a read means: the code of an asset, something else that people hold up, or nothing new. */
export function createCodeReader(hosts: readonly string[], now?: () => number) {
  const { accept } = createScanDebounce(now);
  return (text: string, method: ReadMethod, paused: boolean): { code: string } | 'notAnAsset' | null => {
    const code = method === 'manual' ? text.trim() : scannedCodeOf(text, hosts);
    if (!code) return paused ? null : 'notAnAsset';
    return accept(code, paused) ? { code } : null;
  };
}
