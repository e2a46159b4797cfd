import { GraphqlRequestError } from '../../api/graphql-executor';
import { isNetworkFailure, workErrorText } from './work-error-text';

const RULE_TEXTS = new Map<unknown, string>([
  ['customer_is_lite', 'Questo cliente non ha ancora i dati fiscali: completali dal gestionale prima di fatturare.'],
  ['deferred_already_invoiced', 'Uno di questi ordini è già stato fatturato. Aggiorna l’elenco e riprova.'],
  [
    'deferred_payment_not_invoice_to_follow',
    'Uno di questi ordini non è «fattura a seguire»: non si può fatturare da qui.',
  ],
  [
    'deferred_zero_rate_without_natura',
    'Un ordine ha IVA allo 0% senza la natura: chiedi all’ufficio di completarla dal gestionale.',
  ],
  ['work_invoice_selection_empty', 'Nessun ordine selezionato.'],
  ['work_invoice_multiple_customers', 'La selezione riguarda più di un cliente.'],
  ['work_invoice_through_in_future', 'La data è nel futuro: ciò che non è ancora maturato non si fattura.'],
  ['work_invoice_through_invalid', 'La data non è valida.'],
]);

const CODES_WITH_INVOICING_RULE = ['WORK_INVOICE_VALIDATION_ERROR', 'INVOICE_SEARCH_VALIDATION_ERROR'];

/** Why a customer can't be invoiced, by the rule that the cloud names. */
export const blockedRuleText = (rule: string): string =>
  RULE_TEXTS.get(rule) ?? 'Non si può fatturare ora: chiedi all’ufficio.';

export const documentsErrorTitle = (failure: unknown): string =>
  isNetworkFailure(failure) ? 'Serve la rete' : 'Non riesco a leggere i documenti';

/** One sentence for whatever went wrong with a request about receipts and invoices. */
export function documentErrorText(failure: unknown): string {
  if (failure instanceof GraphqlRequestError) {
    const { code = '', extensions } = failure;
    if (code === 'FISCAL_PROVIDER_NOT_CONFIGURED') {
      return 'La fatturazione elettronica non è configurata per questa sede: chiedi all’ufficio.';
    }
    const ruleText = CODES_WITH_INVOICING_RULE.includes(code) && RULE_TEXTS.get(extensions?.rule);
    if (ruleText) return ruleText;
  }
  return workErrorText(failure);
}
