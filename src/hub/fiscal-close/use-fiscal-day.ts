import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useSyncExternalStore } from 'react';
import { executeGraphql } from '../../api/execute-graphql';
import type { OperationDocument } from '../../api/graphql-executor';
import {
  FiscalDaySummaryDocument,
  PosFiscalDayByMethodDocument,
  PosFiscalDayDocumentsDocument,
} from '../../api/operations/payments/receipts';
import { OrderStatus } from '../../api/schema-enums';
import { countListedOrders } from '../../orders/list/listed-orders';
import { foreground } from '../../platform/foreground';
import { unconfirmedCountOfKind } from '../../sync/outbox/queue/outbox-queries';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';
import { useStored } from '../../ui/use-stored';

const ask =
  <Part>(document: OperationDocument<{ fiscalDaySummary: Part }, { locationId: string }>, locationId: string) =>
  async () =>
    (await executeGraphql(document, { locationId })).fiscalDaySummary;

/** The fiscal day as the cloud counts it; each part may be missing by itself. */
export function useFiscalDay(locationId: string) {
  const summary = useRemoteQuery(locationId, ask(FiscalDaySummaryDocument, locationId));
  const byMethod = useRemoteQuery(locationId, ask(PosFiscalDayByMethodDocument, locationId));
  const documents = useRemoteQuery(locationId, ask(PosFiscalDayDocumentsDocument, locationId));
  function reload(): void {
    for (const { refetch } of [summary, byMethod, documents]) void refetch();
  }

  // Until the cloud has heard of a closure, it still counts the day that has just been closed.
  const isCloseOnItsWay = useStored((db) => unconfirmedCountOfKind(db, 'recordFiscalDayClose') > 0);
  // While nobody looks, the others go on taking money.
  const isInFront = useIsFocused();
  const isAwake = useSyncExternalStore(foreground.onChange, foreground.isActive);
  const isOutdated = isCloseOnItsWay || !isInFront || !isAwake;
  // Money of this till that has arrived, and bills that have ended anywhere.
  const taken = useStored(
    (db) =>
      [
        unconfirmedCountOfKind(db, 'recordPayment'),
        countListedOrders(db, locationId, OrderStatus.Open),
        countListedOrders(db, locationId, OrderStatus.Closed),
      ].join(' '),
    [locationId],
  );
  const counted = isOutdated ? null : taken;
  const lastCounted = useRef(counted);
  useEffect(() => {
    if (counted !== null && counted !== lastCounted.current) reload();
    lastCounted.current = counted;
  });

  return {
    day: summary.state,
    methods: byMethod.state.status === 'ready' ? byMethod.state.data.collectedByMethod : null,
    documents: documents.state.status === 'ready' ? documents.state.data : null,
    reload,
  };
}
