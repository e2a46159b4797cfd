import { useLayoutEffect, useReducer, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { PermissionKey } from '../../domain/permission-keys';
import { readTables } from '../../store/catalogue/readers/places';
import { readContactsOfCustomer } from '../../store/customers/contacts';
import { customerLabel } from '../../store/customers/customer-label';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { useIsWide } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { DetailCard, DetailField } from '../../ui/pages/detail/detail-card';
import { DetailScreen } from '../../ui/pages/detail/detail-screen';
import { useLocationToday } from '../../ui/use-location-today';
import { CustomerForm } from '../form/customer-form';
import { useContactsDownload } from '../search/use-contacts-download';
import { useCustomer } from '../search/use-customer';
import { useCustomerCatalogRefresh } from '../search/use-customer-catalog-refresh';
import { customerData } from './customer-view';
import { useCustomerBlocks } from './use-customer-blocks';

interface CustomerScreenProps {
  db: LocalDb;
  engine: Pick<SyncEngine, 'kick'>;
  locationId: string;
  customerId: string;
}

export function CustomerScreen({ db, engine, locationId, customerId: openedId }: CustomerScreenProps) {
  const navigation = usePosNavigation();
  const wide = useIsWide();
  const [isEditing, setEditing] = useState(false);
  const [, readAgain] = useReducer((times: number) => times + 1, 0);
  useCustomerCatalogRefresh(graphqlExecutor, db, locationId, true);
  // The office may have changed who gets the invoices by e-mail.
  useContactsDownload(db, locationId, true, readAgain);

  const customer = useCustomer(db, locationId, openedId);
  const customerId = currentCustomerId(openedId);
  const title = customer ? customerLabel(customer, 'Cliente') : 'Cliente';
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);

  const may = (permission: PermissionKey) => hasPermission(db, locationId, permission);
  const canWrite = may('customer.write');
  const { stats, orders, toInvoice, documents, status, sheet, issue } = useCustomerBlocks({
    ...useLocationToday(db, locationId),
    locationId,
    customerId,
    customerName: customer ? title : '',
    canInvoice: may('invoice.write'),
    canReadOrders: may('order.read'),
    canReadDocuments: may('fiscalDocument.read'),
    tables: readTables(db, locationId),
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
  const data = customerData(customer, readContactsOfCustomer(db, locationId, customerId));
  const edit = { label: 'Modifica', onPress: () => setEditing(true) };
  return (
    <>
      <DetailScreen
        actions={[canWrite && edit, issue].filter((action) => action !== false && action !== undefined)}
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
          <View style={wide ? styles.halves : styles.column}>
            {orders && <View style={wide && styles.half}>{orders}</View>}
            {documents && <View style={wide && styles.half}>{documents.invoices}</View>}
          </View>
        )}
        {documents?.receipts}
      </DetailScreen>
      {sheet}
      <CustomerForm
        db={db}
        locationId={locationId}
        visible={isEditing}
        customer={customer}
        onDismiss={() => setEditing(false)}
        onQueued={() => engine.kick()}
        onSaved={() => {
          setEditing(false);
          readAgain();
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  column: { gap: spacing.md },
  halves: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.md },
  half: { flex: 1 },
});
