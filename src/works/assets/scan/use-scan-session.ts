import { useCallback, useRef, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetByCodeDocument } from '../../../api/operations/works/assets';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { resolveScannedAsset } from '../../data/assets/resolve-scanned-asset';
import { useFieldOnline } from '../../data/on-device/field-work-provider';
import { useFindFieldAsset } from '../../data/on-device/use-field-works';
import type { ReadMethod } from '../scanner/code-reader';
import { afterScan } from './scan-state';
import type { ScanMode, ScanState } from './scan-state';

/** Finds the asset behind each code, one at a time. */
export function useScanSession(locationId: string, mode: ScanMode) {
  const navigation = usePosNavigation();
  const findLocal = useFindFieldAsset(locationId);
  const online = useFieldOnline();
  const [state, setState] = useState<ScanState>({ kind: 'scanning' });
  const isResolving = useRef(false);
  const scanOn = useCallback(() => setState({ kind: 'scanning' }), []);

  async function read(code: string, method: ReadMethod): Promise<void> {
    // The camera may read the next label before the scanner is drawn as paused.
    if (isResolving.current) return;
    isResolving.current = true;
    setState({ kind: 'resolving' });
    const resolution = await resolveScannedAsset(code, {
      findLocal,
      online,
      assetByCode: async (wanted) =>
        (await executeGraphql(PosAssetByCodeDocument, { locationId, code: wanted })).assetByCode,
    });
    isResolving.current = false;
    // Whoever has opened something else meanwhile isn't looking for this asset any more.
    if (!navigation.isFocused()) return scanOn();
    const next = afterScan(resolution, method, mode);
    if (next.kind !== 'open') return setState(next);
    scanOn();
    navigation.navigate('AssetDetail', { assetId: next.assetId });
  }

  return { state, read, scanOn };
}
