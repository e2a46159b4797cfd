import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WorkCustomerItem } from '../../../../api/operations/works/work-customers';
import { isNetworkFailure, workErrorText } from '../../../../sync/refusals/work-error-text';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { useMovedRowsShield } from '../../../../ui/kit/double-tap-shield';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { LoadingState } from '../../../../ui/remote/read-states';
import { useTill } from '../../../../ui/navigation/till';
import { useMyCustomers } from '../../../data/online/use-my-customers';
import { customerAddressLine } from './address-texts';
import { CustomerListDialog, CustomerRows } from './customer-list-dialog';

interface CustomerPickerProps {
  /** All of the office's customers, in place of those that a technician works for. */
  office: boolean;
  onPick: (customer: WorkCustomerItem) => void;
  onClose: () => void;
  canCreate?: boolean;
  onNew?: () => void;
  /** The cloud gave no answer at all. */
  onUnreachable?: () => void;
}

/** Searches the customers that the cloud knows. */
export function CustomerPicker(picker: CustomerPickerProps) {
  const { office, onPick, onClose, canCreate = false, onNew, onUnreachable } = picker;
  const [search, setSearch] = useState('');
  const { state, refetch } = useMyCustomers(useTill().locationId, search, office, true);

  const shieldOf = useMovedRowsShield(state.status === 'ready' ? state.data.map(({ id }) => id) : []);

  const isUnreachable = state.status === 'error' && isNetworkFailure(state.error);
  const tellUnreachable = useEffectEvent(() => onUnreachable?.());
  useEffect(() => {
    if (isUnreachable) tellUnreachable();
  }, [isUnreachable]);

  return (
    <CustomerListDialog
      search={search}
      onSearch={setSearch}
      onClose={onClose}
      actions={canCreate && <PosButton label="Nuovo" onPress={onNew} />}
    >
      {state.status === 'loading' && <LoadingState />}
      {state.status === 'error' && (
        <View style={styles.failed}>
          <PosText tone="danger">{workErrorText(state.error)}</PosText>
          <PosButton label="Riprova" variant="outlined" color="neutral" onPress={() => void refetch()} />
        </View>
      )}
      {state.status === 'ready' && (
        <CustomerRows
          shieldOf={shieldOf}
          customers={state.data}
          lineOf={(customer) => customerAddressLine(customer) ?? 'Nessun indirizzo'}
          emptyText="Nessun cliente trovato."
          onPick={onPick}
        />
      )}
    </CustomerListDialog>
  );
}

const styles = StyleSheet.create({ failed: { alignItems: 'flex-start', gap: spacing.md } });
