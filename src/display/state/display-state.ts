import type { DisplayNews, DisplayOrder } from '../../domain/guest-display/display-events';

/** What the guests see. */
export type CustomerDisplayState =
  | { kind: 'idle' }
  | { kind: 'due'; order: DisplayOrder; dueCents: number }
  | { kind: 'paid'; orderId: string; totalCents: number };

export type CustomerDisplayEvent = DisplayNews | { type: 'paidWasSeen' };

export const IDLE: CustomerDisplayState = { kind: 'idle' };

/** Answers the very same state when nothing changes. */
export function reduceDisplay(state: CustomerDisplayState, event: CustomerDisplayEvent): CustomerDisplayState {
  switch (event.type) {
    case 'dueChanged': {
      const { orderId, order, dueCents } = event;
      return state.kind === 'paid' && state.orderId === orderId ? state : { kind: 'due', order, dueCents };
    }
    case 'paid':
      return { kind: 'paid', orderId: event.orderId, totalCents: event.totalCents };
    case 'checkoutClosed':
    case 'registerLeft':
      return state.kind === 'due' ? IDLE : state;
    case 'productTapped':
    case 'paidWasSeen':
      return state.kind === 'paid' ? IDLE : state;
  }
}
