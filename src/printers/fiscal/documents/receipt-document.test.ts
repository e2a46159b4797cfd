import { describe, expect, it } from 'vitest';
import type { ReceiptWireLine } from '../../../domain/payments/allocation/receipt-line';
import type { ReceiptJobDocument } from '../../../domain/payments/receipt-job/payload';
import { buildReceiptDocument } from './receipt-document';

const line = (description: string, quantity: number, unitPriceCents: number | null, changes = {}): ReceiptWireLine => ({
  description,
  quantity,
  unitPriceCents,
  vatRate: 1000,
  grossCents: quantity * (unitPriceCents ?? 0),
  taxableCents: 0,
  vatCents: 0,
  sourceOrderItemId: null,
  ...changes,
});

const job = (lines: ReceiptWireLine[], changes: Partial<ReceiptJobDocument> = {}): ReceiptJobDocument => ({
  amountCents: 5000,
  method: 'debit',
  emitterFiscalId: null,
  customerFiscalId: null,
  lines,
  ...changes,
});

const printer = { vatMapping: new Map([[1000, 2]]), defaultVatRateCode: 3 as number | null };

it('turns a payment into the items, discounts and payment of this printer', () => {
  const water = { groupKey: 'acqua', groupRole: 'parent' };
  const { document } = buildReceiptDocument(
    job([
      line('Acqua', 1, 200, water),
      line('Sconto', 1, -150),
      line('Vino', 1, 900, { vatRate: 2200 }),
      line('Buono compleanno', 1, -100),
      line('Sconto', 1, -70, { vatRate: 2200 }),
      line('Acqua', 2, 200, water),
      line('Sconto', 1, -50),
      line('Pagamento parziale', 1, null, { grossCents: 1234 }),
    ]),
    printer,
  ) as { document: unknown };
  expect(document).toEqual({
    operator: '1',
    customerFiscalId: null,
    lotteryCode: null,
    items: [
      { description: 'Acqua', quantity: 3, unitPriceCents: 200, department: 2 },
      { description: 'Vino', quantity: 1, unitPriceCents: 900, department: 3 },
      { description: 'Pagamento parziale', quantity: 1, unitPriceCents: 1234, department: 2 },
    ],
    discounts: [
      {
        description: 'Sconto',
        amountCents: 270,
        parts: [
          { department: 2, amountCents: 200 },
          { department: 3, amountCents: 70 },
        ],
      },
      { description: 'Buono compleanno', amountCents: 100, parts: [{ department: 2, amountCents: 100 }] },
    ],
    payment: { kind: 'card', description: 'Bancomat', amountCents: 5000 },
  });
});

it('leaves the fiscal id out when there is a lottery code', () => {
  const customerFiscalId = { type: 'vatNumber', value: '01345600991' } as const;
  expect(buildReceiptDocument(job([], { customerFiscalId, lotteryCode: 'ABCD1234' }), printer)).toMatchObject({
    document: { customerFiscalId: null, lotteryCode: 'ABCD1234' },
  });
  expect(buildReceiptDocument(job([], { customerFiscalId, lotteryCode: '' }), printer)).toMatchObject({
    document: { customerFiscalId, lotteryCode: null },
  });
});

describe('says why it can’t', () => {
  it.each([
    { vatRate: 400, rate: '4%' },
    { vatRate: 550, rate: '5,50%' },
  ])('for a rate of $vatRate basis points without a department', ({ vatRate, rate }) => {
    expect(
      buildReceiptDocument(job([line('Pane', 1, 100, { vatRate })]), { ...printer, defaultVatRateCode: null }),
    ).toEqual({
      ok: false,
      reason: `L'aliquota ${rate} non ha un reparto su questa stampante, e non c'è un reparto di ripiego: si imposta da Dispositivi, sull'amministrazione.`,
    });
  });

  it('but not for one at which nothing was sold', () => {
    const free = line('Birra alla spina', 1, 0, { vatRate: 0 });
    expect(
      buildReceiptDocument(job([free, line('Media', 1, 550)]), { ...printer, defaultVatRateCode: null }),
    ).toMatchObject({ document: { items: [{ description: 'Media' }] } });
  });

  it.each(['cheque', 'toString'])('for the payment method %s', (method) => {
    expect(buildReceiptDocument(job([], { method }), printer)).toEqual({
      ok: false,
      reason: `Metodo di pagamento «${method}» sconosciuto: la cassa non sa con quale tipo chiudere lo scontrino.`,
    });
  });
});
