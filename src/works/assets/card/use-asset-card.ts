import { useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetDetailDocument, PosAssetHistoryDocument } from '../../../api/operations/works/assets';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useStored } from '../../../ui/use-stored';
import { readAssetName } from '../../data/store/field-assets';
import { assetCardState, type AssetCardState } from './asset-card-state';

const HISTORY_LIMIT = 20;

/** Each `version` is read anew. Until it is, and when it can't be, the last answer stays. */
function useLastAnswer<Data>(key: string | null, read: () => Promise<Data>) {
  const { state: asked, refetch } = useRemoteQuery(key, read);
  const [last, setLast] = useState(asked);
  if (asked.status === 'ready' && asked !== last) setLast(asked);
  return { answer: last.status === 'ready' ? last : asked, refetch };
}

export function useAssetCard(locationId: string, assetId: string, version: string, mayRead: boolean) {
  const known = useStored((db) => readAssetName(db, assetId), [assetId]);
  const key = mayRead ? `${locationId} ${assetId} ${version}` : null;
  const { answer, refetch } = useLastAnswer(key, async () => {
    const { asset } = await executeGraphql(PosAssetDetailDocument, { locationId, id: assetId });
    return asset;
  });
  const state: AssetCardState = assetCardState(mayRead ? answer : null, known);
  return { state, refetch };
}

/** The same; null until the cloud has told it once. */
export function useAssetHistory(locationId: string, assetId: string | null, version: string) {
  const key = assetId && `${locationId} ${assetId} ${version}`;
  const { answer } = useLastAnswer(key, async () => {
    const asked = { locationId, assetId: assetId!, limit: HISTORY_LIMIT };
    return (await executeGraphql(PosAssetHistoryDocument, asked)).assetHistory;
  });
  return answer.status === 'ready' ? answer.data : null;
}
