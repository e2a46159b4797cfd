import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setCheckoutPrinting, type CheckoutPrinting } from '../../../checkout/services/checkout-printing';
import type { PrintAnswer } from '../../../print/sheets/copy-printing';
import { openTillDb } from '../../../store/db/open-till';
import { addItem, addOrder } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { PREBILL_REPEAT_GUARD_MS } from '../../actions/press-lock';
import { openRegister } from '../register-fixture';
import { askPrebillDiscard, confirmPrebillDiscard, runPrebill } from './prebill';

const manager = vi.hoisted(() => ({ says: null as string | null }));
vi.mock('../../../accounts/authorize/authorize', () => ({ authorize: () => Promise.resolve(manager.says) }));

let answer: PrintAnswer;
let printed: number;
beforeEach(() => {
  vi.useFakeTimers();
  answer = { status: 'queued', printerId: 'printer' };
  printed = 0;
  const printCopy = () => {
    if (answer.status === 'queued') printed += 1;
    return answer;
  };
  setCheckoutPrinting({ printCopy } as Partial<CheckoutPrinting> as CheckoutPrinting);
});
afterEach(() => {
  setCheckoutPrinting(null);
  vi.useRealTimers();
});

function registerAtTable() {
  const db = openTillDb(':memory:');
  addOrder(db, 'order');
  addItem(db, 'order', 'dish');
  const register = openRegister('order', db);
  register.page.comeToFront();
  return register;
}

it('prints one pre-bill for hasty taps, and tries a failed one again at once', async () => {
  const { page } = registerAtTable();
  answer = { status: 'skipped', reason: 'manca la stampante' };
  await runPrebill(page, 'print');
  expect(page.state.explained).toEqual({
    title: 'Preconto',
    body: 'Il preconto non è stato stampato: manca la stampante.',
  });
  answer = { status: 'queued', printerId: 'printer' };
  for (const waitMs of [0, 100, PREBILL_REPEAT_GUARD_MS]) {
    vi.advanceTimersByTime(waitMs);
    await runPrebill(page, 'print');
  }
  expect(printed).toBe(2);
});

it('gives an order up with its pre-bill when a manager says so', async () => {
  const { page, happened } = registerAtTable();
  await runPrebill(page, 'discard');
  expect([printed, happened]).toEqual([0, []]);
  manager.says = 'manager';
  await runPrebill(page, 'discard');
  expect([printed, happened]).toEqual([1, ['to floor']]);
});

it('asks again before it gives up an order on which more was ordered since', async () => {
  const { page, db } = registerAtTable();
  manager.says = 'manager';
  const shown = () => (page.state.dialog?.kind === 'prebillDiscard' ? page.state.dialog : null);
  askPrebillDiscard(page);
  const seen = shown()!;
  addItem(db, 'order', 'champagne', { unitPriceCents: 5400 });
  confirmPrebillDiscard(page, seen.lines);
  expect([shown()!.totalCents - seen.totalCents, printed]).toEqual([5400, 0]);
  confirmPrebillDiscard(page, shown()!.lines);
  await vi.waitFor(() => expect([shown(), printed, readOrder(db, 'order')!.status]).toEqual([null, 1, 'discarded']));
});
