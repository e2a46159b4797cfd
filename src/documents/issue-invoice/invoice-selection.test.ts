import { expect, it } from 'vitest';
import { createWorkInvoiceVariables, initialChecked, issueSummary, toggleChecked } from './invoice-selection';

const paymentOf = (id: string, grossCents: number) => ({ id, grossCents, orderNumber: '7', date: '2026-03-07' });
const payments = [paymentOf('a', 1000), paymentOf('b', 2000), paymentOf('c', 3000)];

it('invoices what is ticked and still listed, in the order of the list', () => {
  const all = initialChecked(payments);
  expect(issueSummary(payments, all).label).toBe('Emetti fattura · 3 ordini · € 60,00');
  const tickedAgain = toggleChecked(toggleChecked(all, 'a'), 'a');
  const sent = createWorkInvoiceVariables('porto', 'sturla', payments.slice(0, 2), tickedAgain);
  expect(sent.selection).toEqual({ customerId: 'sturla', paymentIds: ['a', 'b'] });
  const one = toggleChecked(toggleChecked(all, 'b'), 'c');
  expect(issueSummary(payments, one)).toEqual({ label: 'Emetti fattura · 1 ordine · € 10,00', enabled: true });
  expect(issueSummary(payments, toggleChecked(one, 'a')).enabled).toBe(false);
});
