import type { TextInputProps } from 'react-native';
import { CustomerField } from '../../customers/customer-field/customer-field';
import { FormField } from '../../customers/form/form-field';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { askEditCustomer, askNewCustomer } from './customer-pages';
import type { FulfillmentFacts } from './fulfillment-facts';
import type { FulfillmentForm, FulfillmentState } from './fulfillment-form';

interface CustomerPartProps {
  form: FulfillmentForm;
  state: FulfillmentState;
  facts: FulfillmentFacts;
  onSearching(isSearching: boolean): void;
}

/** Whose order it is, among the people that the till knows. */
export const CustomerPart = ({ form, state, facts: { customer, phone }, onSearching }: CustomerPartProps) => (
  <CustomerField
    customerId={state.draft.customerId}
    forInvoice={false}
    searchContacts
    hideQr
    pickedDetails={phone ?? undefined}
    onPick={form.pickCustomer}
    onQueued={form.host.onQueued}
    onRequestNew={(text) => askNewCustomer(form, text)}
    onRequestEdit={() => customer && askEditCustomer(form, customer)}
    onSearchFocusChange={onSearching}
    onSearchTextChange={form.search}
  />
);

const OF_CUSTOMER = "Nome e telefono sull'ordine sono quelli del cliente. La matita modifica il cliente.";
const GIVEN_PHONE = "Il cliente non ha un telefono: resta quello dato con l'ordine. La matita modifica il cliente.";

interface NamePartProps extends Pick<CustomerPartProps, 'facts' | 'form' | 'state'> {
  focus: Pick<TextInputProps, 'onBlur' | 'onFocus'>;
}

/** The name that is called out when the order is ready. */
export function NamePart({ form, state: { draft }, facts, focus }: NamePartProps) {
  if (facts.customer) {
    return (
      <PosText variant="caption" tone="muted">
        {facts.phone !== null && facts.customer.numbers.length === 0 ? GIVEN_PHONE : OF_CUSTOMER}
      </PosText>
    );
  }
  return (
    <Row wrap>
      <FormField
        label="Nome (sull'ordine)"
        value={draft.customerName}
        onChangeText={(customerName) => form.edit({ customerName })}
        {...focus}
      />
      <FormField
        label="Telefono"
        keyboardType="phone-pad"
        value={draft.customerPhone}
        onChangeText={(customerPhone) => form.edit({ customerPhone, givenPhone: customerPhone })}
        {...focus}
      />
    </Row>
  );
}
