import type { WorkPriority } from '../../../api/schema-enums';
import { NewAddressDialog } from '../customers/new/new-address-dialog';
import { NewCustomerDialog } from '../customers/new/new-customer-dialog';
import { addressChoiceLabel } from '../customers/picker/address-texts';
import { CustomerPicker } from '../customers/picker/customer-picker';
import { StaffPickerDialog } from '../form/assign/staff-picker-dialog';
import { ChoiceDialog } from '../form/choice/choice-dialog';
import { PRIORITY_CHOICES } from './model/create-texts';
import { withCustomer, withNewAddress, withNewCustomer, type WorkDraft } from './model/work-draft';
import type { CreateWizard } from './use-create-wizard';

/** Whichever dialog the wizard has opened. */
export function WizardDialogs({ wizard }: { wizard: CreateWizard }) {
  const { planner, draft, edit, dialog, open } = wizard;
  const { customer } = draft;
  const onClose = () => open(null);
  const choose = (changes: Partial<WorkDraft>) => {
    edit(changes);
    onClose();
  };
  const place = { office: planner.officeCustomers, onClose };

  if (dialog === 'customer') {
    return (
      <CustomerPicker
        {...place}
        canCreate={planner.writesCustomers}
        onNew={() => open('newCustomer')}
        onPick={(picked) => choose(withCustomer(picked))}
      />
    );
  }
  if (dialog === 'newCustomer') {
    return <NewCustomerDialog {...place} onCreated={(created) => choose(withNewCustomer(created))} />;
  }
  if (dialog === 'newAddress' && customer) {
    return (
      <NewAddressDialog
        {...place}
        customerId={customer.id}
        onCreated={(address) => choose(withNewAddress(customer, address))}
        onCustomerGone={() => {
          edit({ customer: null, addressId: null });
          open('customer');
        }}
      />
    );
  }
  if (dialog === 'address' && customer) {
    return (
      <ChoiceDialog
        title="Indirizzo"
        choices={customer.addresses.map((address) => ({ key: address.id, label: addressChoiceLabel(address) }))}
        selectedKey={draft.addressId}
        onPick={(addressId) => choose({ addressId })}
        onClose={onClose}
      />
    );
  }
  if (dialog === 'staff') {
    return (
      <StaffPickerDialog
        title={planner.isTask ? 'Assegnata a' : 'Tecnici'}
        staff={wizard.staff ?? []}
        chosen={draft.assignedStaffIds}
        onDone={(assignedStaffIds) => choose({ assignedStaffIds })}
        onClose={onClose}
      />
    );
  }
  if (dialog === 'priority') {
    return (
      <ChoiceDialog
        title="Priorità"
        choices={PRIORITY_CHOICES}
        selectedKey={draft.priority}
        onPick={(priority) => choose({ priority: priority as WorkPriority })}
        onClose={onClose}
      />
    );
  }
  return null;
}
