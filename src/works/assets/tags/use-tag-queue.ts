import { useIsFocused } from '@react-navigation/native';
import { useEffect, useReducer } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosMarkAssetNfcWrittenDocument } from '../../../api/operations/works/assets';
import { log } from '../../../platform/log';
import { nfc } from '../../../platform/nfc';
import { pause } from '../../../platform/pause';
import {
  createTagQueue,
  currentTag,
  reduceTagQueue,
  type TagEvent,
  type TagItem,
  type TagMark,
  type TagQueue,
} from '../../data/tags/tag-queue';
import { createTagWriter } from '../../data/tags/tag-writer';

const TRY_AGAIN_AFTER_MS = 800;

/** Outlives the page: a tag may lie under the phone for longer. */
const writer = createTagWriter(nfc);

export interface TagQueueStart {
  items: readonly TagItem[];
  /** The addresses on the tags of other assets. */
  inUse: readonly string[];
  lock: boolean;
}

/** Whoever starts with the lock was asked about it. */
const startQueue = ({ items, lock }: TagQueueStart): TagQueue => ({
  ...createTagQueue(items, lock),
  lockConfirmed: lock,
});

/** Writes tag after tag, and tells the cloud of each. Nothing is written while `held`, or behind another page. */
export function useTagQueue(locationId: string, start: TagQueueStart, held: boolean) {
  const [queue, dispatch] = useReducer(reduceTagQueue, start, startQueue);
  const { pendingMark, lock } = queue;
  const inFront = useIsFocused();
  const wanted = held || !inFront || pendingMark ? null : currentTag(queue);

  const { inUse } = start;
  useEffect(() => (inFront ? writer.open(inUse) : undefined), [inFront, inUse]);

  useEffect(() => {
    if (!wanted) return;
    const waiting = new AbortController();
    void writeTag(wanted, lock, waiting.signal, dispatch);
    return () => waiting.abort();
  }, [wanted, lock]);

  useEffect(() => {
    if (!pendingMark) return;
    let isWanted = true;
    void markWritten(locationId, pendingMark).then((told) => {
      if (isWanted) dispatch({ type: told ? 'marked' : 'markFailed' });
    });
    return () => {
      isWanted = false;
    };
  }, [locationId, pendingMark]);

  async function markAgain(mark: TagMark): Promise<void> {
    if (await markWritten(locationId, mark)) dispatch({ type: 'remarked', assetId: mark.assetId });
  }

  return { queue, dispatch, markAgain };
}

async function writeTag(tag: TagItem, lock: boolean, signal: AbortSignal, dispatch: (event: TagEvent) => void) {
  while (!signal.aborted) {
    try {
      const locked = await writer.write(tag.url, lock, signal);
      return dispatch({ type: 'written', locked });
    } catch (error) {
      if (signal.aborted) return;
      log.info('tag: non scritto', error);
      dispatch({ type: 'writeFailed' });
      await pause(TRY_AGAIN_AFTER_MS);
    }
  }
}

async function markWritten(locationId: string, { assetId, locked }: TagMark): Promise<boolean> {
  try {
    await executeGraphql(PosMarkAssetNfcWrittenDocument, { locationId, assetId, locked });
    return true;
  } catch (error) {
    log.warn('tag: bene non segnato sul server', error);
    return false;
  }
}
