import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { redeemMealVoucher, undoMealVoucher } from './meal-voucher';
import { mealVoucherNotice } from './meal-voucher-notice';

it('uses a voucher up once, tells when, and takes it back', async () => {
  vi.spyOn(log, 'info').mockReturnValue();
  const { sender, faults } = openTillWithCloud();
  const scan = async (code: string) =>
    mealVoucherNotice(await redeemMealVoucher(sender, { locationId: 'porto', code, terminalId: 'porto-cassa-1' }));

  faults.next({ kind: 'lost' }, 'PosRedeemMealVoucher');
  expect((await scan('pranz 0000 001')).detail).toMatch('se risulta già usato');
  expect((await scan('PRANZ0000001')).title).toBe('Buono pasto valido');
  expect((await scan('PRANZ0000001')).detail).toMatch(/^Usato il \d\d\/\d\d alle \d\d:\d\d, alla Cassa sala\.$/);
  expect((await scan('PRANZ0000002')).detail).toBe('Valeva fino al 31/12/2025.');
  expect((await scan('REGA00000001')).title).toBe('Questa è una gift card');
  expect((await scan('PRANZ9999999')).title).toBe('Buono non riconosciuto');

  const used = await redeemMealVoucher(sender, { locationId: 'porto', code: 'PRANZ0000003', terminalId: null });
  expect(mealVoucherNotice(used).detail).toBe('Buono pranzo Porto: buono 3 di 10');
  if (used.kind !== 'valid') throw new Error(used.kind);
  const undo = () => undoMealVoucher(sender, { locationId: 'porto', redemptionId: used.redemptionId });
  for (let answer = 0; answer < 2; answer++) faults.next({ kind: 'lost' }, 'PosReverseMealVoucher');
  await expect(undo()).rejects.toThrow('no answer');
  await undo();
  expect((await scan('PRANZ0000003')).title).toBe('Buono pasto valido');
});

it.each([
  [{ kind: 'used', usedAt: 'ieri', terminalName: null }, 'Questo buono è già stato usato.'],
  [{ kind: 'used', usedAt: null, terminalName: 'Cassa bar' }, 'Questo buono è già stato usato, alla Cassa bar.'],
  [{ kind: 'expired', expiresAt: '2026-03-31T22:00:00.000Z' }, 'Valeva fino al 31/03/2026.'],
  [{ kind: 'expired', expiresAt: null }, 'Non si può più usare.'],
] as const)('says of %j: %s', (outcome, detail) => {
  expect(mealVoucherNotice(outcome).detail).toBe(detail);
});
