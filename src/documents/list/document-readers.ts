import { useMemo } from 'react';
import { executeGraphql } from '../../api/execute-graphql';
import {
  PosInvoicesDocument,
  PosReceiptsDocument,
  type ReceiptNode,
} from '../../api/operations/customers/document-lists';
import type { InvoiceNode } from '../../api/operations/customers/documents';
import { PosCustomersToInvoiceDocument } from '../../api/operations/customers/invoicing';
import { askedVoids, forgetAskedVoids } from '../../orders/receipts/asked-voids';
import { useVoidsUnderWay } from '../../orders/receipts/use-order-receipts';
import { useObserved } from '../../ui/kit/observed';
import { useTill } from '../../ui/navigation/till';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';
import { usePagedList, type PagedList } from './use-paged-list';

export interface ListedReceipt extends ReceiptNode {
  /** A printer is voiding it. */
  isVoidAsked?: true;
}

// Each reads nothing until it is enabled. Without a customer they list the whole location.

const keyOf = (isEnabled: boolean, ...asked: unknown[]) => (isEnabled ? JSON.stringify(asked) : null);

/** Whoever has payments that wait for their invoice. What left with a delivery note is the office's to invoice. */
export function useCustomersToInvoice(through: string, isEnabled: boolean) {
  const { locationId } = useTill();
  return useRemoteQuery(keyOf(isEnabled, locationId, through), async () => {
    const { customersToInvoice } = await executeGraphql(PosCustomersToInvoiceDocument, { locationId, through });
    return customersToInvoice.filter(({ payments }) => payments.length > 0);
  });
}

export function useInvoices(customerId: string | null, first: number, isEnabled: boolean): PagedList<InvoiceNode> {
  const { locationId } = useTill();
  return usePagedList(keyOf(isEnabled, locationId, customerId, first), async (after) => {
    const filter = customerId === null ? null : { customerId };
    return (await executeGraphql(PosInvoicesDocument, { locationId, filter, after, first })).invoices;
  });
}

export function useReceipts(
  customerId: string | null,
  first: number,
  isEnabled: boolean,
  search = '',
): PagedList<ListedReceipt> {
  const { locationId } = useTill();
  const list = usePagedList(keyOf(isEnabled, locationId, customerId, first, search), async (after) => {
    const filter = { ...(customerId !== null && { customerId }), ...(search && { search }) };
    const asked = { locationId, filter: Object.keys(filter).length > 0 ? filter : null, after, first };
    return (await executeGraphql(PosReceiptsDocument, asked)).receipts;
  });
  const asked = useObserved(askedVoids());
  const { state, refetch } = list;
  const read = state.status === 'ready' ? state.data : NO_RECEIPTS;
  const data = useMemo(
    () =>
      read.map((node): ListedReceipt => (asked.has(node.receipt.paymentId) ? { ...node, isVoidAsked: true } : node)),
    [read, asked],
  );
  const underWay = data.filter(({ isVoidAsked }) => isVoidAsked).map(({ receipt }) => receipt.paymentId);
  useVoidsUnderWay(locationId, underWay, (paymentIds) => {
    forgetAskedVoids(paymentIds);
    refetch();
  });
  return { ...list, state: state.status === 'ready' ? { ...state, data } : state };
}

const NO_RECEIPTS: readonly ReceiptNode[] = [];
