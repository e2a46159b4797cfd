import { useState } from 'react';
import { invoiceBlockOf } from '../../store/customers/invoice-block';
import type { CustomerRecord } from '../../store/customers/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { CustomerForm } from './customer-form';

interface CompleteCustomerButtonProps {
  customer: CustomerRecord | null;
  onQueued(): void;
  onSaved(customerId: string): void;
}

/**
 * Stands under a customer whom no invoice can be made out to yet. The form stays with whoever types in it, whatever the
 * office does with the customer meanwhile.
 */
export function CompleteCustomerButton({ customer, onSaved, onQueued }: CompleteCustomerButtonProps) {
  const [edited, edit] = useState<CustomerRecord | null>(null);
  const block = customer && invoiceBlockOf(customer);
  return (
    <>
      {(block === 'lite' || block === 'incomplete') && (
        <PosButton label="Completa i dati fiscali" variant="text" onPress={() => edit(customer)} />
      )}
      <CustomerForm
        visible={edited !== null}
        customer={edited}
        onDismiss={() => edit(null)}
        onQueued={onQueued}
        onSaved={(id) => {
          edit(null);
          onSaved(id);
        }}
      />
    </>
  );
}
