import { useState, type ReactNode } from 'react';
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
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { DetailCard, StatTile } from '../../ui/pages/detail/detail-card';
import type { DetailScreenProps } from '../../ui/pages/detail/detail-screen';
import { StateBlock } from '../../ui/pages/state-block';
import { LoadingState } from '../../ui/remote/read-states';
import { useRemoteQuery, type RemoteQueryState } from '../../ui/remote/use-remote-query';
import { useLocationToday } from '../../ui/use-location-today';
import { customerFigures, customerOrderRow, issueLabel } from './customer-view';
import { ToInvoiceBlock } from './to-invoice-block';

const LISTED = 5;
const COUNTED_INVOICES = 100;

interface CustomerBlocksInput {
  customerId: string;
  customerName: string;
  canInvoice: boolean;
  canReadOrders: boolean;
  canReadDocuments: boolean;
  tables: Parameters<typeof whereOf>[1];
  wide: boolean;
}

/** What only the cloud knows of a customer, as parts of a page. Those that aren't there yet, or never will be, are absent. */
interface CustomerBlocks {
  stats?: ReactNode;
  orders?: ReactNode;
  toInvoice?: ReactNode;
  documents?: { invoices: ReactNode; receipts: ReactNode } | null;
  /** In place of all others. */
  status?: ReactNode;
  sheet?: ReactNode;
  issue?: NonNullable<DetailScreenProps['actions']>[number];
}

export function useCustomerBlocks(input: CustomerBlocksInput): CustomerBlocks {
  const { customerId, customerName, tables, wide } = input;
  const { canInvoice, canReadOrders, canReadDocuments } = input;
  const { locationId } = useTill();
  const today = useLocationToday();
  const year = today.slice(0, 4);
  const from = `${year}-01-01`;
  const key = JSON.stringify([locationId, customerId, year]);
  const toInvoice = useCustomersToInvoice(today, canInvoice);
  const invoices = useInvoices(customerId, LISTED, canReadDocuments);
  const receipts = useReceipts(customerId, LISTED, canReadDocuments);
  const orders = useRemoteQuery(canReadOrders ? key : null, () =>
    executeGraphql(PosCustomerOrdersDocument, { locationId, customerId, from, first: LISTED }),
  );
  const issued = useRemoteQuery(canReadDocuments ? key : null, async () => {
    const filter = { customerId, status: InvoiceStatus.Issued, documentDateFrom: from };
    const asked = { locationId, filter, first: COUNTED_INVOICES };
    return (await executeGraphql(PosCustomerIssuedInvoicesDocument, asked)).invoices;
  });
  const [issuing, setIssuing] = useState<CustomerToInvoice | null>(null);

  // What somebody may not read would fail for ever, and take the rest of the page with it.
  const reads = [
    canInvoice && toInvoice,
    canReadDocuments && invoices,
    canReadDocuments && receipts,
    canReadOrders && orders,
    canReadDocuments && issued,
  ].filter((read) => read !== false);
  const readAgain = () => reads.forEach(({ refetch }) => void refetch());
  const entries = toInvoice.state.status === 'ready' ? toInvoice.state.data : null;
  const entry = entries?.find((one) => one.customerId === customerId);
  // It stays while the page reads again: it may have to say why the invoice didn't leave.
  const sheet = issuing?.customerId === customerId && (
    <IssueInvoiceSheet
      key={customerId}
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
  if (reads.some(({ state }) => state.status !== 'ready')) return { sheet, status: <LoadingState /> };

  const ordered = dataOf(canReadOrders, orders.state);
  const invoiceNodes = dataOf(canReadDocuments, invoices.state);
  const receiptNodes = dataOf(canReadDocuments, receipts.state);
  const figures = customerFigures(
    { year, stats: ordered?.customerOrderStats ?? null, issued: dataOf(canReadDocuments, issued.state) },
    wide,
  );
  const orderNodes = ordered?.ordersByLocation.nodes;
  return {
    sheet,
    stats: figures.length > 0 && (
      <DetailCard title="Stato">
        <Row>
          {figures.map((figure) => (
            <StatTile key={figure.label} {...figure} />
          ))}
        </Row>
      </DetailCard>
    ),
    orders: orderNodes && (
      <RowsCard title="Ordini recenti" count={orderNodes.length} emptyText="Nessun ordine.">
        {orderNodes.map((order, index) => (
          <DocRow
            key={order.id}
            {...customerOrderRow(order, tables)}
            wide={wide}
            divider={index < orderNodes.length - 1}
          />
        ))}
      </RowsCard>
    ),
    documents: invoiceNodes &&
      receiptNodes && {
        invoices: (
          <RowsCard title="Fatture" count={invoiceNodes.length} emptyText="Nessuna fattura.">
            <InvoiceRows nodes={invoiceNodes} wide={wide} />
          </RowsCard>
        ),
        receipts: (
          <RowsCard title="Scontrini" count={receiptNodes.length} emptyText="Nessuno scontrino.">
            <ReceiptRows nodes={receiptNodes} wide={wide} />
          </RowsCard>
        ),
      },
    toInvoice: entry && <ToInvoiceBlock entry={entry} />,
    issue: entry && {
      label: issueLabel(entry),
      isMain: true,
      disabledReason: issueBlock(entry),
      onPress: () => setIssuing(entry),
    },
  };
}

/** Another person may be at work since it was read. */
const dataOf = <Data,>(mayRead: boolean, state: RemoteQueryState<Data>): Data | null =>
  mayRead && state.status === 'ready' ? state.data : null;

function ReadFailure({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  return (
    <StateBlock
      icon="cloud-off"
      tone="danger"
      title={documentsErrorTitle(error)}
      text={workErrorText(error)}
      onRetry={onRetry}
    />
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
