import {
  LEDGER_REASON_LOTTERY_REFUSED,
  LEDGER_REASON_NO_COPY_ROUTE,
  LEDGER_REASON_PREVIOUS_DAY,
  LEDGER_REASON_SERVER_UNCERTAIN,
} from '../../../print/ledger/ledger-reasons';
import { failureText } from '../../../print/unsettled/unsettled-texts';

/** Where the hub's page has more to offer than the alert on the till. */
const ON_THE_HUB: Partial<Record<string, string>> = {
  [LEDGER_REASON_NO_COPY_ROUTE]:
    'nessuna stampante per le copie su questa cassa: vedi «Copie documento» nella pagina della cassa',
  [LEDGER_REASON_PREVIOUS_DAY]: 'arrivato da un altro giorno: stampo o scarto?',
  [LEDGER_REASON_SERVER_UNCERTAIN]: 'esito incerto su una RT: guarda la carta prima di stampare',
  [LEDGER_REASON_LOTTERY_REFUSED]: 'La RT ha rifiutato lo scontrino con il codice lotteria: lo ristampo senza codice?',
};

/** Why a job didn't print, for whoever looks at the hub. */
export const failedReasonText = (error: string | null): string => ON_THE_HUB[error ?? ''] ?? failureText(error);
