import type { PaymentMethod } from '../../../../src/api/schema-enums';
import type { EmissionType, PaymentMode } from '../../../../src/domain/payments/payment-vocabulary';
import type { PaymentRule } from '../../../../src/sync/refusals/payment-rules';
import { refusal } from '../../refusal';
import type { OfOrder } from '../order';

export interface RecordPayment extends OfOrder {
  method: PaymentMethod;
  mode: PaymentMode;
  emissionType: EmissionType;
  idempotencyKey: string;
  customerId?: string | null;
  terminalId?: string | null;
  id?: string | null;
  chargedAmountCents?: number | null;
  amountCents?: number | null;
  splitParts?: number | null;
  partsCovered?: number | null;
  items?: { orderItemId: string; quantity: number }[] | null;
  deliveryNote?: boolean | null;
  lotteryCode?: string | null;
}

export const refusePayment = (rule: PaymentRule) => refusal('PAYMENTS_VALIDATION_ERROR', rule);
