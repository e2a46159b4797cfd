import { useState } from 'react';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { CustomerForm } from './customer-form';

interface CompleteCustomerButtonProps {
  db: LocalDb;
  locationId: string;
  customer: CustomerRecord;
  onQueued(): void;
  onSaved(customerId: string): void;
}

/** Stands under a customer whom no invoice can be made out to yet. */
export function CompleteCustomerButton({ customer, onSaved, ...place }: CompleteCustomerButtonProps) {
  const [isOpen, open] = useState(false);
  return (
    <>
      <PosButton label="Completa i dati fiscali" variant="text" onPress={() => open(true)} />
      <CustomerForm
        {...place}
        visible={isOpen}
        customer={customer}
        onDismiss={() => open(false)}
        onSaved={(id) => {
          open(false);
          onSaved(id);
        }}
      />
    </>
  );
}
