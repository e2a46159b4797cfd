import { GraphqlRequestError, type GraphqlExecutor } from '../../../api/graphql-executor';
import { PosFieldWorkDocument } from '../../../api/operations/works/field-works';
import { isRecord } from '../../../domain/json';
import { assetStates } from '../assets/done-assets';

/**
 * For a work that the cloud won't close: of the assets that it calls incomplete, some may have been read long ago and
 * only wait for a signature. Nobody has to go and scan those.
 */
export const tellingSignatures =
  ({ execute }: GraphqlExecutor, locationId: string, id: string) =>
  async (error: unknown): Promise<never> => {
    const details = error instanceof GraphqlRequestError ? error.extensions?.details : null;
    if (!isRecord(details) || !Array.isArray(details.missingAssetIds) || details.missingAssetIds.length === 0)
      throw error;
    const { work } = await execute(PosFieldWorkDocument, { locationId, id }).catch(() => ({ work: null }));
    const states = work && assetStates(work);
    const unsignedAssetIds = details.missingAssetIds.filter((assetId) => states?.get(assetId) === 'unsigned');
    const known = error as GraphqlRequestError;
    const extensions = { ...known.extensions, details: { ...details, unsignedAssetIds } };
    throw new GraphqlRequestError(known.message, { ...known, extensions });
  };
