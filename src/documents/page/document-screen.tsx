import { useLayoutEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { documentActions } from '../../domain/documents/document-actions';
import { VOID_NEEDS_NETWORK, voidBlockedReason } from '../../domain/documents/receipt-void';
import { useReopenFlow } from '../../orders/reopen/use-reopen-flow';
import { OrderReceiptsCard } from '../../orders/receipts/order-receipts-card';
import { useOrderReceipts } from '../../orders/receipts/use-order-receipts';
import { isFinishedStatus, summaryPaymentText } from '../../orders/summary/finished-order';
import { LinesCard } from '../../orders/summary/lines-card';
import { CustomerCard, ReopenCard } from '../../orders/summary/summary-cards';
import { SummaryPage } from '../../orders/summary/summary-page';
import { whereOf } from '../../orders/where-of';
import { readTables } from '../../store/catalogue/readers/places';
import { readOrder } from '../../store/orders/work-order';
import { hasPermission } from '../../store/permissions/active-permissions';
import { documentErrorText, documentsErrorTitle } from '../../sync/refusals/document-error-text';
import { Screen } from '../../ui/kit/surfaces/screen';
import { useOpenCustomer } from '../../ui/navigation/open-customer';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { StateBlock } from '../../ui/pages/state-block';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';
import type { DocumentParams } from '../../ui/routes/route-params';
import { useStored } from '../../ui/use-stored';
import { documentView } from './document-view';
import { readDocument, type LoadedDocument } from './read-document';

interface DocumentScreenProps {
  document: DocumentParams;
  /** Off where nobody works at a till: the page is then there to be read. */
  hasTill?: boolean;
}

export function DocumentScreen({ document, hasTill = true }: DocumentScreenProps) {
  const { locationId } = useTill();
  const id = document.kind === 'receipt' ? document.paymentId : document.invoiceId;
  const { state, refetch } = useRemoteQuery(`${locationId} ${document.kind} ${id}`, () =>
    readDocument(graphqlExecutor, locationId, document),
  );
  if (state.status === 'ready')
    return <DocumentPage loaded={state.data} hasTill={hasTill} readAgain={() => void refetch()} />;
  return (
    <Screen belowBar>
      {state.status === 'loading' ? (
        <StateBlock icon="file-text" title="Carico il documento…" />
      ) : (
        <StateBlock
          icon="cloud-off"
          tone="danger"
          title={documentsErrorTitle(state.error)}
          text={documentErrorText(state.error)}
          onRetry={() => void refetch()}
        />
      )}
    </Screen>
  );
}

interface DocumentPageProps {
  loaded: LoadedDocument;
  hasTill: boolean;
  readAgain: () => void;
}

function DocumentPage({ loaded, hasTill, readAgain }: DocumentPageProps) {
  const { locationId } = useTill();
  const navigation = usePosNavigation();
  const openCustomer = useOpenCustomer();
  const reopen = useReopenFlow();
  const { kind, orderId, order } = loaded;
  const { where, orderIsLocal, canWrite } = useStored(
    (db) => ({
      where: order && whereOf(order, readTables(db, locationId)).title,
      orderIsLocal: orderId !== null && isFinishedStatus(readOrder(db, orderId)?.status ?? ''),
      canWrite: hasPermission(db, locationId, 'order.write'),
    }),
    [locationId, order, orderId],
  );

  const view = documentView(loaded, {
    where,
    paidWith: (methods) => summaryPaymentText({ status: 'closed', methods, failed: false }),
  });
  useLayoutEffect(() => navigation.setOptions({ title: view.title }), [navigation, view.title]);

  const actions = documentActions({ kind, orderId, hasTill, canWrite, orderIsLocal });
  // An order that can't be read may be open still.
  const blockedReason = order ? voidBlockedReason(order.status) : VOID_NEEDS_NETWORK;
  const receipts = useOrderReceipts(orderId ?? '', actions.receipts, blockedReason, readAgain);

  const { customer } = view;
  const customerId = customer?.id;
  return (
    <>
      <SummaryPage
        badge={view.badge}
        subtitle={view.subtitle}
        main={
          <LinesCard
            title={view.linesTitle}
            lines={view.lines}
            rows={view.rows}
            totalLabel="Totale"
            totalAmount={view.totalAmount}
            paymentText={view.paymentText}
          />
        }
        aside={
          <>
            {customer && (
              <CustomerCard name={customer.name} onOpen={customerId ? () => openCustomer(customerId) : undefined} />
            )}
            {actions.receipts && <OrderReceiptsCard receipts={receipts} />}
            {orderId !== null && actions.reopen !== 'hidden' && (
              <ReopenCard
                onReopen={() => reopen.start(orderId)}
                disabledReason={actions.reopenReason}
                notice={reopen.notice}
              />
            )}
          </>
        }
      />
      {reopen.dialogs}
    </>
  );
}
