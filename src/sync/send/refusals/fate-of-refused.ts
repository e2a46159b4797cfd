import { isFiscalReportKind } from '../../../domain/commands/command-kinds';
import { fateOf, type Fate } from '../../../domain/commands/refusal-table';
import { CUSTOMER_RULES } from '../../refusals/customer-rules';
import { ORDER_RULES } from '../../refusals/order-rules';
import { PAYMENT_RULES } from '../../refusals/payment-rules';
import { CUSTOMER_DOCUMENTS } from '../customers/customer-documents';

/** What the tables say of a refused gesture; null for a rule that came after this version. */
export function fateOfRefused(kind: string, rule: string): Fate | null {
  if (isFiscalReportKind(kind)) return null;
  if (kind === 'recordPayment') return fateOf(PAYMENT_RULES, rule, kind);
  return Object.hasOwn(CUSTOMER_DOCUMENTS, kind) ? fateOf(CUSTOMER_RULES, rule, kind) : fateOf(ORDER_RULES, rule, kind);
}
