import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import {
  LEDGER_REASON_LOTTERY_REFUSED,
  LEDGER_REASON_NO_COPY_ROUTE,
  LEDGER_REASON_NO_PRINTER,
  LEDGER_REASON_NOT_FISCAL_HUB,
  LEDGER_REASON_PREVIOUS_DAY,
  LEDGER_REASON_SERVER_UNCERTAIN,
  LEDGER_REASON_TERMINAL_CLAIM_LOST,
  LEDGER_REASON_TOO_OLD,
} from '../ledger/ledger-reasons';

const TRIES_AGAIN = 'la cassa riprova da sola';

/** By what the printer answered last. */
const WAITING: Partial<Record<string, string>> = {
  out_of_paper: `la stampante è senza carta. Rimetti la carta: ${TRIES_AGAIN}`,
  bluetooth_disabled: `il Bluetooth di questa cassa è spento. Accendilo: ${TRIES_AGAIN}`,
  sent_unconfirmed: `la stampante non ha confermato la stampa. Controlla che abbia carta: ${TRIES_AGAIN}`,
};
const NO_ANSWER = `la stampante non risponde. Controlla che sia accesa e collegata: ${TRIES_AGAIN}`;

/** Of a receipt that waited for hours before any printer had it. */
export const ASKS_THE_CLOUD =
  'è di qualche ora fa: prima di stamparlo la cassa chiede a Brimel se è già uscito, e riprova da sola';

export const notTakenOnText = ({ reason }: { reason: string }): string =>
  `questa cassa non lo stampa: ${reason}. Fallo uscire da un’altra`;

export const waitingText = (error: string | null): string => WAITING[error ?? ''] ?? NO_ANSWER;

/** What was wrong with a sheet is told as it is; of a fiscal document only the paper can tell. */
export const doubtText = ({ kind, error }: Pick<PrintLedgerEntry, 'kind' | 'error'>): string =>
  (!isUploadableKind(kind) && error) || 'non si sa se è uscito: guarda la stampante';

const FAILURES: Partial<Record<string, string>> = {
  [LEDGER_REASON_TOO_OLD]: 'non stampato perché arrivato troppo tardi',
  [LEDGER_REASON_NO_PRINTER]: 'nessuna stampante collegata ai suoi reparti su questa cassa',
  [LEDGER_REASON_NO_COPY_ROUTE]: 'nessuna stampante per questa copia su questa cassa',
  [LEDGER_REASON_NOT_FISCAL_HUB]: 'questa cassa non è l’hub fiscale',
  [LEDGER_REASON_PREVIOUS_DAY]: 'è di un altro giorno. Se lo ristampi, conta negli incassi di oggi',
  [LEDGER_REASON_SERVER_UNCERTAIN]: 'per Brimel una RT potrebbe averlo già stampato: guarda prima la carta',
  [LEDGER_REASON_TERMINAL_CLAIM_LOST]: 'un altro dispositivo ha preso questa cassa',
  [LEDGER_REASON_LOTTERY_REFUSED]: 'la RT ha rifiutato lo scontrino con il codice lotteria',
  bad_payload: 'documento illeggibile: arrivato in un formato che questa cassa non conosce',
  unsupported_connection: 'questa cassa non sa parlare con la sua stampante',
  permission_denied: 'questa cassa non ha il permesso di usare la sua stampante',
};

export const failureText = (error: string | null): string => FAILURES[error ?? ''] ?? error ?? 'non stampato';
