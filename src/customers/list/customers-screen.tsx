import { useIsFocused } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { useCustomersToInvoice } from '../../documents/list/document-readers';
import { catalogSyncedAt } from '../../store/catalogue/catalogue-store';
import { hasCustomerList } from '../../store/catalogue/syncs/sync-customers';
import { customerLabel } from '../../store/customers/customer-label';
import type { CustomerRecord } from '../../store/customers/records';
import { CUSTOMER_BROWSE_PAGE } from '../../store/customers/search/browse-customers';
import { hasPermission } from '../../store/permissions/active-permissions';
import { formatEuro } from '../../ui/kit/text/euro';
import { useOpenCustomer } from '../../ui/navigation/open-customer';
import { useTill } from '../../ui/navigation/till';
import { initialsOf } from '../../ui/pages/initials-of';
import { ListRow } from '../../ui/pages/list/list-row';
import { ListScreen } from '../../ui/pages/list/list-screen';
import { useLocationToday } from '../../ui/use-location-today';
import { useStored } from '../../ui/use-stored';
import { CustomerForm } from '../form/customer-form';
import { useContactsDownload } from '../search/use-contacts-download';
import { useCustomerCatalogRefresh } from '../search/use-customer-catalog-refresh';
import { CUSTOMERS_EVERY_MS, useCustomerSearch } from '../search/use-customer-search';
import { customerIdentifier } from './customer-identifier';
import { browseCustomers, centsToInvoice, customersSummary } from './listed-customers';

const NOT_HERE_YET = {
  title: 'I clienti non sono ancora arrivati su questa cassa.',
  text: 'Arrivano da soli appena c’è la rete.',
};

export function CustomersScreen() {
  const { db, engine, locationId } = useTill();
  const openCustomer = useOpenCustomer();
  const [text, setText] = useState('');
  const [limit, setLimit] = useState(CUSTOMER_BROWSE_PAGE);
  const [createdId, setCreatedId] = useState<string | null>(null);
  const [isAdding, setAdding] = useState(false);
  const toInvoice = useToInvoice();

  // A new till has nobody's number, and couldn't find anybody by it.
  const [knowsNobodysNumber] = useState(() => catalogSyncedAt(db, 'contact', locationId) === null);
  useContactsDownload(knowsNobodysNumber);
  const isAsking = useCustomerCatalogRefresh();

  const found = useCustomerSearch(text, true);
  // Until the typing pauses there is nothing to show yet but the whole list.
  const isSearch = !found.needsQuery;
  const browsed = useStored(
    (stored) => browseCustomers(stored, locationId, limit, createdId),
    [locationId, limit, createdId],
    { everyMs: CUSTOMERS_EVERY_MS },
  );
  const { rows, hasMore } = isSearch ? { rows: found.rows, hasMore: false } : browsed;
  const { hasList, canWrite } = useStored(
    (stored) => ({
      hasList: hasCustomerList(stored, locationId),
      canWrite: hasPermission(stored, locationId, 'customer.write'),
    }),
    [locationId],
  );
  const emptyText = hasList ? { title: isSearch ? 'Nessun cliente trovato.' : 'Nessun cliente.' } : NOT_HERE_YET;
  const showMore = hasMore ? () => setLimit((shown) => shown + CUSTOMER_BROWSE_PAGE) : undefined;

  return (
    <>
      <ListScreen
        search={{ value: text, onChange: setText, placeholder: 'Cerca nome, P. IVA o telefono' }}
        action={canWrite ? { label: 'Nuovo cliente', onPress: () => setAdding(true) } : undefined}
        state={isAsking && !hasList && rows.length === 0 ? 'loading' : 'ready'}
        data={rows}
        extraData={toInvoice}
        keyExtractor={({ id }) => id}
        renderRow={(customer) => (
          <CustomerRow customer={customer} toInvoiceCents={toInvoice?.get(customer.id)} onOpen={openCustomer} />
        )}
        empty={{ icon: 'users', ...emptyText }}
        summary={customersSummary(rows.length, isSearch)}
        more={showMore && { onPress: showMore }}
        onEndReached={showMore}
      />
      <CustomerForm
        visible={isAdding}
        customer={null}
        onDismiss={() => setAdding(false)}
        onQueued={() => engine.kick()}
        onSaved={(id) => {
          setAdding(false);
          setText('');
          setCreatedId(id);
        }}
      />
    </>
  );
}

/** What waits for an invoice, by customer; null for whoever may not invoice, and until it is known. */
function useToInvoice(): ReadonlyMap<string, number> | null {
  const { locationId } = useTill();
  const mayInvoice = useStored((db) => hasPermission(db, locationId, 'invoice.write'), [locationId]);
  // Somebody who comes back to the list may have invoiced a customer meanwhile.
  const isWanted = useIsFocused() && mayInvoice;
  const { state } = useCustomersToInvoice(useLocationToday(), isWanted);
  const entries = state.status === 'ready' ? state.data : null;
  return useMemo(() => entries && centsToInvoice(entries), [entries]);
}

interface CustomerRowProps {
  customer: CustomerRecord;
  toInvoiceCents: number | undefined;
  onOpen: (customerId: string) => void;
}

function CustomerRow({ customer, toInvoiceCents, onOpen }: CustomerRowProps) {
  const identifier = useStored((db) => customerIdentifier(db, customer), [customer]);
  const title = customerLabel(customer, 'Cliente');
  return (
    <ListRow
      lead={initialsOf(title)}
      leadShape="circle"
      title={title}
      badges={
        toInvoiceCents === undefined ? [] : [{ label: `Da fatturare ${formatEuro(toInvoiceCents)}`, tone: 'primary' }]
      }
      sub={identifier}
      onPress={() => onOpen(customer.id)}
    />
  );
}
