import { useState } from 'react';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { ChoiceRow } from '../../form/choice/choice-row';
import { addressChoiceLabel } from './address-texts';
import { FieldCustomerPicker, type FieldCustomerPickerProps } from './field-customer-picker';
import type { PickableCustomer } from './local-customers';

interface CustomerAddressPickerProps extends Omit<FieldCustomerPickerProps, 'onPick'> {
  onPick: (customer: PickableCustomer, addressId: string) => void;
  /** The customer has no address where anything could stand. */
  onProblem: (problem: string) => void;
}

/** Asks at which customer, and at which of their addresses where they have several. */
export function CustomerAddressPicker({ onPick, onProblem, ...picker }: CustomerAddressPickerProps) {
  const [customer, setCustomer] = useState<PickableCustomer | null>(null);

  function pick(picked: PickableCustomer): void {
    const [first, ...others] = picked.addresses;
    if (!first) onProblem(`${picked.displayName} non ha indirizzi: aggiungilo dal web, poi riprova.`);
    else if (others.length === 0) onPick(picked, first.id);
    else setCustomer(picked);
  }

  if (!customer) return <FieldCustomerPicker {...picker} onPick={pick} />;
  return (
    <PosDialog
      visible
      title="Quale indirizzo?"
      onDismiss={picker.onClose}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={picker.onClose} />}
    >
      {customer.addresses.map((address) => (
        <ChoiceRow key={address.id} title={addressChoiceLabel(address)} onPress={() => onPick(customer, address.id)} />
      ))}
    </PosDialog>
  );
}
