import { NO_TERMINAL_TEXT } from '../card-terminal-usable';
import type { UnknownReason } from '../ledger/card-tx';
import type { AskLastCardVerdict } from '../terminal/ask-card-terminal';

export const TERMINAL_UNREACHABLE_TEXT =
  'il terminale non risponde: controlla che sia acceso e sulla stessa rete. Non vuol dire che un pagamento sia fallito.';
export const TERMINAL_BUSY_TEXT = 'il terminale sta già lavorando a un’altra transazione: aspetta che finisca.';
export const STILL_AT_WORK_TEXT = 'il terminale ha ancora in mano questa transazione: aspetta che finisca.';
export const NO_LONGER_UNKNOWN_TEXT = 'questa transazione non è più da chiarire.';

const UNKNOWN_REASONS: Record<UnknownReason, string> = {
  app_restart: 'l’app si è chiusa mentre il terminale stava lavorando',
  no_answer_after_ack: 'il terminale ha preso in carico la richiesta e non ha più risposto',
  connection_lost: 'la connessione col terminale è caduta dopo l’invio',
  aborted_after_send: 'annullata dopo l’invio: il terminale può averla ricevuta lo stesso',
  aborted_after_ack: 'annullata quando il terminale l’aveva già in mano',
  unreadable_response: 'il terminale ha risposto qualcosa che non sappiamo leggere',
  cloud_no_outcome: 'il server non ha ancora un esito dal terminale cloud',
};

export const unknownReasonText = (reason: UnknownReason | null): string =>
  reason === null ? 'non sappiamo com’è andata' : UNKNOWN_REASONS[reason];

const ASKED: Record<AskLastCardVerdict, string> = {
  resolved: 'il terminale ha risposto, e la transazione è chiusa.',
  no_terminal_selected: NO_TERMINAL_TEXT,
  still_at_work: STILL_AT_WORK_TEXT,
  terminal_busy: TERMINAL_BUSY_TEXT,
  not_unknown: NO_LONGER_UNKNOWN_TEXT,
  not_last_tx: 'sul terminale è passata un’altra transazione dopo questa: non sa più risponderne. Guarda lo scontrino.',
  terminal_mismatch: 'ha risposto un terminale diverso da quello di questa transazione.',
  stan_mismatch: 'la risposta parla di un’altra transazione.',
  unproven:
    'il terminale ha risposto, ma niente dice che sia questa transazione (può essere di un’altra cassa o battuta sul terminale). Guarda lo scontrino.',
  inconclusive: 'il terminale ha risposto, e nemmeno lui sa dire com’è andata.',
  unreachable: TERMINAL_UNREACHABLE_TEXT,
};

export const askTerminalOutcomeText = (verdict: AskLastCardVerdict): string => ASKED[verdict];
