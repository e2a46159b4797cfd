import { normalizeCustomerFields } from '../../store/customers/customer-fields';
import { createCustomerAddress, createLiteCustomer, saveEditedAddress, saveEditedCustomer } from './customer-gestures';
import { addressTextOf, goTo, NO_ADDRESS, type AddressText, type FulfillmentDraft } from './fulfillment-draft';
import type { KnownCustomer, ShownAddress } from './fulfillment-facts';
import type { EditedCustomer, FulfillmentForm } from './fulfillment-form';
import { newLiteCustomerNameOf, seedOf, trimmedOrNull } from './order-data';

const trimmed = ({ street, houseNumber, postalCode, city, province }: AddressText): AddressText => ({
  street: street.trim(),
  houseNumber: houseNumber.trim(),
  postalCode: postalCode.trim(),
  city: city.trim(),
  province: province.trim(),
});

const isSameText = (one: AddressText, other: AddressText) => JSON.stringify(one) === JSON.stringify(other);

const isWhole = ({ street, postalCode, city }: AddressText) => Boolean(street && postalCode && city);

const asKept = (address: AddressText) => ({
  ...address,
  houseNumber: address.houseNumber || null,
  province: address.province || null,
});

export function askNewCustomer(form: FulfillmentForm, searched: string): void {
  const seed = seedOf(searched);
  const newCustomer = { ...seed, phone: seed.phone || form.state.get().draft.givenPhone };
  form.set({ page: 'newCustomer', newCustomer, newAddress: NO_ADDRESS, error: null });
}

export function createCustomer(form: FulfillmentForm): void {
  const { page, newCustomer, newAddress, draft } = form.state.get();
  const name = newLiteCustomerNameOf(newCustomer);
  // Of two quick taps only the first finds the page.
  if (!name.ok || page !== 'newCustomer') return;
  const { db, order, onQueued } = form.host;
  const facts = form.facts();
  const { firstName, lastName, displayName } = name.data;
  const phone = trimmedOrNull(newCustomer.phone);
  const text = trimmed(newAddress);
  const address = facts.isDelivery && isWhole(text) ? asKept(text) : undefined;
  const customer = { locationId: order.locationId, firstName, lastName, companyName: null, phone, address };
  const failure = {
    logged: 'evasione: cliente non creato',
    told: 'Non è stato possibile creare il cliente su questa cassa: riprova.',
  };
  form.attempt(failure, () => {
    const { customerId, addressId } = createLiteCustomer(db, customer, onQueued);
    const known = {
      ...draft,
      customerId,
      addressId: null,
      customerName: displayName,
      customerPhone: phone ?? draft.givenPhone,
    };
    const changed: FulfillmentDraft = addressId === null ? known : goTo(known, addressId, text, facts);
    form.set({ draft: changed, newAddress: addressId === null ? newAddress : NO_ADDRESS, page: 'main' });
  });
}

export const askNewAddress = (form: FulfillmentForm): void => form.set({ page: 'newAddress', error: null });

export function saveNewAddress(form: FulfillmentForm): void {
  const { page, newAddress, draft } = form.state.get();
  const { db, order, onQueued } = form.host;
  const facts = form.facts();
  if (!facts.customer || page !== 'newAddress') return;
  const text = trimmed(newAddress);
  if (!isWhole(text)) {
    return form.set({ error: 'Indirizzo, CAP e città sono obbligatori per un indirizzo nuovo.' });
  }
  const of = { customerId: facts.customer.record.id, locationId: order.locationId };
  const failure = {
    logged: 'evasione: indirizzo non creato',
    told: "Non è stato possibile salvare l'indirizzo su questa cassa: riprova.",
  };
  form.attempt(failure, () => {
    const id = createCustomerAddress(db, { ...of, ...asKept(text), label: null, country: null }, onQueued);
    form.set({ draft: goTo(draft, id, text, facts), newAddress: NO_ADDRESS, page: 'main' });
  });
}

export const askEditAddress = (form: FulfillmentForm, address: ShownAddress): void =>
  form.set({ page: 'editAddress', editedAddress: { shown: address, text: addressTextOf(address) }, error: null });

export function saveAddress(form: FulfillmentForm): void {
  const { editedAddress, draft } = form.state.get();
  const { db, order, onQueued } = form.host;
  const facts = form.facts();
  if (!facts.customer || !editedAddress) return;
  const { id } = editedAddress.shown;
  const text = trimmed(editedAddress.text);
  if (!isWhole(text)) return form.set({ error: 'Indirizzo, CAP e città sono obbligatori.' });
  // Saved as it was, it would undo what somebody else has corrected meanwhile.
  if (isSameText(text, trimmed(addressTextOf(editedAddress.shown)))) return form.back();
  const of = { id, customerId: facts.customer.record.id, locationId: order.locationId };
  const failure = {
    logged: 'evasione: indirizzo non modificato',
    told: "Non è stato possibile modificare l'indirizzo su questa cassa: riprova.",
  };
  form.attempt(failure, () => {
    saveEditedAddress(db, { ...of, ...asKept(text) }, onQueued);
    form.set({ draft: draft.addressId === id ? goTo(draft, id, text, facts) : draft, page: 'main' });
  });
}

export const askEditCustomer = (form: FulfillmentForm, known: KnownCustomer): void =>
  form.set({
    page: 'editCustomer',
    editedCustomer: {
      fields: normalizeCustomerFields(known.record),
      isCompany: Boolean(known.record.companyName),
      phone: known.contact?.phone ?? '',
      known,
    },
    error: null,
  });

/** Why a corrected customer can't be saved, or null. */
export function customerOffReason({ fields, isCompany }: EditedCustomer): string | null {
  if (isCompany) return fields.companyName?.trim() ? null : 'Serve una ragione sociale.';
  return fields.firstName?.trim() && fields.lastName?.trim() ? null : 'Servono nome e cognome.';
}

export function saveCustomer(form: FulfillmentForm): void {
  const { editedCustomer, draft } = form.state.get();
  if (!editedCustomer || draft.customerId === null || customerOffReason(editedCustomer) !== null) return;
  const { db, order, onQueued } = form.host;
  const failure = {
    logged: 'evasione: cliente non modificato',
    told: 'Non è stato possibile modificare il cliente su questa cassa: riprova.',
  };
  form.attempt(failure, () => {
    saveEditedCustomer(db, order.locationId, editedCustomer, onQueued);
    form.set({ page: 'main' });
  });
}
