import { useEffect, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetTagsDocument } from '../../../api/operations/works/assets';
import type { AssetTag } from '../../../api/operations/works/assets';
import { nfc } from '../../../platform/nfc';
import { useStored } from '../../../ui/use-stored';
import { assetsScannedHere } from '../../data/assets/scanned-here';

export interface AssetCounts {
  total: number;
  found: number;
  written: number;
}

/** Null until the cloud has answered; without a network the card does without them. */
export function useAssetCounts(locationId: string, reloadToken: number): AssetCounts | null {
  const [assets, setAssets] = useState<readonly AssetTag[] | null>(null);
  const scannedHere = useStored(assetsScannedHere);
  useEffect(() => {
    let isWanted = true;
    executeGraphql(PosAssetTagsDocument, { locationId }).then(
      (answer) => isWanted && setAssets(answer.assets),
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [locationId, reloadToken]);
  return (
    assets && {
      total: assets.length,
      found: assets.filter(({ id, lastScan }) => lastScan || scannedHere.has(id)).length,
      written: assets.filter(({ nfcWrittenAt }) => nfcWrittenAt).length,
    }
  );
}

export function useNfcSupport(): boolean {
  const [isSupported, setSupported] = useState(false);
  useEffect(() => {
    nfc.isSupported().then(setSupported, () => {});
  }, []);
  return isSupported;
}
