import { wayOut, type Stage } from '../dialog/stage';
import { StageButton } from '../dialog/stage-button';
import { AddressFields } from './address/address-fields';
import { EditedCustomerFields, NewCustomerFields } from './customer-fields';
import { createCustomer, customerOffReason, saveAddress, saveCustomer, saveNewAddress } from './customer-pages';
import type { FulfillmentFacts } from './fulfillment-facts';
import type { FulfillmentForm, FulfillmentState } from './fulfillment-form';
import { newLiteCustomerNameOf } from './order-data';

interface SubPage {
  form: FulfillmentForm;
  state: FulfillmentState;
  facts: FulfillmentFacts;
}

type SubPageName = Exclude<FulfillmentState['page'], 'main'>;

const frame = (form: FulfillmentForm, title: string) => ({
  title,
  cancel: wayOut('Annulla', form.back),
  onDismiss: form.back,
});

/** What takes the window's place while somebody writes down a customer or an address. */
export const SUB_PAGES: Readonly<Record<SubPageName, (page: SubPage) => Stage>> = {
  newCustomer: ({ form, state, facts }) => ({
    ...frame(form, 'Nuovo cliente'),
    body: <NewCustomerFields form={form} state={state} isDelivery={facts.isDelivery} />,
    actions: (
      <StageButton
        label="Crea cliente"
        disabledReason={newLiteCustomerNameOf(state.newCustomer).ok ? null : 'Servono nome e cognome.'}
        onPress={() => createCustomer(form)}
      />
    ),
  }),
  newAddress: ({ form, state: { newAddress } }) => ({
    ...frame(form, 'Nuovo indirizzo'),
    body: (
      <AddressFields value={newAddress} onChange={(typed) => form.set({ newAddress: { ...newAddress, ...typed } })} />
    ),
    actions: <StageButton label="Salva indirizzo" onPress={() => saveNewAddress(form)} />,
  }),
  editAddress: ({ form, state: { editedAddress } }) => ({
    ...frame(form, 'Modifica indirizzo'),
    body: editedAddress && (
      <AddressFields
        value={editedAddress.text}
        onChange={(typed) =>
          form.set({ editedAddress: { ...editedAddress, text: { ...editedAddress.text, ...typed } } })
        }
      />
    ),
    actions: <StageButton label="Salva indirizzo" onPress={() => saveAddress(form)} />,
  }),
  editCustomer: ({ form, state: { editedCustomer }, facts }) => ({
    ...frame(form, 'Modifica cliente'),
    body: editedCustomer && (
      <EditedCustomerFields form={form} edited={editedCustomer} label={facts.customer?.label ?? ''} />
    ),
    actions: (
      <StageButton
        label="Salva cliente"
        disabledReason={editedCustomer && customerOffReason(editedCustomer)}
        onPress={() => saveCustomer(form)}
      />
    ),
  }),
};
