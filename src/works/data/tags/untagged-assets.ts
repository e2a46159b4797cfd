import type { AssetTag } from '../../../api/operations/works/assets';
import type { TagItem } from './tag-queue';

const SHORT_ID = 8;

/** The assets that have an address but no tag that carries it. */
export const untaggedAssets = (assets: readonly AssetTag[]): TagItem[] =>
  assets.flatMap(({ id, code, publicUrl, nfcWrittenAt }) =>
    nfcWrittenAt === null && publicUrl ? [{ assetId: id, code: code || id.slice(0, SHORT_ID), url: publicUrl }] : [],
  );

export const addressesOnTags = (assets: readonly AssetTag[]): string[] =>
  assets.flatMap(({ publicUrl, nfcWrittenAt }) => (nfcWrittenAt !== null && publicUrl ? [publicUrl] : []));
