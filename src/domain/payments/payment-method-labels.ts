import type { PaymentMethod } from './payment-vocabulary';

export const PAYMENT_METHOD_LABELS: Record<PaymentMethod, string> = {
  cash: 'Contanti',
  card: 'Carta di credito',
  debit: 'Bancomat',
  gateway: 'Pagamento online',
  checks: 'Assegno',
  bankTransfer: 'Bonifico',
  voucher: 'Buono',
  fatturaASeguire: 'Fattura a seguire',
  giftCard: 'Gift card',
};
