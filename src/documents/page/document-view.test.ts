import { expect, it, vi } from 'vitest';
import type { DocumentInvoice, DocumentOrder, DocumentReceipt } from '../../api/operations/customers/documents';
import { log } from '../../platform/log';
import { executorAs } from '../../../dev/cloud/executor-as';
import { openHouse } from '../../../dev/cloud/orders/service-fixtures';
import { documentView } from './document-view';
import { readDocument, type FiscalDocument } from './read-document';

const order: DocumentOrder = {
  id: 'o1',
  channel: 'dine_in',
  tableId: 't4',
  status: 'closed',
  customerId: null,
  customerName: 'Giulia Parodi',
  totalCents: 4800,
  vatBreakdown: [
    { vatRate: 10, vatCents: 436 },
    { vatRate: 0, vatCents: 0 },
  ],
  payments: [
    { id: 'p1', method: 'cash', status: 'completed' },
    { id: 'p2', method: 'card', status: 'failed' },
  ],
  items: [],
};
const receipt: DocumentReceipt = {
  id: 'p1',
  kind: 'sale',
  status: 'issued',
  orderId: 'o1',
  amountCents: 4800,
  createdAt: '2026-03-06T22:58:00.000Z',
  issuedAt: '2026-03-06T23:05:00.000Z',
  voidedAt: null,
  documentNumber: null,
  fiscalNumber: '12',
  zRepNumber: '480',
};
const invoice: DocumentInvoice = {
  id: 'i1',
  orderId: null,
  customerId: 'c1',
  customer: { companyName: '', firstName: 'Giulia', lastName: null },
  documentNumber: '7/2026',
  documentDate: '2026-03-07',
  sdiStatus: null,
  status: 'issued',
  amountCents: 3000,
  lines: [
    { id: 'b', position: 2, description: 'Focaccia', quantity: 1, grossCents: 1000 },
    { id: 'a', position: 1, description: 'Trofie', quantity: 2, grossCents: 2000 },
  ],
  totals: null,
};

const viewOf = (document: FiscalDocument, linked: DocumentOrder | null) =>
  documentView(
    { ...document, orderId: linked?.id ?? null, order: linked },
    { where: linked && 'Tavolo 4', paidWith: (methods) => methods.join() },
  );

it('shows a receipt with its order, and says when it is for a part of it', () => {
  expect(viewOf({ kind: 'receipt', receipt }, order)).toMatchObject({
    title: 'Scontrino 480-12',
    subtitle: expect.stringMatching(/^7 mar, \d\d:05 · Tavolo 4$/),
    linesTitle: 'Righe',
    rows: [{ label: 'di cui IVA 10%', amount: '€ 4,36' }],
    totalAmount: '€ 48,00',
    paymentText: 'Contanti',
    customer: { id: null, name: 'Giulia Parodi' },
  });
  const half = { ...receipt, amountCents: 2400, fiscalNumber: null };
  expect(viewOf({ kind: 'receipt', receipt: half }, order)).toMatchObject({
    title: 'Scontrino senza numero',
    linesTitle: 'Ordine collegato · Tavolo 4 · € 48,00',
    rows: [],
    totalAmount: '€ 24,00',
    paymentText: 'Incasso parziale dell’ordine',
  });
});

it('shows an invoice by itself', () => {
  expect(viewOf({ kind: 'invoice', invoice }, null)).toMatchObject({
    title: 'Fattura 7/2026',
    subtitle: '7 mar',
    lines: [{ name: 'Trofie' }, { name: 'Focaccia' }],
    rows: [],
    totalAmount: '€ 30,00',
    paymentText: 'Nessun incasso in cassa collegato',
    customer: { id: 'c1', name: 'Giulia' },
  });
});

it('reads a receipt whose order can’t be read', async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const house = openHouse();
  house.open('order');
  house.add('order', 'trofie', 'trofie-al-pesto');
  house.pay('order', 'p1');
  const read = (twists = {}, paymentId = 'p1') =>
    readDocument(executorAs(house.cloud, 'marta', twists), 'porto', { kind: 'receipt', paymentId });
  expect(await read()).toMatchObject({ orderId: 'order', order: { items: [{ name: 'Trofie al pesto' }] } });
  const cut = () => {
    throw new Error('cut');
  };
  expect(await read({ PosDocumentOrder: cut })).toMatchObject({ receipt: { id: 'p1' }, orderId: 'order', order: null });
  await expect(read({}, 'nobody')).rejects.toThrow();
});
