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
import { CLAIM_LOST_TEXT, NOT_FISCAL_HUB_TEXT } from './off-reasons';

export const LOTTERY_REFUSED_QUESTION =
  'La RT ha rifiutato lo scontrino con il codice lotteria: lo ristampo senza codice?';

const REASONS: Partial<Record<string, string>> = {
  [LEDGER_REASON_TOO_OLD]: 'non stampato perché arrivato troppo tardi',
  [LEDGER_REASON_NO_PRINTER]: 'nessuna stampante collegata ai suoi reparti su questa cassa',
  [LEDGER_REASON_NO_COPY_ROUTE]:
    'nessuna stampante per le copie su questa cassa: vedi «Copie documento» nella pagina della cassa',
  [LEDGER_REASON_PREVIOUS_DAY]: 'arrivato da un altro giorno: stampo o scarto?',
  [LEDGER_REASON_SERVER_UNCERTAIN]: 'esito incerto su una RT: guarda la carta prima di stampare',
  [LEDGER_REASON_NOT_FISCAL_HUB]: NOT_FISCAL_HUB_TEXT,
  [LEDGER_REASON_TERMINAL_CLAIM_LOST]: CLAIM_LOST_TEXT,
  [LEDGER_REASON_LOTTERY_REFUSED]: LOTTERY_REFUSED_QUESTION,
  bad_payload: 'documento illeggibile: arrivato in un formato che questa cassa non conosce',
  unsupported_connection: 'questa cassa non sa parlare con la sua stampante',
  permission_denied: 'questa cassa non ha il permesso di usare la sua stampante',
};

/** Why a job didn't print, by what the ledger notes of it. */
export const failedReasonText = (error: string | null): string => REASONS[error ?? ''] ?? error ?? 'non stampato';
