import { expect, it, vi } from 'vitest';
import type { Fault } from '../../../dev/cloud/faults';
import { log } from '../../platform/log';
import { readOrder } from '../../store/orders/work-order';
import { orderPaymentHistory } from '../../store/payments/payment-history';
import { openCheckout } from '../services/checkout-fixture';
import { Checkout } from '../dialog/checkout';
import { spendGiftCard } from './spend-gift-card';

/** A bill of 20 euros that is paid with a card of 50. */
async function openBill() {
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'warn').mockReturnValue();
  vi.spyOn(log, 'error').mockReturnValue();
  const till = await openCheckout();
  const { db, cloud, services, sender } = till;
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 2000);
  await till.send();
  const onClose = vi.fn();
  const register = { onClose, onChanged: vi.fn(), onPrebillDiscard: vi.fn() };
  const checkout = new Checkout({ orderId, quick: null }, { db, locationId: 'porto', services, ...register });
  checkout.showDocument();
  checkout.editGiftCard({ isChosen: true, code: 'rega-0000-0001' });
  return {
    ...till,
    orderId,
    checkout,
    onClose,
    pay: (cents: number) => checkout.payByGiftCard(sender, checkout.view(), cents),
    balance: () => cloud.state.giftCards.get('REGA00000001')!.balanceCents,
    /** What the till still asks for. */
    dueCents: () => checkout.view().bill.remainingCents,
    status: () => readOrder(db, orderId)!.status,
  };
}

type Step = [Fault['kind'] & ('cut' | 'lost'), operation: string];

it.each<{ goes: string; wrong: Step[]; balance: number; due: number; ends: object }>([
  { goes: 'well', wrong: [], balance: 3000, due: 0, ends: { closes: true } },
  {
    goes: 'well but unheard',
    wrong: [
      ['lost', 'PosPayWithGiftCard'],
      ['cut', 'PosPayWithGiftCard'],
    ],
    balance: 3000,
    due: 0,
    ends: { closes: true },
  },
  {
    goes: 'well, and then the line is cut',
    wrong: [['cut', 'PosOrder']],
    balance: 3000,
    due: 0,
    ends: { closes: true },
  },
  {
    goes: 'well at the second try',
    wrong: [['lost', 'PosPayWithGiftCard']],
    balance: 3000,
    due: 0,
    ends: { closes: true },
  },
  {
    goes: 'nowhere',
    wrong: [
      ['cut', 'PosPayWithGiftCard'],
      ['cut', 'PosPayWithGiftCard'],
    ],
    balance: 5000,
    due: 2000,
    ends: { closes: false, stage: 'document', says: expect.stringMatching('Senza connessione') },
  },
  {
    goes: 'nobody knows where',
    wrong: [
      ['lost', 'PosPayWithGiftCard'],
      ['cut', 'PosPayWithGiftCard'],
      ['cut', 'PosOrder'],
    ],
    balance: 3000,
    due: 2000,
    ends: { closes: false, stage: 'stopped' },
  },
])('takes the money off a gift card once when the payment goes $goes', async ({ wrong, balance, due, ends }) => {
  const bill = await openBill();
  for (const [kind, operation] of wrong) bill.faults.next({ kind }, operation);
  const answers = Promise.all([bill.pay(2000), bill.pay(2000)]);
  expect(bill.checkout.getState().stage.kind).toBe('gift_card');
  await answers;
  const { stage, errorText } = bill.checkout.getState();
  expect([bill.balance(), bill.dueCents()]).toEqual([balance, due]);
  expect({ closes: bill.onClose.mock.calls.length === 1, stage: stage.kind, says: errorText }).toMatchObject(ends);
  expect(bill.status()).toBe(due === 0 ? 'closed' : 'open');
});

it('takes it once, too, from a guest who pays again after nobody knew', async () => {
  const bill = await openBill();
  bill.faults.next({ kind: 'lost' }, 'PosPayWithGiftCard');
  for (const operation of ['PosPayWithGiftCard', 'PosOrder']) bill.faults.next({ kind: 'cut' }, operation);
  await bill.pay(2000);
  expect(bill.checkout.getState().stage.kind).toBe('stopped');
  bill.checkout.backToMethod();
  await bill.pay(2000);
  expect([bill.balance(), bill.dueCents(), bill.status()]).toEqual([3000, 0, 'closed']);
});

it('leaves the rest of a bill to be paid otherwise', async () => {
  const bill = await openBill();
  await bill.pay(500);
  expect([bill.dueCents(), bill.status()]).toEqual([1500, 'open']);
});

it.each<{ second: string; wrong: Step[1]; times: number; outcome: object; due: number }>([
  { second: 'pays, and nobody can read the order', wrong: 'PosOrder', times: 1, outcome: { kind: 'paid' }, due: 1000 },
  { second: 'never arrives', wrong: 'PosPayWithGiftCard', times: 2, outcome: { kind: 'refused' }, due: 1500 },
])('counts the first of two cards once when the second $second', async ({ wrong, times, outcome, due }) => {
  const bill = await openBill();
  const { db, orderId, sender, faults } = bill;
  const input = { locationId: 'porto', orderId, code: 'REGA00000001', amountCents: 500 };
  faults.next({ kind: 'cut' }, 'PosOneOrderPayments');
  expect(await spendGiftCard(db, sender, input)).toEqual({ kind: 'paid' });
  for (let cut = 0; cut < times; cut++) faults.next({ kind: 'cut' }, wrong);
  expect(await spendGiftCard(db, sender, input)).toMatchObject(outcome);
  expect([bill.dueCents(), bill.balance()]).toEqual([due, 3000 + due]);
  const listed = orderPaymentHistory(db, orderId).map(({ amountCents }) => amountCents);
  expect(listed).toEqual(due === 1000 ? [500, 500] : [500]);
});

it('reads the card again after a payment that failed', async () => {
  const bill = await openBill();
  bill.faults.next(
    { kind: 'refused', code: 'GIFT_CARD_INVALID', rule: 'gift_card_amount_invalid' },
    'PosPayWithGiftCard',
  );
  await bill.pay(2000);
  expect(bill.checkout.getState()).toMatchObject({
    stage: { kind: 'document' },
    giftCard: { isChosen: true, failures: 1 },
  });
});

it('leaves nobody waiting for a payment that can’t be written down', async () => {
  const bill = await openBill();
  bill.faults.next({ kind: 'cut' }, 'PosOrder');
  bill.db.exec(`CREATE TRIGGER full BEFORE INSERT ON local_payment BEGIN SELECT RAISE(ABORT, 'full'); END`);
  await bill.pay(2000);
  expect(bill.checkout.getState().stage.kind).toBe('stopped');
});
