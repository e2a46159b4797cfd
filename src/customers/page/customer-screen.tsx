import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readTables } from '../../store/catalogue/readers/places';
import { readContactsOfCustomer } from '../../store/customers/contacts';
import { customerLabel } from '../../store/customers/customer-label';
import type { CustomerRecord } from '../../store/customers/records';
import { hasPermission } from '../../store/permissions/active-permissions';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsWide } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { DetailCard, DetailField } from '../../ui/pages/detail/detail-card';
import { DetailScreen } from '../../ui/pages/detail/detail-screen';
import { useStored } from '../../ui/use-stored';
import { CustomerForm } from '../form/customer-form';
import { useContactsDownload } from '../search/use-contacts-download';
import { useCustomer } from '../search/use-customer';
import { useCustomerCatalogRefresh } from '../search/use-customer-catalog-refresh';
import { customerData } from './customer-view';
import { useCustomerBlocks } from './use-customer-blocks';

/** What is typed into the form outlives a customer whom the office archives meanwhile. */
export function CustomerScreen({ customerId }: { customerId: string }) {
  const { engine } = useTill();
  const [edited, edit] = useState<CustomerRecord | null>(null);
  return (
    <>
      <CustomerPage openedId={customerId} onEdit={edit} />
      <CustomerForm
        visible={edited !== null}
        customer={edited}
        onDismiss={() => edit(null)}
        onQueued={() => engine.kick()}
        onSaved={() => edit(null)}
      />
    </>
  );
}

interface CustomerPageProps {
  openedId: string;
  onEdit(customer: CustomerRecord): void;
}

function CustomerPage({ openedId, onEdit }: CustomerPageProps) {
  const { locationId } = useTill();
  const navigation = usePosNavigation();
  const wide = useIsWide();
  useCustomerCatalogRefresh();
  // The office may have changed who gets the invoices by e-mail.
  useContactsDownload();

  const customer = useCustomer(openedId);
  const customerId = currentCustomerId(openedId);
  const title = customer ? customerLabel(customer, 'Cliente') : 'Cliente';
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);

  const { contacts, tables, canWrite, ...rights } = useStored(
    (db) => ({
      contacts: readContactsOfCustomer(db, locationId, customerId),
      tables: readTables(db, locationId),
      canWrite: hasPermission(db, locationId, 'customer.write'),
      canInvoice: hasPermission(db, locationId, 'invoice.write'),
      canReadOrders: hasPermission(db, locationId, 'order.read'),
      canReadDocuments: hasPermission(db, locationId, 'fiscalDocument.read'),
    }),
    [locationId, customerId],
  );
  const { stats, orders, toInvoice, documents, status, sheet, issue } = useCustomerBlocks({
    customerId,
    customerName: customer ? title : '',
    ...rights,
    tables,
    wide,
  });

  if (!customer) {
    return (
      <DetailScreen>
        <DetailCard>
          <PosText tone="muted">Cliente non trovato su questa cassa.</PosText>
        </DetailCard>
      </DetailScreen>
    );
  }
  const data = customerData(customer, contacts);
  const edit = { label: 'Modifica', onPress: () => onEdit(customer) };
  return (
    <>
      <DetailScreen
        actions={[canWrite && edit, issue]}
        hint={
          !canWrite && (
            <PosText variant="caption" tone="muted">
              Solo chi ha il permesso di scrittura modifica i dati del cliente.
            </PosText>
          )
        }
        side={
          <>
            <DetailCard title="Dati">
              {data.length === 0 && <PosText tone="muted">Nessun dato fiscale.</PosText>}
              {data.map((field) => (
                <DetailField key={field.label} {...field} />
              ))}
            </DetailCard>
            {!wide && stats}
            {toInvoice}
          </>
        }
      >
        {status}
        {wide && stats}
        {(orders || documents) && (
          <Stack gap="md" style={wide && styles.halves}>
            {orders && <View style={wide && styles.half}>{orders}</View>}
            {documents && <View style={wide && styles.half}>{documents.invoices}</View>}
          </Stack>
        )}
        {documents?.receipts}
      </DetailScreen>
      {sheet}
    </>
  );
}

const styles = StyleSheet.create({
  halves: { flexDirection: 'row', alignItems: 'flex-start' },
  half: { flex: 1 },
});
