import { useState } from 'react';
import { workCapabilities } from '../../../domain/works/capabilities';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { ChoiceRow } from '../../compile/choice-row';
import { addressChoiceLabel } from '../../planning/customers/picker/address-texts';
import { FieldCustomerPicker } from '../../planning/customers/picker/field-customer-picker';
import type { PickableCustomer } from '../../planning/customers/picker/local-customers';
import type { CensusChoice } from './census';

interface CustomerChoiceProps {
  onChoose: (choice: CensusChoice) => void;
  /** The customer has no address where anything could stand. */
  onProblem: (problem: string) => void;
  onClose: () => void;
}

const EMPTY_OFFLINE =
  'Senza rete su questo telefono non ci sono clienti: scegli il magazzino, oppure riprova con la rete.';

/** Asks at which customer an asset is, and at which of their addresses. */
export function CustomerChoice({ onChoose, onProblem, onClose }: CustomerChoiceProps) {
  const { locationId } = useTill();
  const [customer, setCustomer] = useState<PickableCustomer | null>(null);
  const { officeCustomers } = useStored((db) => workCapabilities(readPermissions(db, locationId)), [locationId]);
  const chooseAt = ({ id, displayName }: PickableCustomer, addressId: string) =>
    onChoose({ kind: 'customer', customerId: id, addressId, label: displayName });

  function pick(picked: PickableCustomer): void {
    const [first, ...others] = picked.addresses;
    if (!first) onProblem(`${picked.displayName} non ha indirizzi: aggiungilo dal web, poi riprova.`);
    else if (others.length === 0) chooseAt(picked, first.id);
    else setCustomer(picked);
  }

  if (!customer) {
    const picker = { office: officeCustomers, emptyOfflineText: EMPTY_OFFLINE };
    return <FieldCustomerPicker {...picker} onPick={pick} onClose={onClose} />;
  }
  return (
    <PosDialog
      visible
      title="Quale indirizzo?"
      onDismiss={onClose}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
    >
      {customer.addresses.map((address) => (
        <ChoiceRow
          key={address.id}
          title={addressChoiceLabel(address)}
          onPress={() => chooseAt(customer, address.id)}
        />
      ))}
    </PosDialog>
  );
}
