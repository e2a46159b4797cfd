import { useState } from 'react';
import type { WorkCustomerAddress } from '../../../../api/operations/works/work-customers';
import { isCustomerNotFound } from '../../../../sync/refusals/work-error-text';
import { FormPart } from '../../../../ui/kit/forms/form-scroll';
import { useTill } from '../../../../ui/navigation/till';
import { useWorkMutations } from '../../../data/online/use-mutations';
import { customerAddressInput, EMPTY_ADDRESS } from './address-draft';
import { AddressFields } from './address-fields';
import { CreationDialog } from './creation-dialog';

interface NewAddressDialogProps {
  customerId: string;
  office: boolean;
  onCreated: (address: WorkCustomerAddress) => void;
  /** Somebody has deleted the customer, or they are no longer this technician's. */
  onCustomerGone: () => void;
  onClose: () => void;
}

export function NewAddressDialog(dialog: NewAddressDialogProps) {
  const { customerId, office, onCreated, onCustomerGone, onClose } = dialog;
  const { createCustomerAddress } = useWorkMutations(useTill().locationId, office);
  const [address, setAddress] = useState(EMPTY_ADDRESS);
  return (
    <CreationDialog
      title="Nuovo indirizzo"
      foundIn="tra i suoi indirizzi, scegliendo di nuovo il cliente"
      checked={customerAddressInput(customerId, address)}
      send={createCustomerAddress}
      onCreated={(created) => onCreated({ ...created, latitude: null, longitude: null })}
      onFailed={(error) => {
        if (isCustomerNotFound(error)) onCustomerGone();
      }}
      onClose={onClose}
    >
      <FormPart name="address">
        <AddressFields required address={address} onChange={setAddress} />
      </FormPart>
    </CreationDialog>
  );
}
