import { formatAssetCode } from '../../../../src/office/works/assets/asset-codes';
import type { AssetRecord } from '../../assets/records';
import type { AddressRecord } from '../../customers/records';
import { doorOf } from './customers';

const KINDS = [
  { prefix: 'SPI', name: 'Spina per la birra', category: 'Spine', at: ['bar-sport', 'bar-sport', 'circolo-nautico'] },
  { prefix: 'FRI', name: 'Frigo per il vino', category: 'Frigoriferi', at: ['circolo-nautico', 'teresa-costa'] },
  { prefix: 'CAF', name: 'Macchina del caffè', category: 'Caffè', at: ['bar-sport', 'mario'] },
] as const;

const OF_A_KIND = 4;

/** The id of an asset of the demo, such as "spi-001". */
export const assetIdOf = (code: string) => code.toLowerCase();

/** What the house lends to its customers; whatever isn't out stands in the storeroom. */
export const assetsOf = (locationId: string, placedOn: string, addresses: readonly AddressRecord[]): AssetRecord[] =>
  KINDS.flatMap(({ prefix, name, category, at }) =>
    Array.from({ length: OF_A_KIND }, (_, index): AssetRecord => {
      const code = formatAssetCode(prefix, index + 1);
      const customerId = at[index] ?? null;
      const door = customerId && addresses.find((address) => address.id === doorOf(customerId));
      const { street, houseNumber, city } = door || { street: null, houseNumber: null, city: null };
      return {
        id: assetIdOf(code),
        locationId,
        code,
        name,
        kind: 'serialized',
        category,
        productId: null,
        shortLinkCode: code.toLowerCase().replace('-', ''),
        archivedAt: null,
        disposed: false,
        placement: { kind: customerId ? 'CUSTOMER' : 'SITE', placedOn, customerId, street, houseNumber, city },
        lastScan: null,
        nfcWrittenAt: null,
        nfcLocked: false,
        history: [],
      };
    }),
  );
