import { useCallback, useRef, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetByCodeDocument } from '../../../api/operations/works/assets';
import { log } from '../../../platform/log';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { resolveScannedAsset } from '../../data/assets/resolve-scanned-asset';
import { useFieldOnline } from '../../data/on-device/use-field-online';
import { useFindFieldAsset } from '../../data/on-device/use-field-works';
import type { ReadMethod } from '../scanner/code-reader';
import { afterScan, type ScanMode, type ScanState } from './scan-state';

/** Finds the asset behind each code, one at a time. */
export function useScanSession(locationId: string, mode: ScanMode) {
  const navigation = usePosNavigation();
  const findLocal = useFindFieldAsset(locationId);
  const online = useFieldOnline();
  const [state, setState] = useState<ScanState>({ kind: 'scanning' });
  /** The code that is being looked for. */
  const wanted = useRef<{ code: string } | null>(null);
  const scanOn = useCallback(() => setState({ kind: 'scanning' }), []);

  function giveUp(): void {
    if (!wanted.current) return;
    wanted.current = null;
    scanOn();
  }

  async function read(code: string, method: ReadMethod): Promise<void> {
    // The camera may read the next label before the scanner is drawn as paused.
    if (wanted.current) return;
    const mine = { code };
    wanted.current = mine;
    setState({ kind: 'resolving' });
    const resolution = await resolveScannedAsset(code, {
      findLocal,
      online,
      assetByCode: async () => (await executeGraphql(PosAssetByCodeDocument, { locationId, code })).assetByCode,
    }).catch((error: unknown) => {
      log.error('beni: lettura non risolta, si rilegge', error);
      return null;
    });
    if (wanted.current !== mine) return;
    wanted.current = null;
    // Whoever has opened something else meanwhile isn't looking for this asset any more.
    if (!resolution || !navigation.isFocused()) return scanOn();
    const next = afterScan(resolution, method, mode);
    if (next.kind !== 'open') return setState(next);
    scanOn();
    navigation.navigate('AssetDetail', { assetId: next.assetId });
  }

  return { state, read, scanOn, giveUp };
}
