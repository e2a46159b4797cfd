import { useEffect, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetTagsDocument } from '../../../api/operations/works/assets';
import { nfc } from '../../../platform/nfc';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useStored } from '../../../ui/use-stored';
import { useTill } from '../../../ui/navigation/till';
import { assetsScannedHere } from '../../data/assets/scanned-here';
import { useReadAgain } from '../home/use-read-again';

interface AssetCounts {
  total: number;
  found: number;
  written: number;
}

/** Null until the cloud has answered; without a network the card does without them. */
export function useAssetCounts(reloadToken: number): AssetCounts | null {
  const { locationId } = useTill();
  const { state, refetch } = useRemoteQuery(locationId, () => executeGraphql(PosAssetTagsDocument, { locationId }));
  useReadAgain(reloadToken, refetch);
  const scannedHere = useStored(assetsScannedHere);
  if (state.status !== 'ready') return null;
  const { assets } = state.data;
  return {
    total: assets.length,
    found: assets.filter(({ id, lastScan }) => lastScan || scannedHere.has(id)).length,
    written: assets.filter(({ nfcWrittenAt }) => nfcWrittenAt).length,
  };
}

export function useNfcSupport(): boolean {
  const [isSupported, setSupported] = useState(false);
  useEffect(() => {
    nfc.isSupported().then(setSupported, () => {});
  }, []);
  return isSupported;
}
