import { expect, it } from 'vitest';
import { PosInvoicesDocument, PosReceiptsDocument } from '../../../src/api/operations/customers/document-lists';
import {
  PosCreateWorkInvoiceDocument,
  PosCustomersToInvoiceDocument,
} from '../../../src/api/operations/customers/invoicing';
import { askAs } from '../ask-as';
import { createCloud } from '../cloud';
import { systemClock } from '../clock';
import { osteria } from '../demo/osteria';
import { paidOrdersOf } from '../demo/paid-orders';

const LAWYERS = 'cliente-13';

function openOffice() {
  let now = Date.parse('2026-03-20T18:30:00.000Z');
  const cloud = createCloud({ ...osteria(), ...paidOrdersOf('porto', now) }, { ...systemClock, now: () => now });
  const sara = askAs(cloud, 'sara');
  return {
    cloud,
    later: (ms: number) => void (now += ms),
    toInvoice: (through = '2026-03-20') => sara(PosCustomersToInvoiceDocument, { locationId: 'porto', through }),
    invoice: (customerId: string, ...paymentIds: string[]) =>
      sara(PosCreateWorkInvoiceDocument, {
        locationId: 'porto',
        selection: { customerId, paymentIds },
        seriesId: null,
        send: true,
      }),
    invoices: () => sara(PosInvoicesDocument, { locationId: 'porto', filter: null, after: null, first: 20 }),
    receipts: (after: string | null, search?: string) =>
      sara(PosReceiptsDocument, { locationId: 'porto', filter: search ? { search } : null, after, first: 3 }),
  };
}

it('invoices what was left for later, once', () => {
  const { cloud, later, toInvoice, invoice, invoices } = openOffice();
  expect(toInvoice('2026-03-15').data!.customersToInvoice).toMatchObject([
    { customerId: LAWYERS, grossCents: 3600, payments: [{ id: 'porto-pagato-3-1', deadline: '2026-04-15' }] },
  ]);
  expect(toInvoice('2026-03-21').refusal).toMatchObject({ rule: 'work_invoice_through_in_future' });

  const [monday, friday] = ['porto-pagato-2-1', 'porto-pagato-3-1'] as const;
  const ruleOf = (customerId: string, ...paymentIds: string[]) =>
    (invoice(customerId, ...paymentIds).refusal as { rule?: string } | undefined)?.rule;
  expect(ruleOf(LAWYERS)).toBe('work_invoice_selection_empty');
  expect(ruleOf(LAWYERS, monday, 'porto-pagato-1-1')).toBe('deferred_payment_not_invoice_to_follow');
  expect(ruleOf('cliente-14', monday)).toBe('work_invoice_multiple_customers');
  const { customers } = cloud.state;
  const lawyers = customers.put({ ...customers.get(LAWYERS)!, kind: 'lite' });
  expect(ruleOf(LAWYERS, monday)).toBe('customer_is_lite');
  customers.put({ ...lawyers, kind: 'fiscal' });
  expect(ruleOf(LAWYERS, monday, friday)).toBeUndefined();
  expect(ruleOf(LAWYERS, friday)).toBe('deferred_already_invoiced');
  expect(toInvoice().data!.customersToInvoice).toEqual([]);

  const stands = () => invoices().data!.invoices.nodes.map(({ status, sdiStatus }) => [status, sdiStatus]);
  expect(stands()).toEqual([['sending', null]]);
  later(60_000);
  expect(stands()).toEqual([['issued', 'delivered']]);
});

it('lists receipts newest first, page by page or by their number', () => {
  const { receipts } = openOffice();
  const first = receipts(null).data!.receipts;
  expect(first).toMatchObject({ hasMore: true, nodes: [{}, {}, {}] });
  const last = receipts(first.endCursor).data!.receipts;
  expect(last).toMatchObject({ hasMore: false, nodes: [{ receipt: { documentNumber: '479-103' } }] });
  expect(receipts(null, '101').data!.receipts.nodes).toMatchObject([{ receipt: { fiscalNumber: '101' } }]);
});
