import type { AssetTag, NearbyAddress } from '../../../api/operations/works/assets';
import type { AssetScanMethod } from '../../../api/schema-enums';
import { addressLine } from '../../../domain/works/labels/work-labels';
import type { GeoFix } from '../../../platform/position/position';
import type { GivenDestination } from '../../data/gestures/copy/services-and-assets';
import type { WorkGestures } from '../../data/gestures/work-gestures';
import type { ReadMethod } from '../scanner/code-reader';

export interface NearestAddress {
  id: string;
  label: string | null;
  street: string;
  houseNumber: string | null;
  city: string;
  customerName: string | null;
}

/** Where an asset is. */
export type CensusChoice =
  | { kind: 'hereNow'; address: NearestAddress }
  | { kind: 'site' }
  | { kind: 'customer'; customerId: string; addressId: string; label: string };

export function censusDestination(choice: CensusChoice): GivenDestination {
  if (choice.kind === 'site') return { kind: 'SITE' };
  if (choice.kind === 'hereNow') return { kind: 'CUSTOMER', addressId: choice.address.id };
  return { kind: 'CUSTOMER', customerId: choice.customerId, addressId: choice.addressId };
}

/** "Bar Sport · Via San Vincenzo 44" */
export function chosenPlaceText(choice: CensusChoice): string {
  if (choice.kind === 'site') return 'In sede';
  return choice.kind === 'hereNow' ? nearestLabel(choice.address) : choice.label;
}

const METHODS: Record<ReadMethod, AssetScanMethod> = { qr: 'QR', nfc: 'NFC', manual: 'MANUAL' };
export const wireScanMethod = (method: ReadMethod): AssetScanMethod => METHODS[method];

interface Census {
  assetId: string;
  method: ReadMethod;
  fix: GeoFix | null;
  choice: CensusChoice;
}

/** Answers the id of the scan that found the asset. */
export function saveCensus(gestures: WorkGestures, { assetId, method, fix, choice }: Census): string {
  return gestures.together(() => {
    const scanId = gestures.recordScan({ assetId, kind: 'CENSUS', method: wireScanMethod(method), fix });
    gestures.placeByCensus({ scanId, assetId, destination: censusDestination(choice), fix });
    return scanId;
  });
}

/** Only the cloud knows who is near, and only of a place that is known. */
export const hereNowAvailable = (fix: GeoFix | null | undefined, online: boolean): fix is GeoFix =>
  online && Boolean(fix);

export const nearestAddressOf = ({
  id,
  label,
  street,
  houseNumber,
  city,
  customer,
}: NearbyAddress): NearestAddress => ({
  id,
  label: label ?? null,
  street,
  houseNumber: houseNumber ?? null,
  city,
  customerName: customer?.displayName ?? null,
});

/** "Bar Sport · Via San Vincenzo 44" */
export function nearestLabel({ street, houseNumber, city, customerName, label }: NearestAddress): string {
  const name = customerName?.trim() || label?.trim();
  const door = addressLine({ street, houseNumber }) ?? '';
  return name ? `${name} · ${door}` : `${door}, ${city}`;
}

export interface CensusCounts {
  total: number;
  foundIds: ReadonlySet<string>;
}

export const censusCounts = (assets: readonly Pick<AssetTag, 'id' | 'lastScan'>[]): CensusCounts => ({
  total: assets.length,
  foundIds: new Set(assets.filter(({ lastScan }) => lastScan).map(({ id }) => id)),
});

export const withFound = (counts: CensusCounts, assetId: string): CensusCounts =>
  counts.foundIds.has(assetId) ? counts : { ...counts, foundIds: new Set([...counts.foundIds, assetId]) };

export const censusCaption = (counts: CensusCounts | null): string =>
  counts ? `Censimento · ${counts.foundIds.size} di ${counts.total} trovati` : 'Censimento';
