import { useEffect, useRef } from 'react';
import { executeGraphql } from '../../api/execute-graphql';
import type { OperationDocument } from '../../api/graphql-executor';
import {
  FiscalDaySummaryDocument,
  PosFiscalDayByMethodDocument,
  PosFiscalDayDocumentsDocument,
} from '../../api/operations/payments/receipts';
import type { LocalDb } from '../../store/local-db';
import { unconfirmedCountOfKind } from '../../sync/outbox/queue/outbox-queries';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';

const ask =
  <Part>(document: OperationDocument<{ fiscalDaySummary: Part }, { locationId: string }>, locationId: string | null) =>
  async () =>
    (await executeGraphql(document, { locationId: locationId! })).fiscalDaySummary;

/** Until the cloud has heard of a closure, it still counts the day that has just been closed. */
const isCloseOnItsWay = (db: LocalDb): boolean => unconfirmedCountOfKind(db, 'recordFiscalDayClose') > 0;

/** The fiscal day as the cloud counts it; each part may be missing by itself. Without a location nothing is asked. */
export function useFiscalDay(db: LocalDb, locationId: string | null) {
  const summary = useRemoteQuery(locationId, ask(FiscalDaySummaryDocument, locationId));
  const byMethod = useRemoteQuery(locationId, ask(PosFiscalDayByMethodDocument, locationId));
  const documents = useRemoteQuery(locationId, ask(PosFiscalDayDocumentsDocument, locationId));

  const isOfClosedDay = useRef(isCloseOnItsWay(db));
  function reload(): void {
    isOfClosedDay.current = isCloseOnItsWay(db);
    for (const { refetch } of [summary, byMethod, documents]) void refetch();
  }
  useEffect(() => {
    if (locationId !== null && isOfClosedDay.current && !isCloseOnItsWay(db)) reload();
  });

  return {
    day: summary.state,
    methods: byMethod.state.status === 'ready' ? byMethod.state.data.collectedByMethod : null,
    documents: documents.state.status === 'ready' ? documents.state.data : null,
    reload,
  };
}
