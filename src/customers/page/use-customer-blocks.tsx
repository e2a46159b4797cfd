import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { executeGraphql } from '../../api/execute-graphql';
import {
  PosCustomerIssuedInvoicesDocument,
  PosCustomerOrdersDocument,
} from '../../api/operations/customers/customer-page';
import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { InvoiceStatus } from '../../api/schema-enums';
import { IssueInvoiceSheet } from '../../documents/issue-invoice/issue-invoice-sheet';
import { DocRow, InvoiceRows, ReceiptRows } from '../../documents/list/doc-row';
import { useCustomersToInvoice, useInvoices, useReceipts } from '../../documents/list/document-readers';
import { issueBlock } from '../../documents/list/document-rows';
import type { whereOf } from '../../orders/where-of';
import { documentsErrorTitle } from '../../sync/refusals/document-error-text';
import { workErrorText } from '../../sync/refusals/work-error-text';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { DetailCard, StatTile } from '../../ui/pages/detail/detail-card';
import type { DetailScreenProps } from '../../ui/pages/detail/detail-screen';
import { StateBlock } from '../../ui/pages/state-block';
import { LoadingState } from '../../ui/remote/read-states';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';
import type { LocationToday } from '../../ui/use-location-today';
import { customerFigures, customerOrderRow, issueLabel } from './customer-view';
import { ToInvoiceBlock } from './to-invoice-block';

const LISTED = 5;
const COUNTED_INVOICES = 100;

interface CustomerBlocksInput extends LocationToday {
  locationId: string;
  customerId: string;
  customerName: string;
  canInvoice: boolean;
  canReadOrders: boolean;
  tables: Parameters<typeof whereOf>[1];
  wide: boolean;
}

/** What only the cloud knows of a customer, as parts of a page. Those that aren't there yet, or never will be, are absent. */
interface CustomerBlocks {
  stats?: ReactNode;
  orders?: ReactNode;
  toInvoice?: ReactNode;
  documents?: { invoices: ReactNode; receipts: ReactNode };
  /** In place of all others. */
  status?: ReactNode;
  sheet?: ReactNode;
  issue?: NonNullable<DetailScreenProps['actions']>[number];
}

export function useCustomerBlocks(input: CustomerBlocksInput): CustomerBlocks {
  const { locationId, customerId, customerName, canInvoice, canReadOrders, tables, today, timeZone, wide } = input;
  const year = today.slice(0, 4);
  const from = `${year}-01-01`;
  const key = JSON.stringify([locationId, customerId, year]);
  const toInvoice = useCustomersToInvoice(locationId, today, canInvoice);
  const invoices = useInvoices(locationId, customerId, LISTED, true);
  const receipts = useReceipts(locationId, customerId, LISTED, true);
  const orders = useRemoteQuery(canReadOrders ? key : null, () =>
    executeGraphql(PosCustomerOrdersDocument, { locationId, customerId, from, first: LISTED }),
  );
  const issued = useRemoteQuery(key, async () => {
    const filter = { customerId, status: InvoiceStatus.Issued, documentDateFrom: from };
    const asked = { locationId, filter, first: COUNTED_INVOICES };
    return (await executeGraphql(PosCustomerIssuedInvoicesDocument, asked)).invoices;
  });
  const [issuing, setIssuing] = useState<CustomerToInvoice | null>(null);

  const reads = [canInvoice && toInvoice, invoices, receipts, canReadOrders && orders, issued].filter(
    (read) => read !== false,
  );
  const readAgain = () => reads.forEach(({ refetch }) => void refetch());
  const entries = toInvoice.state.status === 'ready' ? toInvoice.state.data : null;
  const entry = entries?.find((one) => one.customerId === customerId);
  // It stays while the page reads again: it may have to say why the invoice didn't leave.
  const sheet = issuing?.customerId === customerId && (
    <IssueInvoiceSheet
      key={customerId}
      locationId={locationId}
      customerId={customerId}
      customerName={customerName}
      payments={entries ? (entry?.payments ?? []) : issuing.payments}
      onDismiss={() => setIssuing(null)}
      onIssued={() => {
        setIssuing((now) => (now?.customerId === issuing.customerId ? null : now));
        readAgain();
      }}
      onIssueFailed={readAgain}
    />
  );

  const failed = reads.map(({ state }) => state).find((state) => state.status === 'error');
  if (failed) return { sheet, status: <ReadFailure error={failed.error} onRetry={readAgain} /> };
  const known = [invoices.state, receipts.state, issued.state, orders.state] as const;
  const [invoicesRead, receiptsRead, issuedRead, ordersRead] = known;
  if (
    invoicesRead.status !== 'ready' ||
    receiptsRead.status !== 'ready' ||
    issuedRead.status !== 'ready' ||
    (canReadOrders && ordersRead.status !== 'ready') ||
    (canInvoice && !entries)
  ) {
    return { sheet, status: <LoadingState /> };
  }

  const ordered = ordersRead.status === 'ready' ? ordersRead.data : null;
  const figures = { year, timeZone, stats: ordered?.customerOrderStats ?? null, issued: issuedRead.data };
  const orderNodes = ordered?.ordersByLocation.nodes;
  return {
    sheet,
    stats: (
      <DetailCard title="Stato">
        <View style={styles.tiles}>
          {customerFigures(figures, wide).map((figure) => (
            <StatTile key={figure.label} {...figure} />
          ))}
        </View>
      </DetailCard>
    ),
    orders: orderNodes && (
      <RowsCard title="Ordini recenti" count={orderNodes.length} emptyText="Nessun ordine.">
        {orderNodes.map((order, index) => (
          <DocRow
            key={order.id}
            {...customerOrderRow(order, tables, timeZone)}
            wide={wide}
            divider={index < orderNodes.length - 1}
          />
        ))}
      </RowsCard>
    ),
    documents: {
      invoices: (
        <RowsCard title="Fatture" count={invoicesRead.data.length} emptyText="Nessuna fattura.">
          <InvoiceRows nodes={invoicesRead.data} wide={wide} />
        </RowsCard>
      ),
      receipts: (
        <RowsCard title="Scontrini" count={receiptsRead.data.length} emptyText="Nessuno scontrino.">
          <ReceiptRows nodes={receiptsRead.data} timeZone={timeZone} wide={wide} />
        </RowsCard>
      ),
    },
    toInvoice: entry && <ToInvoiceBlock entry={entry} />,
    issue: entry && {
      label: issueLabel(entry),
      color: 'primary',
      variant: 'filled',
      disabledReason: issueBlock(entry),
      onPress: () => setIssuing(entry),
    },
  };
}

function ReadFailure({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  return (
    <StateBlock icon="cloud-off" tone="danger" title={documentsErrorTitle(error)} text={workErrorText(error)}>
      <PosButton label="Riprova" color="secondary" onPress={onRetry} />
    </StateBlock>
  );
}

interface RowsCardProps {
  title: string;
  count: number;
  emptyText: string;
  children: ReactNode;
}

const RowsCard = ({ title, count, emptyText, children }: RowsCardProps) => (
  <DetailCard title={title}>{count === 0 ? <PosText tone="muted">{emptyText}</PosText> : children}</DetailCard>
);

const styles = StyleSheet.create({ tiles: { flexDirection: 'row', gap: spacing.sm } });
