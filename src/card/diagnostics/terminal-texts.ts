/*
 * Turns status codes, busy states and test charge outcomes into the Italian sentences of the
 * diagnostics screen. Status texts combine the short labels kept here with the meanings kept
 * beside the protocol. The outcome of a test charge always says what it means for the money, or
 * where to look when nobody knows.
 */
import { formatCents } from '../../domain/money/cents';
import type { CardPaymentOutcome } from '../card-payment-outcome';
import { NO_TERMINAL_TEXT } from '../card-terminal-usable';
import {
  isKnownTerminalStatus,
  TERMINAL_STATUS_MEANING,
  TERMINAL_STATUS_OPERATIVE,
  type TerminalStatus,
} from '../terminal/protocol/terminal-status';
import { approvalDetail } from './card-tx-texts';
import { TERMINAL_BUSY_TEXT, TERMINAL_UNREACHABLE_TEXT } from './unknown-card-texts';

/**
 * Keyed by the status type, so a status added to the protocol doesn't compile until it has a
 * label.
 */
const STATUS_LABELS: Record<TerminalStatus, string> = {
  '0': 'Non configurato',
  '1': 'Senza DLL',
  '2': 'Operativo',
  '3': 'Non allineato',
  '4': 'Chiave corrotta',
  '5': 'DLL in sospeso',
  '6': 'Aggiornamento in sospeso',
};

/** What a terminal says of itself; with a warning where payments may not work. */
export function terminalStatusText(code: string): { label: string; detail: string; warning: string | null } {
  // An unknown code is quoted back so that it can be reported. The check also narrows the code,
  // which the lookups below depend on.
  if (!isKnownTerminalStatus(code)) {
    return {
      label: 'Stato sconosciuto',
      detail: `il terminale ha risposto «${code}», e non è uno dei sette stati che sappiamo leggere`,
      warning: 'riferisci questo codice all’assistenza: il pagamento potrebbe non funzionare',
    };
  }
  // Only the operative state goes without a warning; the other known ones say that payments may
  // fail.
  const warning = code === TERMINAL_STATUS_OPERATIVE ? null : 'in questo stato il pagamento potrebbe non funzionare';
  return { label: STATUS_LABELS[code], detail: TERMINAL_STATUS_MEANING[code], warning };
}

/** "2312261305" is 23/12/26 13:05. */
export const terminalDateTimeText = (dateTime: string): string =>
  dateTime.replace(/^(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)$/, '$1/$2/$3 $4:$5');

/** What runs on the terminal, and keeps everything else from it. */
export const BUSY_TEXTS = {
  probe: 'un momento: sto interrogando il terminale…',
  test: 'un momento: c’è una prova di transazione in corso sul terminale…',
  ask: 'un momento: sto chiedendo al terminale l’ultimo esito…',
};

export const testChargeQuestion = (amountCents: number): string =>
  `Sto per addebitare ${formatCents(amountCents)} su una carta vera. È denaro vero: se il pagamento passa, lo storno si fa dal terminale.`;

export function testOutcomeText(outcome: CardPaymentOutcome): string {
  // There is no default, so a new kind of outcome fails the type check until it gets a sentence.
  switch (outcome.kind) {
    case 'approved': {
      // The detail is empty when the terminal gave neither code nor card number, and the dash then
      // goes with it. With code A1 the text starts "pagamento autorizzato — aut. A1."
      const parts = ['pagamento autorizzato', approvalDetail(outcome)].filter(Boolean);
      return `${parts.join(' — ')}. Lo storno si fa dal terminale.`;
    }
    case 'declined':
      // Without a reason the result code is quoted, so there is still something to report.
      return outcome.declineReason === null
        ? `rifiutato dal terminale (esito «${outcome.resultCode}»). Non è stato addebitato niente.`
        : `rifiutato: ${outcome.declineReason}. Non è stato addebitato niente.`;
    case 'aborted':
      return 'annullata prima che il terminale la prendesse in carico: non è stato addebitato niente.';
    case 'unreachable':
      return TERMINAL_UNREACHABLE_TEXT;
    case 'unknown':
      // Relies on the screen's order: the unclear charges stand above the test charge.
      return 'non si sa com’è andata: la trovi qui sopra, fra le transazioni da chiarire.';
    case 'refused':
      // As with a refused probe, only a busy terminal has its own text.
      return outcome.reason === 'terminal_busy' ? TERMINAL_BUSY_TEXT : NO_TERMINAL_TEXT;
  }
}
