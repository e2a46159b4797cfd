import type { OrderStatus } from '../../api/schema-enums';
import type { LocalDb } from '../../store/local-db';
import { collectedCentsOf } from '../../store/payments/collected-money';

type FinishedStatus = 'canceled' | 'closed';

export const isFinishedStatus = (status: string): status is FinishedStatus =>
  status === 'closed' || status === 'canceled';

/** The status as far as money goes: an order can be canceled after somebody has paid, and that money is still here. */
export const moneyStatusOf = (db: LocalDb, orderId: string, status: FinishedStatus): FinishedStatus =>
  collectedCentsOf(db, orderId) > 0 ? 'closed' : status;

/** Nothing was paid on a canceled order, so it has no receipts. */
export const summaryActions = (status: FinishedStatus, mayReopen: boolean) => ({
  reopen: mayReopen,
  receipts: status === 'closed',
});

export const SUMMARY_BADGES = {
  closed: { label: 'Chiuso', tone: 'success' },
  canceled: { label: 'Annullato', tone: 'neutral' },
} as const;

export const SUMMARY_TOTAL_LABELS = { closed: 'Totale', canceled: 'Totale (non incassato)' } as const;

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
