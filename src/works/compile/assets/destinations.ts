import type { AssetDestination, FieldWork } from '../../../domain/works/field-work';
import { addressLine } from '../../../domain/works/labels/work-labels';
import type { PickableCustomer } from '../../planning/customers/picker/local-customers';

export interface DestinationView {
  title: string;
  detail: string | null;
}

/** Where an asset goes; null when nobody has said. */
export const destinationOf = ({ expectedAssets }: FieldWork, assetId: string): AssetDestination | null =>
  expectedAssets.find((asset) => asset.assetId === assetId)?.destination ?? null;

const PLACES: Partial<Record<AssetDestination['kind'], string>> = {
  SITE: 'Magazzino',
  COORDINATES: 'Un punto sulla mappa',
};

export function destinationView(
  { kind, customerId, addressId }: AssetDestination,
  work: Pick<FieldWork, 'address' | 'addressId'>,
  customers: readonly PickableCustomer[],
): DestinationView {
  const place = PLACES[kind];
  if (place) return { title: place, detail: null };
  const customer = customers.find(({ id }) => id === customerId);
  const address = addressId === work.addressId ? work.address : customer?.addresses.find(({ id }) => id === addressId);
  const line = addressId === null ? null : addressLine(address);
  return customer ? { title: customer.displayName, detail: line } : { title: line ?? 'Dal cliente', detail: null };
}
