import { useState } from 'react';
import type { CustomerRecord } from '../../store/customers/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { CustomerForm } from './customer-form';

interface CompleteCustomerButtonProps {
  customer: CustomerRecord;
  onQueued(): void;
  onSaved(customerId: string): void;
}

/** Stands under a customer whom no invoice can be made out to yet. */
export function CompleteCustomerButton({ customer, onSaved, onQueued }: CompleteCustomerButtonProps) {
  const [isOpen, open] = useState(false);
  return (
    <>
      <PosButton label="Completa i dati fiscali" variant="text" onPress={() => open(true)} />
      <CustomerForm
        visible={isOpen}
        customer={customer}
        onDismiss={() => open(false)}
        onQueued={onQueued}
        onSaved={(id) => {
          open(false);
          onSaved(id);
        }}
      />
    </>
  );
}
