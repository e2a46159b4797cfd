import { expect, it } from 'vitest';
import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { issueBlock, saysText, toInvoiceListRow } from './document-rows';

const paymentOf = (id: string, date: string, deadline: string) => ({
  id,
  date,
  deadline,
  orderNumber: id,
  grossCents: 1000,
});
const entry: CustomerToInvoice = {
  customerId: 'c1',
  name: 'Rossi Srl',
  grossCents: 2000,
  missingFiscalData: false,
  blockedRule: null,
  payments: [paymentOf('2', '2026-11-20', '2026-12-15'), paymentOf('1', '2026-10-02', '2026-11-30')],
  deliveryNotes: [],
};

it('shows a customer to invoice by the most urgent of their payments', () => {
  const rowOn = (today: string) => toInvoiceListRow(entry, today, () => {}, false);
  expect(rowOn('2026-11-10')).toMatchObject({
    badges: [{ label: 'entro il 30/11', tone: 'warning' }],
    sub: '2 ordini · dal 2 ott',
    right: '€ 20,00',
  });
  expect(rowOn('2026-11-11').badges).toMatchObject([{ tone: 'danger' }]);
  expect(saysText(rowOn('2026-11-10'), ' ROSSI srl 2 ')).toBe(true);
  expect(saysText(rowOn('2026-11-10'), 'bianchi')).toBe(false);
});

it('says first what the customer lacks', () => {
  expect(issueBlock(entry)).toBeUndefined();
  const both = { missingFiscalData: true, blockedRule: 'deferred_already_invoiced' };
  expect(issueBlock(both)).toContain('dati fiscali');
  expect(issueBlock({ ...both, missingFiscalData: false })).toContain('già stato fatturato');
});
