import { expect, it } from 'vitest';
import { documentActions } from './document-actions';
import { invoiceBadge, receiptBadge } from './document-badges';
import { documentOrderLines, linesCardTitle } from './document-order-lines';
import { receiptNumberLabel, receiptVoidState, VOID_NEEDS_NETWORK } from './receipt-void';

it('tells how a document stands by what weighs most', () => {
  expect(receiptBadge({ status: 'failed', voidedAt: '2026-03-07T20:00:00.000Z' }).label).toBe('Annullato');
  expect(receiptBadge({ status: 'discarded', voidedAt: null }).label).toBe('In attesa');
  const labelOf = (status: string, sdiStatus: string | null) => invoiceBadge({ status, sdiStatus }).label;
  expect(labelOf('voided', 'delivered')).toBe('Stornata');
  expect(labelOf('issued', 'refused')).toBe('Scartata');
  expect(labelOf('issued', 'transmitted')).toBe('Emessa');
  expect(labelOf('issued', null)).toBe('Emessa');
});

const receipt = { provider: 'physical_printer', voidedAt: null, voidRequested: false };
const at = '2026-03-07T20:00:00.000Z';

it.each([
  [{ ...receipt, provider: 'acube_smart_receipt', voidedAt: at }, true, true, { kind: 'none' }],
  [{ ...receipt, voidedAt: at, voidRequested: true }, false, false, { kind: 'voided' }],
  [{ ...receipt, voidRequested: true }, false, true, { kind: 'requested' }],
  [receipt, false, true, { kind: 'none' }],
  [receipt, true, true, { kind: 'can-void' }],
  [receipt, true, false, { kind: 'blocked', reason: VOID_NEEDS_NETWORK }],
])('%o, permitted %s, online %s: %o', (of, permitted, online, state) => {
  expect(receiptVoidState(of, { permitted, online })).toEqual(state);
});

it('writes a receipt’s number as the printer does, and none without the number itself', () => {
  expect([receiptNumberLabel('12', '345'), receiptNumberLabel('', '345'), receiptNumberLabel('12', '')]).toEqual([
    '12-345',
    '345',
    null,
  ]);
});

it('offers what can be done with a document from here', () => {
  const facts = { kind: 'receipt', orderId: 'o1', hasTill: true, canWrite: true, orderIsLocal: true } as const;
  expect(documentActions(facts)).toEqual({ receipts: true, reopen: 'enabled' });
  expect(documentActions({ ...facts, orderIsLocal: false })).toMatchObject({ receipts: true, reopen: 'disabled' });
  expect(documentActions({ ...facts, canWrite: false })).toEqual({ receipts: true, reopen: 'hidden' });
  expect(documentActions({ ...facts, kind: 'invoice' })).toEqual({ receipts: false, reopen: 'enabled' });
  const nothing = { receipts: false, reopen: 'hidden' };
  expect(documentActions({ ...facts, orderId: null })).toEqual(nothing);
  expect(documentActions({ ...facts, hasTill: false })).toEqual(nothing);
});

it('lists what was sold, and all discounts as one at the end', () => {
  const sold = (id: string, given: object = {}) => ({
    id,
    type: 'standard',
    status: 'fired',
    name: id,
    quantity: 1,
    lineTotalCents: 900,
    modifiers: [],
    ...given,
  });
  const lines = documentOrderLines([
    sold('sconto', { type: 'discount', lineTotalCents: -200 }),
    sold('coperto', { type: 'cover', quantity: 0 }),
    sold('Secondi', { type: 'course' }),
    sold('tolto', { status: 'deleted' }),
    sold('senza aglio', { parentOrderItemId: 'trofie' }),
    sold('trofie', { quantity: 2, modifiers: [{ name: 'senza aglio' }], note: 'al dente' }),
    sold('acqua', { note: '' }),
    sold('sconto 2', { type: 'discount', lineTotalCents: -300 }),
  ]);
  expect(lines.map(({ qty, name, details, amountCents }) => [qty, name, details, amountCents])).toEqual([
    ['2', 'trofie', ['senza aglio', 'al dente'], 900],
    ['1', 'acqua', [], 900],
    ['', 'Sconto', [], -500],
  ]);
  const part = { covers: false, where: 'Tavolo 4', orderTotal: '€ 48,00' };
  expect(linesCardTitle(part)).toBe('Ordine collegato · Tavolo 4 · € 48,00');
  expect(linesCardTitle({ ...part, where: null })).toBe('Ordine collegato · € 48,00');
});
