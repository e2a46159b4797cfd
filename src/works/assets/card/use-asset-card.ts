import { useEffect, useMemo, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetDetailDocument, PosAssetHistoryDocument } from '../../../api/operations/works/assets';
import type { AssetHistoryEntry } from '../../../api/operations/works/assets';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useLocalDb } from '../../data/on-device/field-work-provider';
import { readAssetName } from '../../data/store/field-assets';
import { assetCardState } from './asset-card-state';
import type { AssetCardState } from './asset-card-state';

const HISTORY_LIMIT = 20;

export function useAssetCard(locationId: string, assetId: string, mayRead: boolean) {
  const db = useLocalDb();
  const known = useMemo(() => readAssetName(db, assetId), [db, assetId]);
  const { state: asked, refetch } = useRemoteQuery(mayRead ? `${locationId} ${assetId}` : null, async () => {
    const { asset } = await executeGraphql(PosAssetDetailDocument, { locationId, id: assetId });
    return asset;
  });
  const state: AssetCardState = assetCardState(mayRead ? asked : null, known);
  return { state, refetch };
}

/** Null until the cloud has told it; when it says nothing the second time, the first answer stays. */
export function useAssetHistory(locationId: string, assetId: string | null, wasPlaced: boolean) {
  const [history, setHistory] = useState<readonly AssetHistoryEntry[] | null>(null);
  useEffect(() => {
    if (assetId === null) return;
    let isWanted = true;
    executeGraphql(PosAssetHistoryDocument, { locationId, assetId, limit: HISTORY_LIMIT }).then(
      ({ assetHistory }) => isWanted && setHistory(assetHistory),
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [locationId, assetId, wasPlaced]);
  return history;
}
