import type { GraphqlExecutor, GraphqlRequestError } from '../../api/graphql-executor';
import { LookupCompanyByVatNumberDocument, type ServerCompany } from '../../api/operations/customers/customers';
import { log } from '../../platform/log';
import { normalizeVatValue } from '../../store/customers/customer-fields';
import { isNetworkFailure } from '../../sync/refusals/work-error-text';

interface Lookup {
  vatNumber: string | null;
  loading: boolean;
}

export function companyLookupBlockedReason({ vatNumber, loading }: Lookup): string | undefined {
  if (loading) return 'Sto già recuperando i dati: aspetta la risposta.';
  if (normalizeVatValue(vatNumber) !== null) return undefined;
  return 'Scrivi prima la partita IVA: i dati si recuperano da quella.';
}

const COMPANY_NOT_FOUND_TEXT = 'Nessuna azienda trovata con questa partita IVA.';

const RULE_TEXTS = new Map<unknown, string>([
  ['vat_number_invalid', 'Questa partita IVA non è valida: controlla le cifre.'],
  ['company_not_found', COMPANY_NOT_FOUND_TEXT],
  [
    'company_lookup_unavailable',
    'Il servizio che recupera i dati delle aziende adesso non risponde: riprova fra poco, oppure compila i campi a mano.',
  ],
]);

export function companyLookupErrorMessage(error: unknown): string {
  if (isNetworkFailure(error)) {
    return 'Per recuperare i dati serve la connessione, e la cassa non raggiunge il server. Riprova quando è in linea, oppure compila i campi a mano.';
  }
  const { code, extensions } = error as GraphqlRequestError;
  if (code === 'PERMISSION_DENIED') {
    return 'Non hai il permesso di recuperare i dati di un’azienda: serve chi può modificare i clienti.';
  }
  const text = code === 'COMPANY_LOOKUP_FAILED' && RULE_TEXTS.get(extensions?.rule);
  return text || 'Non è stato possibile recuperare i dati dell’azienda: riprova, oppure compila i campi a mano.';
}

/** What the register of companies says, or why it says nothing. */
export async function lookUpCompany(
  executor: GraphqlExecutor,
  locationId: string,
  vatNumber: string,
): Promise<{ company: ServerCompany } | { text: string }> {
  try {
    const answer = await executor.execute(LookupCompanyByVatNumberDocument, { locationId, vatNumber });
    const company = answer.lookupCompanyByVatNumber;
    if (company === null) return { text: COMPANY_NOT_FOUND_TEXT };
    log.info('clienti: dati azienda recuperati per partita IVA');
    return { company };
  } catch (error) {
    log.warn('clienti: dati azienda non recuperati', error);
    return { text: companyLookupErrorMessage(error) };
  }
}
