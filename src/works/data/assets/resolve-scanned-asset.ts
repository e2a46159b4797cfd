import type { ScannedAsset as CloudAsset } from '../../../api/operations/works/assets';
import type { FindLocalAsset } from './judge-scan';

export type ScannedAsset = Pick<CloudAsset, 'id' | 'code' | 'productId' | 'otherCustomer' | 'archived'> & {
  /** Null for one that this device knows by its code alone. */
  name: string | null;
};

export type ScanResolution =
  | { kind: 'asset'; asset: ScannedAsset }
  | { kind: 'notAsset' }
  /** This device doesn't know the code, and the cloud can't be asked now. */
  | { kind: 'unknownOffline' };

interface AssetLookup {
  findLocal: FindLocalAsset;
  online: boolean;
  assetByCode(code: string): Promise<ScannedAsset | null | undefined>;
}

export async function resolveScannedAsset(
  code: string,
  { findLocal, online, assetByCode }: AssetLookup,
): Promise<ScanResolution> {
  const known = findLocal(code);
  if (known) return found({ ...known, otherCustomer: false, archived: false });
  if (!online) return { kind: 'unknownOffline' };
  try {
    const asset = await assetByCode(code);
    return asset ? found(asset) : { kind: 'notAsset' };
  } catch {
    return { kind: 'unknownOffline' };
  }
}

const found = ({ id, code, name, productId, otherCustomer, archived }: ScannedAsset): ScanResolution => ({
  kind: 'asset',
  asset: { id, code: code ?? null, name, productId: productId ?? null, otherCustomer, archived },
});
