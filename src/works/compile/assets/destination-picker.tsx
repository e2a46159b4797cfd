import { useState } from 'react';
import type { FieldWork } from '../../../domain/works/field-work';
import { addressLine } from '../../../domain/works/labels/work-labels';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import type { GivenDestination } from '../../data/gestures/copy/services-and-assets';
import { CustomerAddressPicker } from '../../planning/customers/picker/customer-address-picker';
import type { PickableCustomer } from '../../planning/customers/picker/local-customers';
import { ChoiceRow } from '../../planning/form/choice/choice-row';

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

/** Asks where an asset is taken. */
export function DestinationPicker({ work, office, onPick, onCancel }: DestinationPickerProps) {
  const [atOther, setAtOther] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  function toMenu(why: string | null): void {
    setProblem(why);
    setAtOther(false);
  }

  if (atOther) {
    return (
      <CustomerAddressPicker
        office={office}
        emptyOfflineText={EMPTY_OFFLINE}
        onPick={(customer, addressId) => onPick({ kind: 'CUSTOMER', customerId: customer.id, addressId }, customer)}
        onProblem={toMenu}
        onClose={() => toMenu(null)}
      />
    );
  }
  const { customerId, addressId } = work;
  return (
    <PosDialog
      visible
      title="Dove lo porti?"
      onDismiss={onCancel}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
    >
      {customerId && addressId && (
        <ChoiceRow
          title="Dal cliente dell'intervento"
          hint={addressLine(work.address)}
          onPress={() => onPick({ kind: 'CUSTOMER', customerId, addressId }, null)}
        />
      )}
      <ChoiceRow title="In magazzino" onPress={() => onPick({ kind: 'SITE' }, null)} />
      <ChoiceRow title="Da un altro cliente" onPress={() => setAtOther(true)} />
      {problem && <PosText tone="danger">{problem}</PosText>}
    </PosDialog>
  );
}
