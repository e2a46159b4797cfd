import { useState } from 'react';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import { useTill } from '../../ui/navigation/till';
import type { CustomerSeed } from '../form/customer-draft';
import { CustomerForm } from '../form/customer-form';
import { useCustomer } from '../search/use-customer';
import { CustomerCard } from './customer-card';
import type { CustomerFieldProps } from './customer-field-props';
import { CustomerSearch } from './customer-search';
import { notChosenText } from './customer-texts';
import type { FieldNotice } from './scan-button';
import { seedFromSearch } from './seed-from-search';
import { useAfterKeyboard } from './use-after-keyboard';

interface FormRequest {
  /** Null for a new one. */
  customer: CustomerRecord | null;
  seed: CustomerSeed | null;
}

/** The one way to choose a customer. */
export function CustomerField(field: CustomerFieldProps) {
  const { db, locationId } = useTill();
  const { forInvoice, onPick, onRequestNew, onRequestEdit } = field;
  // The host may still hold the id from before the cloud had its say.
  const customerId = field.customerId && currentCustomerId(field.customerId);
  const customer = useCustomer(customerId);
  // Whoever replaces a customer wants to type the next one at once.
  const [isReplacing, replace] = useState(false);
  // Whoever picks one with the keyboard goes on from there.
  const [isPicking, pick] = useState(false);
  const [notice, tell] = useState<FieldNotice | null>(null);
  const [request, setRequest] = useState<FormRequest | null>(null);
  const afterKeyboard = useAfterKeyboard();
  // A card may be answered late: whoever is typing a customer by then keeps what they typed.
  const openForm = (wanted: FormRequest) => afterKeyboard(() => setRequest((open) => open ?? wanted));
  const edit = onRequestEdit ?? ((known) => openForm({ customer: known, seed: null }));

  const saved = (id: string) => {
    setRequest(null);
    if (id === customerId) return field.onEdited?.();
    const chosen = readCustomer(db, locationId, id);
    const obstacle = chosen && forInvoice ? notChosenText(chosen) : null;
    tell(obstacle === null ? null : { tone: 'danger', text: obstacle });
    if (chosen && obstacle === null) onPick(id);
  };

  return (
    <>
      {customer ? (
        <CustomerCard
          {...field}
          customer={customer}
          autoFocus={isPicking}
          onEdit={edit}
          onReplace={() => {
            replace(true);
            onPick(null);
          }}
        />
      ) : (
        <CustomerSearch
          {...field}
          autoFocus={isReplacing}
          notice={notice}
          onNotice={tell}
          onPick={(id) => {
            pick(true);
            tell(null);
            onPick(id);
          }}
          onNew={onRequestNew ?? ((text) => openForm({ customer: null, seed: seedFromSearch(text) }))}
          onEdit={edit}
          onScanned={(found) => {
            if (found.kind === 'pick') onPick(found.customerId);
            else if (found.customer && onRequestEdit && !found.seed) onRequestEdit(found.customer);
            else openForm(found);
          }}
        />
      )}
      <CustomerForm
        visible={request !== null}
        customer={request?.customer ?? null}
        seed={request?.seed}
        saveLabel="Salva e scegli"
        onDismiss={() => setRequest(null)}
        onQueued={field.onQueued}
        onSaved={saved}
      />
    </>
  );
}
