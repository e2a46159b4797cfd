import { useState } from 'react';
import { useStored } from '../../../../ui/use-stored';
import { useMovedRowsShield } from '../../../../ui/kit/double-tap-shield';
import { useTill } from '../../../../ui/navigation/till';
import { useFieldOnline } from '../../../data/on-device/use-field-online';
import { addressChoiceLabel } from './address-texts';
import { CustomerListDialog, CustomerRows } from './customer-list-dialog';
import { CustomerPicker } from './customer-picker';
import { localPickableCustomers, type PickableCustomer } from './local-customers';

export interface FieldCustomerPickerProps {
  office: boolean;
  /** Said when the device holds no customer at all. */
  emptyOfflineText: string;
  onPick: (customer: PickableCustomer) => void;
  onClose: () => void;
}

const OFFLINE_FALLBACK_NOTICE = 'Il server non risponde: ti mostro i clienti già scaricati su questo telefono.';

/** Lets a customer be chosen with a network and without one. */
export function FieldCustomerPicker({ office, onPick, ...picker }: FieldCustomerPickerProps) {
  const online = useFieldOnline();
  const [isUnreachable, setUnreachable] = useState(false);
  // A list that comes and goes with the line would be worse than one that stays.
  if (!online || isUnreachable) {
    return <LocalCustomerList {...picker} notice={online ? OFFLINE_FALLBACK_NOTICE : null} onPick={onPick} />;
  }
  return (
    <CustomerPicker
      office={office}
      onPick={({ id, displayName, addresses }) => onPick({ id, displayName, addresses })}
      onClose={picker.onClose}
      onUnreachable={() => setUnreachable(true)}
    />
  );
}

type LocalCustomerListProps = Omit<FieldCustomerPickerProps, 'office'> & { notice: string | null };

function LocalCustomerList({ emptyOfflineText, notice, onPick, onClose }: LocalCustomerListProps) {
  const { locationId } = useTill();
  const [search, setSearch] = useState('');
  const customers = useStored((db) => localPickableCustomers(db, locationId, search), [locationId, search]);
  const shieldOf = useMovedRowsShield(customers.map(({ id }) => id));
  return (
    <CustomerListDialog search={search} onSearch={setSearch} onClose={onClose} notice={notice}>
      <CustomerRows
        shieldOf={shieldOf}
        customers={customers}
        lineOf={({ addresses: [first] }) => (first ? addressChoiceLabel(first) : null)}
        emptyText={search.trim() ? 'Nessun cliente trovato.' : emptyOfflineText}
        onPick={onPick}
      />
    </CustomerListDialog>
  );
}
