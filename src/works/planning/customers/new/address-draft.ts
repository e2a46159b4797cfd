import type { AddressInput, CustomerAddressInput } from '../../../../api/operations/works/work-customers';
import { normalizeCustomerValue } from '../../../../store/customers/customer-fields';

/** An address as it is typed. */
export interface AddressDraft {
  label: string;
  street: string;
  houseNumber: string;
  postalCode: string;
  city: string;
  /** In Italy a province's code. */
  province: string;
  country: string;
}

export const EMPTY_ADDRESS: AddressDraft = {
  label: '',
  street: '',
  houseNumber: '',
  postalCode: '',
  city: '',
  province: '',
  country: 'IT',
};

export const ADDRESS_PROBLEM_TEXT = {
  address_required: 'Via, CAP e città sono obbligatori.',
  address_partial: 'Compila insieme via, CAP e città, oppure lascia vuoto l’indirizzo.',
} as const;

/** What was typed, ready to be sent, or why it can't be. */
export type Checked<Input, Problem> = { ok: true; input: Input } | { ok: false; problem: Problem };

/** A province belongs to its country. */
export const withCountry = (address: AddressDraft, country: string): AddressDraft =>
  address.country === country ? address : { ...address, country, province: '' };

/** Null until somebody has typed all that an address needs. */
function addressInput(address: AddressDraft): AddressInput | null {
  const [street, postalCode, city] = [address.street, address.postalCode, address.city].map(normalizeCustomerValue);
  if (!street || !postalCode || !city) return null;
  return {
    street,
    postalCode,
    city,
    houseNumber: normalizeCustomerValue(address.houseNumber),
    label: normalizeCustomerValue(address.label),
    province: normalizeCustomerValue(address.province),
    country: normalizeCustomerValue(address.country),
  };
}

export function customerAddressInput(
  customerId: string,
  address: AddressDraft,
): Checked<CustomerAddressInput, 'address_required'> {
  const input = addressInput(address);
  return input ? { ok: true, input: { customerId, ...input } } : { ok: false, problem: 'address_required' };
}

/** Of somebody who may do without an address, but not with half of one. */
export function optionalAddressInput(address: AddressDraft): Checked<AddressInput | undefined, 'address_partial'> {
  const input = addressInput(address) ?? undefined;
  const { country: _, ...typed } = address;
  return input || Object.values(typed).every((value) => normalizeCustomerValue(value) === null)
    ? { ok: true, input }
    : { ok: false, problem: 'address_partial' };
}
