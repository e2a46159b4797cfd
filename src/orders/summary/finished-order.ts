import type { OrderStatus } from '../../api/schema-enums';

export const isFinishedStatus = (status: string): status is 'canceled' | 'closed' =>
  status === 'closed' || status === 'canceled';

interface OrderPayments {
  status: OrderStatus;
  /** How the payments that came in were made; null until they are read. */
  methods: readonly string[] | null;
  /** They couldn't be read. */
  failed: boolean;
}

export function summaryPaymentText({ status, methods, failed }: OrderPayments): string {
  if (status === 'canceled') return 'Nessun pagamento';
  if (failed) return 'Pagamento: serve la rete';
  if (methods === null) return 'Carico il pagamento…';
  if (methods.length === 0) return 'Nessun pagamento registrato';
  return `Pagato con ${[...new Set(methods)].join(' e ').toLowerCase()}`;
}
