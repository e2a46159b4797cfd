import { formatCents } from '../../domain/money/cents';
import type { RecordPaymentRule } from '../../domain/payments/checkout/record-payment-input';
import { INPUT_RULE_TEXT } from './record-request';
import type { TillSubmission } from './till-plan';

export interface PrimaryButtonFacts {
  submission: TillSubmission['kind'];
  amountCents: number;
  /** Part of the bill was collected before. */
  alreadyPaid: boolean;
  /** The checkout services; null on a till that has none. */
  services: object | null;
  outlookBlocked: string | null;
  invoiceBlockReason: string | null;
  invoiceToFollowReason: string | null;
  methodReason: string | null;
  lotteryReason: string | null;
  formRule: RecordPaymentRule | null;
}

export const formRuleReason = (rule: RecordPaymentRule | null): string | null =>
  rule && `Non si può ancora incassare: ${INPUT_RULE_TEXT[rule]}.`;

const NO_SERVICES_REASON =
  'Questa cassa non ha ancora il registro degli incassi: per incassare usa la cassa web sullo stesso ordine.';

/** What the checkout's main button says, and the first reason for which it is off. */
export function primaryButton(facts: PrimaryButtonFacts): { label: string; reason: string | null } {
  const noServices = facts.services ? null : NO_SERVICES_REASON;
  if (facts.submission === 'print') return { label: 'Stampa', reason: noServices };
  return {
    label: `${facts.alreadyPaid ? 'Da incassare' : 'Totale'} ${formatCents(facts.amountCents)}`,
    reason:
      noServices ??
      facts.outlookBlocked ??
      facts.invoiceBlockReason ??
      facts.invoiceToFollowReason ??
      facts.methodReason ??
      facts.lotteryReason ??
      formRuleReason(facts.formRule),
  };
}
