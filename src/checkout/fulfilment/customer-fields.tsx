import { FormField } from '../../customers/form/form-field';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { AddressFields } from './address/address-fields';
import type { EditedCustomer, FulfillmentForm, FulfillmentState } from './fulfillment-form';

interface PageProps {
  form: FulfillmentForm;
  state: FulfillmentState;
}

const ADDRESS_TOO = "Per il domicilio, anche l'indirizzo (facoltativo qui: si può aggiungere dopo).";

export function NewCustomerFields({ form, state, isDelivery }: PageProps & { isDelivery: boolean }) {
  const { newCustomer, newAddress } = state;
  const type = (typed: Partial<FulfillmentState['newCustomer']>) =>
    form.set({ newCustomer: { ...newCustomer, ...typed } });
  return (
    <Stack>
      <Row wrap>
        <FormField label="Nome" value={newCustomer.firstName} onChangeText={(firstName) => type({ firstName })} />
        <FormField label="Cognome" value={newCustomer.lastName} onChangeText={(lastName) => type({ lastName })} />
      </Row>
      <Phone value={newCustomer.phone} onChange={(phone) => type({ phone })} />
      {isDelivery && (
        <>
          <PosText variant="caption" tone="muted">
            {ADDRESS_TOO}
          </PosText>
          <AddressFields
            value={newAddress}
            withoutProvince
            onChange={(typed) => form.set({ newAddress: { ...newAddress, ...typed } })}
          />
        </>
      )}
    </Stack>
  );
}

export function EditedCustomerFields({ form, edited, label }: Omit<PageProps, 'state'> & EditedProps) {
  const { fields, isCompany, phone } = edited;
  const change = (changes: Partial<EditedCustomer>) => form.set({ editedCustomer: { ...edited, ...changes } });
  const type = (typed: Partial<EditedCustomer['fields']>) => change({ fields: { ...fields, ...typed } });
  return (
    <Stack>
      <PosText>
        {`Cambi l'anagrafica di ${label || 'questo cliente'}: vale anche per i prossimi ordini, e l'ordine aperto prende subito i dati nuovi.`}
      </PosText>
      <Row wrap>
        {isCompany ? (
          <FormField
            label="Ragione sociale"
            value={fields.companyName ?? ''}
            onChangeText={(companyName) => type({ companyName })}
          />
        ) : (
          <>
            <FormField label="Nome" value={fields.firstName ?? ''} onChangeText={(firstName) => type({ firstName })} />
            <FormField label="Cognome" value={fields.lastName ?? ''} onChangeText={(lastName) => type({ lastName })} />
          </>
        )}
      </Row>
      <Phone value={phone} onChange={(typed) => change({ phone: typed })} />
    </Stack>
  );
}

interface EditedProps {
  edited: EditedCustomer;
  label: string;
}

const Phone = ({ value, onChange }: { value: string; onChange(phone: string): void }) => (
  <Row wrap>
    <FormField label="Telefono" keyboardType="phone-pad" value={value} onChangeText={onChange} />
  </Row>
);
