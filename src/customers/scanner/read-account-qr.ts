import { GraphqlRequestError, type GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosCustomerFromAccountQrDocument,
  type CustomerFromAccountQrAnswer,
} from '../../api/operations/customers/customers';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { tillInstant } from '../../store/till-time';
import { refreshServerCopy, writeServerCopies } from '../saving/server-copies';

export const ACCOUNT_QR_OFFLINE_TEXT =
  'Senza connessione la tessera non si legge: riprova quando la cassa torna in linea.';
export const ACCOUNT_QR_TIMEOUT_TEXT =
  'Il server non ha risposto in tempo: riprova a leggere la tessera (rileggerla è sicuro).';

const REFUSALS = new Map<string | null, string>([
  [
    'account_qr_invalid',
    'Il codice è scaduto o è già stato usato: chiedi al cliente di premere «Genera nuovo» sul telefono.',
  ],
  ['account_qr_name_missing', 'L’account di questo cliente non ha ancora il nome: deve aggiungerlo dal suo account.'],
  ['account_qr_guest_card', 'Questa è una scheda senza dati veri: scegli o crea un cliente vero.'],
  ['two_accounts', 'Questa scheda è già collegata a un altro account.'],
  [
    'fiscal_identity_differs',
    'Le due schede hanno partita IVA o codice fiscale diversi: correggi una delle due e riprova.',
  ],
  ['merge_keep_archived', 'Questa scheda è archiviata: riattivala prima di unirla.'],
  ['account_qr_card_archived', 'Questa scheda è archiviata: riattivala prima di usare il codice.'],
  ['customer_merge_busy', 'Un’altra unione di schede è in corso: aspetta qualche secondo e rileggi la tessera.'],
  ['customer_fiscal_duplicate', 'Esiste già un’altra scheda con gli stessi dati fiscali: va sistemata in ufficio.'],
]);

export type AccountQrOutcome = CustomerFromAccountQrAnswer['customerFromAccountQr']['outcome'];

export type AccountQrReading =
  | { kind: 'ok'; outcome: AccountQrOutcome; customerId: string }
  | { kind: 'offline' | 'timeout'; text: string }
  | { kind: 'refused'; rule: string | null; text: string };

interface AccountQr {
  locationId: string;
  token: string;
  /** The customer whom the card's owner is to be linked to. */
  customerId?: string;
}

/** Finds whom a customer's card belongs to; only the cloud knows. Reading it again does no harm. */
export async function readAccountQr(
  executor: GraphqlExecutor,
  db: LocalDb,
  { locationId, token, customerId }: AccountQr,
): Promise<AccountQrReading> {
  const askedAt = tillInstant(db);
  let answer: CustomerFromAccountQrAnswer;
  try {
    const variables = { locationId, token, ...(customerId !== undefined && { customerId }) };
    answer = await executor.execute(PosCustomerFromAccountQrDocument, variables);
  } catch (error) {
    return failure(error);
  }
  const { outcome, customer } = answer.customerFromAccountQr;
  try {
    await onceDiskIsWell(() =>
      db.transaction(() => {
        writeServerCopies(db, locationId, [customer], askedAt);
        if (outcome === 'linked' || outcome === 'merged') refreshServerCopy(db, customer);
      }),
    );
  } catch (error) {
    log.warn('clienti: scheda della tessera non scritta nel locale', error);
  }
  log.info('clienti: tessera letta', outcome);
  return { kind: 'ok', outcome, customerId: customer.id };
}

function failure(error: unknown): AccountQrReading {
  const { timedOut, serverAnswered, extensions } =
    error instanceof GraphqlRequestError ? error : new GraphqlRequestError('no answer');
  if (timedOut) return { kind: 'timeout', text: ACCOUNT_QR_TIMEOUT_TEXT };
  if (!serverAnswered) return { kind: 'offline', text: ACCOUNT_QR_OFFLINE_TEXT };
  const rule = typeof extensions?.rule === 'string' ? extensions.rule : null;
  log.warn('clienti: tessera rifiutata', rule ?? 'senza regola');
  return { kind: 'refused', rule, text: REFUSALS.get(rule) ?? 'Non è stato possibile leggere la tessera: riprova.' };
}

/** What the reading did; null where nothing changed. */
export const accountQrDoneText = (outcome: AccountQrOutcome, name: string): string | null =>
  ({
    created: `${name}: è nata la sua scheda, già collegata all’account.`,
    linked: `${name}: la scheda ora è collegata all’account.`,
    merged: `${name} ha confermato: le sue schede ora sono una sola.`,
    found: null,
  })[outcome];
