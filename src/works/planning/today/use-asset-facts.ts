import { useEffect, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetTagsDocument } from '../../../api/operations/works/assets';
import { nfc } from '../../../platform/nfc';

export interface AssetCounts {
  total: number;
  found: number;
  written: number;
}

/** Null until the cloud has answered; without a network the card does without them. */
export function useAssetCounts(locationId: string, reloadToken: number): AssetCounts | null {
  const [counts, setCounts] = useState<AssetCounts | null>(null);
  useEffect(() => {
    let isWanted = true;
    executeGraphql(PosAssetTagsDocument, { locationId }).then(
      ({ assets }) => {
        if (!isWanted) return;
        setCounts({
          total: assets.length,
          found: assets.filter(({ lastScan }) => lastScan).length,
          written: assets.filter(({ nfcWrittenAt }) => nfcWrittenAt).length,
        });
      },
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [locationId, reloadToken]);
  return counts;
}

export function useNfcSupport(): boolean {
  const [isSupported, setSupported] = useState(false);
  useEffect(() => {
    nfc.isSupported().then(setSupported, () => {});
  }, []);
  return isSupported;
}
