import type { WorkCustomerAddress, WorkCustomerItem } from '../../../../api/operations/works/work-customers';
import { joined } from '../../../../domain/joined';
import { addressLine } from '../../../../domain/works/labels/work-labels';

type ChoosableAddress = Pick<WorkCustomerAddress, 'label' | 'street' | 'houseNumber' | 'city'>;

/** "Magazzino · Via dei Mille 20 · Genova" */
export const addressChoiceLabel = ({ label, street, houseNumber, city }: ChoosableAddress): string =>
  joined(' · ', label, addressLine({ street, houseNumber }), city);

/** "Via del Tritone 9, Genova · +1"; null without an address. */
export function customerAddressLine({ addresses }: Pick<WorkCustomerItem, 'addresses'>): string | null {
  const [first, ...others] = addresses;
  if (!first) return null;
  return joined(' · ', addressLine(first), others.length > 0 && `+${others.length}`);
}
