import { PAID_HOLD_MS, type DisplayNews, type DisplayOrder } from '../../domain/guest-display/display-events';

/** What the guests see. */
export type CustomerDisplayState =
  | { kind: 'idle' }
  | { kind: 'due'; order: DisplayOrder; dueCents: number }
  | { kind: 'paid'; orderId: string; totalCents: number; since: number };

export type CustomerDisplayEvent = DisplayNews | { type: 'tick'; now: number };

export const IDLE: CustomerDisplayState = { kind: 'idle' };

/** Answers the very same state when nothing changes. */
export function reduceDisplay(state: CustomerDisplayState, event: CustomerDisplayEvent): CustomerDisplayState {
  switch (event.type) {
    case 'dueChanged': {
      const { orderId, order, dueCents } = event;
      return state.kind === 'paid' && state.orderId === orderId ? state : { kind: 'due', order, dueCents };
    }
    case 'paid':
      return { kind: 'paid', orderId: event.orderId, totalCents: event.totalCents, since: event.at };
    case 'checkoutClosed':
    case 'registerLeft':
      return state.kind === 'due' ? IDLE : state;
    case 'productTapped':
      return state.kind === 'paid' ? IDLE : state;
    case 'tick':
      return state.kind === 'paid' && event.now - state.since >= PAID_HOLD_MS ? IDLE : state;
  }
}
