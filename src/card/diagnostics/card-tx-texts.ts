/*
 * Puts a charge's ledger state into Italian for the diagnostics and for progress messages. The
 * short state comes from one table by state and kind, the longer outcome from the facts that fit
 * the state, and the resolution from whoever settled it. The approval detail is kept apart because
 * the text of a test charge uses it too.
 */
import { joined } from '../../domain/joined';
import { clockTime } from '../../domain/time/clock-time';
import type { CardTx, CardTxState, ResolvedBy } from '../ledger/card-tx';
import { unknownReasonText } from './unknown-card-texts';

/** As the list of charges shows a state, of a payment and of money given back. */
const STATES: Record<CardTxState, Record<CardTx['kind'] | 'mark', string>> = {
  preparing: { mark: '·', payment: 'in preparazione', reversal: 'storno in preparazione' },
  sent: { mark: '·', payment: 'richiesta inviata', reversal: 'storno inviato' },
  awaiting_result: { mark: '·', payment: 'in corso', reversal: 'storno in corso' },
  approved: { mark: '✓', payment: 'approvata', reversal: 'storno riuscito' },
  declined: { mark: '✕', payment: 'rifiutata', reversal: 'storno rifiutato' },
  aborted: { mark: '—', payment: 'annullata', reversal: 'storno annullato' },
  unknown: { mark: '?', payment: 'da chiarire', reversal: 'storno da chiarire' },
};

export const cardTxStateText = ({ state, kind }: Pick<CardTx, 'kind' | 'state'>): string =>
  `${STATES[state].mark} ${STATES[state][kind]}`;

/**
 * The first three keys are the states of a charge under way, which outcomeText looks up directly.
 * "storing" isn't a ledger state.
 */
export const CARD_TX_PROGRESS = {
  preparing: 'preparo la richiesta…',
  sent: 'richiesta inviata al terminale…',
  awaiting_result: 'il terminale l’ha presa in carico: aspetta il cliente',
  storing: 'la memoria del dispositivo è piena: appena c’è spazio la cassa scrive com’è andata.',
};

const APPROVED = { payment: 'pagamento autorizzato', reversal: 'storno eseguito: l’importo è stato restituito' };
const ABORTED = { payment: 'annullata prima di partire', reversal: 'storno annullato prima di partire' };

/**
 * A map, because null is a key here as well: a decline without any code.
 */
const RESULT_CODES = new Map<string | null, string>([
  ['01', 'rifiutato dal terminale o dalla banca'],
  ['05', 'carta non presente'],
  ['09', 'il terminale non ha riconosciuto la richiesta'],
  [null, 'rifiutato, senza una ragione dal terminale'],
]);

/** How a charge ended, or how far it is. */
export function outcomeText(tx: CardTx): string {
  const { state, kind, declineReason, resultCode } = tx;
  switch (state) {
    case 'approved':
      // Missing details leave no separator behind: with only the code A1 this gives "pagamento
      // autorizzato · aut. A1".
      return joined(' · ', APPROVED[kind], approvalDetail(tx));
    case 'declined':
      // The terminal's own reason comes first. An empty one counts as none, so "" with code 05
      // gives "carta non presente", and code 77, which isn't in the map, gives "rifiutato, esito
      // «77»".
      return declineReason || (RESULT_CODES.get(resultCode) ?? `rifiutato, esito «${resultCode}»`);
    case 'aborted':
      return ABORTED[kind];
    case 'unknown':
      return unknownReasonText(tx.unknownReason);
    default:
      // Only the states under way are left here, so a new state needs either a case above or a
      // progress text.
      return CARD_TX_PROGRESS[state];
  }
}

/** By what an approved charge is found again; empty when the terminal has told nothing. */
export const approvalDetail = ({ authCode, maskedPan }: Pick<CardTx, 'authCode' | 'maskedPan'>): string =>
  joined(' · ', authCode && `aut. ${authCode}`, maskedPan);

const RESOLVED_BY: Record<ResolvedBy, string> = {
  terminal: 'detto dal terminale',
  terminal_query: 'ricostruito interrogando il terminale',
  operator: 'risposto da una persona',
  server: 'detto dal server (Nexi cloud)',
};

/** Who said how a charge ended. Nobody had to say it of one that never went out. */
export function resolutionText({ state, resolvedBy, resolvedAt }: CardTx): string | null {
  // An aborted charge may well have a resolver on its row, but it is left unsaid.
  if (resolvedBy === null || state === 'aborted') return null;
  const by = RESOLVED_BY[resolvedBy];
  // A time that can't be read as a clock time is shown as stored.
  return resolvedAt === null ? by : `${by} alle ${clockTime(resolvedAt) || resolvedAt}`;
}
