import { useState } from 'react';
import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { hasPermission } from '../../store/permissions/active-permissions';
import { useIsPhone } from '../../ui/kit/screen-class';
import { formatEuro } from '../../ui/kit/text/euro';
import { useOpenCustomer } from '../../ui/navigation/open-customer';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { useDebouncedValue } from '../../ui/remote/use-debounced-value';
import { useLocationToday } from '../../ui/use-location-today';
import { IssueInvoiceSheet } from '../issue-invoice/issue-invoice-sheet';
import { DocumentList } from './document-list';
import { useCustomersToInvoice, useInvoices, useReceipts } from './document-readers';
import { invoiceListRow, moreOf, ordersTotalCents, receiptListRow, toInvoiceListRow } from './document-rows';
import { IssueButton } from './issue-button';

const DOCUMENT_PAGE_SIZE = 20;
const RECEIPT_SEARCH_DEBOUNCE_MS = 350;

const TABS = [
  { id: 'toInvoice', label: 'Da fatturare' },
  { id: 'invoices', label: 'Fatture' },
  { id: 'receipts', label: 'Scontrini' },
] as const;

export function DocumentsScreen() {
  const { db, locationId } = useTill();
  const navigation = usePosNavigation();
  const openCustomer = useOpenCustomer();
  const isPhone = useIsPhone();
  const today = useLocationToday();
  // Rights that are read again take nobody's page away.
  const [tabs] = useState(() =>
    TABS.filter(({ id }) => id !== 'toInvoice' || hasPermission(db, locationId, 'invoice.write')),
  );
  const [tab, setTab] = useState<string>(tabs[0]!.id);
  // What was opened once stays as it was read; the rest isn't read at all.
  const [visited, setVisited] = useState<ReadonlySet<string>>(new Set([tab]));
  const [text, setText] = useState('');
  const receiptSearch = useDebouncedValue(text, RECEIPT_SEARCH_DEBOUNCE_MS).trim();

  const toInvoice = useCustomersToInvoice(today, visited.has('toInvoice'));
  const invoices = useInvoices(null, DOCUMENT_PAGE_SIZE, visited.has('invoices'));
  const receipts = useReceipts(null, DOCUMENT_PAGE_SIZE, visited.has('receipts'), receiptSearch);

  const [issuing, setIssuing] = useState<CustomerToInvoice | null>(null);
  const customers = toInvoice.state.status === 'ready' ? toInvoice.state.data : null;
  function readAgain(): void {
    void toInvoice.refetch();
    if (visited.has('invoices')) invoices.refetch();
  }

  const frame = {
    tabs,
    tab,
    onTab: (id: string) => {
      setTab(id);
      setVisited((before) => new Set(before).add(id));
    },
    search: {
      value: text,
      onChange: setText,
      placeholder: tab === 'receipts' ? 'Cerca numero dello scontrino' : 'Cerca numero o cliente',
    },
  };
  // All three are one list, so that the search keeps the focus from tab to tab.
  return (
    <>
      {tab === 'toInvoice' && (
        <DocumentList
          key="list"
          {...frame}
          list={{ ...toInvoice, refetch: () => void toInvoice.refetch() }}
          toRow={(entry) => ({
            ...toInvoiceListRow(entry, today, openCustomer, isPhone),
            trailing: <IssueButton entry={entry} onPress={() => setIssuing(entry)} />,
          })}
          filter={text}
          summaryOf={toInvoiceSummary}
          emptyTitle="Niente da fatturare."
        />
      )}
      {tab === 'invoices' && (
        <DocumentList
          key="list"
          {...frame}
          list={invoices}
          toRow={(invoice) =>
            invoiceListRow(invoice, (invoiceId) => navigation.navigate('Document', { kind: 'invoice', invoiceId }))
          }
          filter={text}
          more={moreOf(invoices)}
          emptyTitle="Nessuna fattura."
        />
      )}
      {tab === 'receipts' && (
        <DocumentList
          key="list"
          {...frame}
          list={receipts}
          toRow={(receipt) =>
            receiptListRow(receipt, (paymentId) => navigation.navigate('Document', { kind: 'receipt', paymentId }))
          }
          more={moreOf(receipts)}
          emptyTitle="Nessuno scontrino."
        />
      )}
      {issuing && (
        <IssueInvoiceSheet
          key={issuing.customerId}
          customerId={issuing.customerId}
          customerName={issuing.name}
          payments={paymentsNow(issuing, customers)}
          onDismiss={() => setIssuing(null)}
          onIssued={() => {
            // By now the sheet of somebody else may be open.
            setIssuing((now) => (now?.customerId === issuing.customerId ? null : now));
            readAgain();
          }}
          onIssueFailed={readAgain}
        />
      )}
    </>
  );
}

/** What still waits: another till may have invoiced some of it. */
function paymentsNow(issuing: CustomerToInvoice, customers: readonly CustomerToInvoice[] | null) {
  if (!customers) return issuing.payments;
  return customers.find(({ customerId }) => customerId === issuing.customerId)?.payments ?? [];
}

function toInvoiceSummary(shown: readonly CustomerToInvoice[]): string {
  const cents = shown.reduce((sum, customer) => sum + ordersTotalCents(customer), 0);
  return `${shown.length} ${shown.length === 1 ? 'cliente' : 'clienti'} · ${formatEuro(cents)}`;
}
