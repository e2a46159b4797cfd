import { expect, it } from 'vitest';
import { receiptCommands, voidCommand } from './document-commands';

it('writes each command in the printer’s columns', () => {
  const receipt = {
    operator: '1',
    customerFiscalId: { type: 'vatNumber', value: '01345600991' } as const,
    lotteryCode: null,
    items: [{ description: 'Acqua', quantity: 2, unitPriceCents: 150, department: 1 }],
    discounts: [{ description: 'Sconto', amountCents: 100, parts: [{ department: null, amountCents: 100 }] }],
    payment: { kind: 'cash', description: 'Contanti', amountCents: 1250 } as const,
  };
  expect(receiptCommands(receipt)).toEqual([
    '3301100000200000105Acqua00000015000',
    '3301300000000000106Sconto00000010000',
    '3010B1101345600991',
    '3007010008Contanti000001250',
  ]);
  const voided = { zRepNumber: '0012', fiscalNumber: '0034', fiscalDate: '05032026', printerSerialNumber: 'x' };
  expect(voidCommand(voided, 'check')).toBe('7101A001200340503268');
});
