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

/** Each `version` is read anew. Until it is, and when it can't be, the last answer stays. */
export function useAssetCard(locationId: string, assetId: string, version: string, mayRead: boolean) {
  const db = useLocalDb();
  const known = useMemo(() => readAssetName(db, assetId), [db, assetId]);
  const key = mayRead ? `${locationId} ${assetId} ${version}` : null;
  const { state: asked, refetch } = useRemoteQuery(key, async () => {
    const { asset } = await executeGraphql(PosAssetDetailDocument, { locationId, id: assetId });
    return asset;
  });
  const [last, setLast] = useState(asked);
  if (asked.status === 'ready' && asked !== last) setLast(asked);
  const answer = last.status === 'ready' ? last : asked;
  const state: AssetCardState = assetCardState(mayRead ? answer : null, known);
  return { state, refetch };
}

/** The same; null until the cloud has told it once. */
export function useAssetHistory(locationId: string, assetId: string | null, version: string) {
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
  }, [locationId, assetId, version]);
  return history;
}
