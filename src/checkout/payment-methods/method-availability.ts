import { PAYMENT_METHOD_LABELS } from '../../domain/payments/payment-method-labels';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import { cardRoute, isTerminalMethod, type CardSetup } from './card-route';

export interface MethodOffer {
  method: PaymentMethod;
  label: string;
  /** Why it can't be chosen. */
  reason: string | null;
}

export function methodAvailability(methods: readonly PaymentMethod[], setup: CardSetup): MethodOffer[] {
  const route = cardRoute(setup);
  const cardReason = route.kind === 'blocked' ? route.reason : null;
  return methods.map((method) => ({
    method,
    label: PAYMENT_METHOD_LABELS[method],
    reason: isTerminalMethod(method) ? cardReason : null,
  }));
}
