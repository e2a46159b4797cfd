import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PAID_HOLD_MS, type CheckoutEvent } from '../../domain/guest-display/display-events';
import { createDisplayStore } from './display-store';

const ORDER = { lines: [{ key: 'a', quantity: 1, name: 'Caffè', details: [], amountCents: 130 }] };
const due = (orderId: string): CheckoutEvent => ({ type: 'dueChanged', orderId, order: ORDER, dueCents: 130 });
const paid = (orderId: string) => ({ type: 'paid', orderId, totalCents: 130 }) as const;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function openDisplay() {
  const { fromRegister, ...display } = createDisplayStore();
  const seen = () => display.getSnapshot().state.kind;
  return { ...display, fromRegister, seen };
}

it('follows one guest after another', () => {
  const { fromRegister, seen } = openDisplay();
  const steps = [
    [due('first'), 'due'],
    [{ type: 'productTapped' }, 'due'],
    [{ type: 'checkoutClosed' }, 'idle'],
    [due('first'), 'due'],
    [paid('first'), 'paid'],
    // The checkout says its last words about what was just paid.
    [due('first'), 'paid'],
    [{ type: 'checkoutClosed' }, 'paid'],
    [due('second'), 'due'],
    [paid('second'), 'paid'],
    [{ type: 'productTapped' }, 'idle'],
  ] as const;
  for (const [event, kind] of steps) {
    fromRegister('till', event);
    expect([event.type, seen()]).toEqual([event.type, kind]);
  }
});

it('thanks each guest for half a minute', () => {
  const { fromRegister, seen } = openDisplay();
  fromRegister('till', paid('first'));
  vi.advanceTimersByTime(10_000);
  fromRegister('till', paid('second'));
  vi.advanceTimersByTime(PAID_HOLD_MS - 1);
  expect(seen()).toBe('paid');
  vi.advanceTimersByTime(1);
  expect(seen()).toBe('idle');
});

it('listens to the register that spoke last', () => {
  const { fromRegister, seen } = openDisplay();
  fromRegister('below', { type: 'productTapped' });
  fromRegister('above', { type: 'productTapped' });
  fromRegister('above', due('order'));
  fromRegister('below', { type: 'registerLeft' });
  expect(seen()).toBe('due');
  fromRegister('above', { type: 'registerLeft' });
  expect(seen()).toBe('idle');
});
