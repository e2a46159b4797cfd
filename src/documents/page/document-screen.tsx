import { useLayoutEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { documentActions } from '../../domain/documents/document-actions';
import { VOID_NEEDS_NETWORK, voidBlockedReason } from '../../domain/documents/receipt-void';
import { OrderReceiptsCard } from '../../orders/receipts/order-receipts-card';
import { useOrderReceipts } from '../../orders/receipts/use-order-receipts';
import { isFinishedStatus, summaryPaymentText } from '../../orders/summary/finished-order';
import { LinesCard } from '../../orders/summary/lines-card';
import { CustomerCard, ReopenCard } from '../../orders/summary/summary-cards';
import { SummaryPage } from '../../orders/summary/summary-page';
import { whereOf } from '../../orders/where-of';
import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { hasPermission } from '../../store/permissions/active-permissions';
import type { ReopenFlow } from '../../orders/reopen/use-reopen-flow';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { documentErrorText, documentsErrorTitle } from '../../sync/refusals/document-error-text';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Screen } from '../../ui/kit/surfaces/screen';
import { useOpenCustomer } from '../../ui/navigation/open-customer';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { StateBlock } from '../../ui/pages/state-block';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';
import type { DocumentParams } from '../../ui/routes/route-params';
import { useCatalogVersion } from '../../ui/use-catalog-version';
import { useLocationToday } from '../../ui/use-location-today';
import { documentView } from './document-view';
import { readDocument, type LoadedDocument } from './read-document';

export interface DocumentScreenProps {
  db: LocalDb;
  engine: SyncEngine;
  locationId: string;
  document: DocumentParams;
  /** Off where nobody works at a till: the page is then there to be read. */
  hasTill?: boolean;
  reopen?: ReopenFlow;
}

export function DocumentScreen(props: DocumentScreenProps) {
  const { locationId, document } = props;
  const id = document.kind === 'receipt' ? document.paymentId : document.invoiceId;
  const { state, refetch } = useRemoteQuery(`${locationId} ${document.kind} ${id}`, () =>
    readDocument(graphqlExecutor, locationId, document),
  );
  if (state.status === 'ready') return <DocumentPage {...props} loaded={state.data} readAgain={() => void refetch()} />;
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
        >
          <PosButton label="Riprova" color="secondary" onPress={() => void refetch()} />
        </StateBlock>
      )}
    </Screen>
  );
}

function DocumentPage({
  db,
  engine,
  locationId,
  hasTill = true,
  reopen,
  loaded,
  readAgain,
}: DocumentScreenProps & { loaded: LoadedDocument; readAgain: () => void }) {
  useCatalogVersion();
  const navigation = usePosNavigation();
  const openCustomer = useOpenCustomer();
  const { timeZone } = useLocationToday(db, locationId);
  const { kind, orderId, order } = loaded;

  const view = documentView(loaded, {
    timeZone,
    where: order && whereOf(order, readTables(db, locationId)).title,
    paidWith: (methods) => summaryPaymentText({ status: 'closed', methods, failed: false }),
  });
  useLayoutEffect(() => navigation.setOptions({ title: view.title }), [navigation, view.title]);

  const here = orderId === null ? null : readOrder(db, orderId);
  const actions = documentActions({
    kind,
    orderId,
    hasTill,
    canWrite: hasPermission(db, locationId, 'order.write'),
    orderIsLocal: here !== null && isFinishedStatus(here.status),
  });
  // An order that can't be read may be open still.
  const blockedReason = order ? voidBlockedReason(order.status) : VOID_NEEDS_NETWORK;
  const receipts = useOrderReceipts(db, engine, locationId, orderId ?? '', actions.receipts, blockedReason, readAgain);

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
            {reopen && orderId !== null && actions.reopen !== 'hidden' && (
              <ReopenCard
                onReopen={() => reopen.start(orderId)}
                disabledReason={actions.reopenReason}
                notice={reopen.notice}
              />
            )}
          </>
        }
      />
      {reopen?.dialogs}
    </>
  );
}
