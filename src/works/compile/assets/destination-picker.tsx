import { useState } from 'react';
import type { FieldWork } from '../../../domain/works/field-work';
import { addressLine } from '../../../domain/works/labels/work-labels';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import type { GivenDestination } from '../../data/gestures/copy/services-and-assets';
import { addressChoiceLabel } from '../../planning/customers/picker/address-texts';
import { FieldCustomerPicker } from '../../planning/customers/picker/field-customer-picker';
import type { PickableCustomer } from '../../planning/customers/picker/local-customers';
import { ChoiceRow } from '../choice-row';

interface DestinationPickerProps {
  work: FieldWork;
  /** Chooses among all of the office's customers. */
  office: boolean;
  /** With the customer, where it is another than the work's. */
  onPick: (destination: GivenDestination, customer: PickableCustomer | null) => void;
  onCancel: () => void;
}

const EMPTY_OFFLINE =
  'Senza rete su questo telefono non ci sono clienti: scegli il cliente dell’intervento o il magazzino, oppure riprova con la rete.';

type Mode = { kind: 'menu'; problem?: string } | { kind: 'customer' } | { kind: 'address'; customer: PickableCustomer };

/** Asks where an asset is taken. */
export function DestinationPicker({ work, office, onPick, onCancel }: DestinationPickerProps) {
  const [mode, setMode] = useState<Mode>({ kind: 'menu' });
  const toMenu = () => setMode({ kind: 'menu' });
  const pickAt = (customer: PickableCustomer, addressId: string) =>
    onPick({ kind: 'CUSTOMER', customerId: customer.id, addressId }, customer);

  function pickCustomer(customer: PickableCustomer): void {
    const [first, ...others] = customer.addresses;
    if (!first) {
      const problem = `${customer.displayName} non ha indirizzi: aggiungilo dal web, poi riprova.`;
      setMode({ kind: 'menu', problem });
    } else if (others.length === 0) pickAt(customer, first.id);
    else setMode({ kind: 'address', customer });
  }

  if (mode.kind === 'customer') {
    const picker = { office, emptyOfflineText: EMPTY_OFFLINE };
    return <FieldCustomerPicker {...picker} onPick={pickCustomer} onClose={toMenu} />;
  }
  if (mode.kind === 'address') {
    const { customer } = mode;
    return (
      <Choices title="Quale indirizzo?" onCancel={toMenu}>
        {customer.addresses.map((address) => (
          <ChoiceRow
            key={address.id}
            title={addressChoiceLabel(address)}
            onPress={() => pickAt(customer, address.id)}
          />
        ))}
      </Choices>
    );
  }
  const { customerId, addressId } = work;
  return (
    <Choices title="Dove lo porti?" onCancel={onCancel}>
      {customerId && addressId && (
        <ChoiceRow
          title="Dal cliente dell'intervento"
          hint={addressLine(work.address)}
          onPress={() => onPick({ kind: 'CUSTOMER', customerId, addressId }, null)}
        />
      )}
      <ChoiceRow title="In magazzino" onPress={() => onPick({ kind: 'SITE' }, null)} />
      <ChoiceRow title="Da un altro cliente" onPress={() => setMode({ kind: 'customer' })} />
      {mode.problem && <PosText tone="danger">{mode.problem}</PosText>}
    </Choices>
  );
}

interface ChoicesProps {
  title: string;
  onCancel: () => void;
  children: React.ReactNode;
}

const Choices = ({ title, onCancel, children }: ChoicesProps) => (
  <PosDialog
    visible
    title={title}
    onDismiss={onCancel}
    cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
  >
    {children}
  </PosDialog>
);
