import { useFocusEffect, useIsFocused } from '@react-navigation/native';
import { useCallback, useMemo, useReducer, useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { useCustomersToInvoice } from '../../documents/list/document-readers';
import { catalogSyncedAt } from '../../store/catalogue/catalogue-store';
import { customerLabel } from '../../store/customers/customer-label';
import type { CustomerRecord } from '../../store/customers/records';
import { CUSTOMER_BROWSE_PAGE } from '../../store/customers/search/browse-customers';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { formatEuro } from '../../ui/kit/text/euro';
import { useOpenCustomer } from '../../ui/navigation/open-customer';
import { initialsOf } from '../../ui/pages/initials-of';
import { ListRow } from '../../ui/pages/list/list-row';
import { ListScreen } from '../../ui/pages/list/list-screen';
import { useLocationToday } from '../../ui/use-location-today';
import { CustomerForm } from '../form/customer-form';
import { useContactsDownload } from '../search/use-contacts-download';
import { useCustomerCatalogRefresh } from '../search/use-customer-catalog-refresh';
import { isSearchText, useCustomerSearch } from '../search/use-customer-search';
import { customerIdentifier } from './customer-identifier';
import { browseCustomers, centsToInvoice, customersSummary } from './listed-customers';

const NOT_HERE_YET = {
  title: 'I clienti non sono ancora arrivati su questa cassa.',
  text: 'Torna su questa pagina quando c’è la rete.',
};

interface CustomersScreenProps {
  db: LocalDb;
  engine: Pick<SyncEngine, 'kick'>;
  locationId: string;
}

export function CustomersScreen({ db, engine, locationId }: CustomersScreenProps) {
  const openCustomer = useOpenCustomer();
  const [text, setText] = useState('');
  const [limit, setLimit] = useState(CUSTOMER_BROWSE_PAGE);
  const [createdId, setCreatedId] = useState<string | null>(null);
  const [isAdding, setAdding] = useState(false);
  const toInvoice = useToInvoice(db, locationId);

  const [changes, noteChanges] = useReducer(() => db.changes(), db.changes());
  // A customer may have been corrected on the page that lay over this one.
  useFocusEffect(useCallback(() => noteChanges(), []));
  // A new till has nobody's number, and couldn't find anybody by it.
  const [knowsNobodysNumber] = useState(() => catalogSyncedAt(db, 'contact', locationId) === null);
  useContactsDownload(db, locationId, knowsNobodysNumber, noteChanges);
  const tick = useCustomerCatalogRefresh(graphqlExecutor, db, locationId, true) + changes;

  const active = isSearchText(text);
  const found = useCustomerSearch(db, locationId, text, { active, tick, withContacts: true });
  // Until the typing pauses there is nothing to show yet but the whole list.
  const isSearch = !found.needsQuery;
  const browsed = useMemo(
    () => browseCustomers(db, locationId, limit, createdId),
    // oxlint-disable-next-line react/exhaustive-deps -- the tick tells that other customers are stored now
    [db, locationId, limit, createdId, tick],
  );
  const { rows, hasMore } = isSearch ? { rows: found.rows, hasMore: false } : browsed;
  const hasList = catalogSyncedAt(db, 'customer', locationId) !== null;
  const emptyText = hasList ? { title: isSearch ? 'Nessun cliente trovato.' : 'Nessun cliente.' } : NOT_HERE_YET;
  const showMore = hasMore ? () => setLimit((shown) => shown + CUSTOMER_BROWSE_PAGE) : undefined;

  return (
    <>
      <ListScreen
        search={{ value: text, onChange: setText, placeholder: 'Cerca nome, P. IVA o telefono' }}
        action={
          hasPermission(db, locationId, 'customer.write')
            ? { label: 'Nuovo cliente', onPress: () => setAdding(true) }
            : undefined
        }
        data={rows}
        extraData={toInvoice}
        keyExtractor={({ id }) => id}
        renderRow={(customer) => (
          <CustomerRow db={db} customer={customer} toInvoiceCents={toInvoice?.get(customer.id)} onOpen={openCustomer} />
        )}
        empty={{ icon: 'users', ...emptyText }}
        summary={customersSummary(rows.length, isSearch)}
        more={showMore && { onPress: showMore }}
        onEndReached={showMore}
      />
      <CustomerForm
        db={db}
        locationId={locationId}
        visible={isAdding}
        customer={null}
        onDismiss={() => setAdding(false)}
        onQueued={() => engine.kick()}
        onSaved={(id) => {
          setAdding(false);
          setText('');
          setCreatedId(id);
          noteChanges();
        }}
      />
    </>
  );
}

/** What waits for an invoice, by customer; null for whoever may not invoice, and until it is known. */
function useToInvoice(db: LocalDb, locationId: string): ReadonlyMap<string, number> | null {
  const { today } = useLocationToday(db, locationId);
  // Somebody who comes back to the list may have invoiced a customer meanwhile.
  const isWanted = useIsFocused() && hasPermission(db, locationId, 'invoice.write');
  const { state } = useCustomersToInvoice(locationId, today, isWanted);
  const entries = state.status === 'ready' ? state.data : null;
  return useMemo(() => entries && centsToInvoice(entries), [entries]);
}

interface CustomerRowProps {
  db: LocalDb;
  customer: CustomerRecord;
  toInvoiceCents: number | undefined;
  onOpen: (customerId: string) => void;
}

function CustomerRow({ db, customer, toInvoiceCents, onOpen }: CustomerRowProps) {
  const identifier = useMemo(() => customerIdentifier(db, customer), [db, customer]);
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
