import { GraphqlRequestError, serverAnswered } from '../../api/graphql-executor';
import { counted } from '../../domain/counted';
import { isRecord, type JsonObject } from '../../domain/json';
import { closeMissingOfDetails, closeMissingText } from '../../domain/works/close-missing';
import { uomDecimalsText } from '../../domain/works/quantities';
import { DISK_TEXT, DiskError } from '../../store/db/disk-error';
import { workRuleText } from './work-rule-text';

export const PERMISSION_DENIED_TEXT = 'Non hai il permesso per farlo. Chiedi all’ufficio.';
export const NETWORK_ERROR_TEXT = 'Controlla la connessione e riprova.';
export const SERVER_REFUSED_TEXT = 'Il server ha rifiutato la richiesta. Ricarica e riprova.';
const CUSTOMER_GONE_TEXT = 'Questo cliente non esiste più in questa sede. Riapri la scelta del cliente.';
const DELETE_BLOCKED_TEXTS = new Map<unknown, string>([
  ['not_archived', 'Archivialo prima di eliminarlo.'],
  ['in_use', 'Non si può eliminare: qualche mansione lo usa ancora. Resta archiviato.'],
]);

const CODES_WITH_WORK_RULE = ['WORK_VALIDATION_ERROR', 'STOCK_VALIDATION_ERROR', 'CUSTOMER_INVALID'];

export function workErrorRule(error: unknown): string | undefined {
  if (!(error instanceof GraphqlRequestError) || !CODES_WITH_WORK_RULE.includes(error.code ?? '')) return undefined;
  const rule = error.extensions?.rule;
  return typeof rule === 'string' ? rule : undefined;
}

export const isAlreadyInvoiced = (error: unknown): boolean => workErrorRule(error) === 'work_already_invoiced';

/** Whatever else went wrong has never left the device, or is the cloud's own word. */
export const isNetworkFailure = (error: unknown): boolean => !serverAnswered(error) && !(error instanceof DiskError);

/** Whoever may see only their own customers is refused one that is gone, instead of being told so. */
export function isCustomerNotFound(error: unknown): boolean {
  if (!(error instanceof GraphqlRequestError)) return false;
  return error.code === 'PERMISSION_DENIED'
    ? error.extensions?.permission === 'workSelf.customerRead [customerId]'
    : /customer not found/i.test(error.message);
}

const countOf = (list: unknown) => (Array.isArray(list) ? list.length : 0);
const ifAny = (count: number, one: string, many: string) => (count === 0 ? [] : [counted(count, one, many)]);

/** Rules whose refusal says more than its name. */
const DETAILED: Partial<Record<string, (details: JsonObject) => string | null>> = {
  invalid_quantity: ({ maxDecimals }) => (typeof maxDecimals === 'number' ? uomDecimalsText(maxDecimals) : null),
  work_close_incomplete(details) {
    const missing = closeMissingText(closeMissingOfDetails(details));
    return missing && `${missing}: completa e premi di nuovo «Fatto».`;
  },
  work_checklist_incomplete({ missingFieldIds, missingAssetIds, unsignedAssetIds }) {
    const unsigned = countOf(unsignedAssetIds);
    const parts = [
      ...ifAny(countOf(missingFieldIds), 'risposta obbligatoria', 'risposte obbligatorie'),
      ...ifAny(countOf(missingAssetIds) - unsigned, 'bene da scansionare', 'beni da scansionare'),
      ...ifAny(
        unsigned,
        'firma per un bene già letto (si compila dal web)',
        'firme per beni già letti (si compilano dal web)',
      ),
    ];
    const verb = parts.length === 1 && parts[0]!.startsWith('1 ') ? 'Manca' : 'Mancano';
    return parts.length > 0 ? `${verb} ${parts.join(' e ')}: completa e segna di nuovo come fatto.` : null;
  },
};

/** One sentence for whatever went wrong with a request about works, customers or documents. */
export function workErrorText(error: unknown): string {
  const rule = workErrorRule(error);
  if (rule !== undefined) {
    const details = (error as GraphqlRequestError).extensions?.details;
    const text = (isRecord(details) && DETAILED[rule]?.(details)) || workRuleText(rule);
    if (text) return text;
  }
  if (isCustomerNotFound(error)) return CUSTOMER_GONE_TEXT;
  if (error instanceof DiskError) return DISK_TEXT;
  if (isNetworkFailure(error)) return NETWORK_ERROR_TEXT;
  const { code, extensions } = error as GraphqlRequestError;
  if (code === 'PERMISSION_DENIED') return PERMISSION_DENIED_TEXT;
  return (code === 'DELETE_BLOCKED' && DELETE_BLOCKED_TEXTS.get(extensions?.rule)) || SERVER_REFUSED_TEXT;
}
