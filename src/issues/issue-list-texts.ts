import type { DeviceIssueReport } from '../api/operations/tills/device-issues';
import { counted } from '../domain/counted';
import { clockTime } from '../domain/time/clock-time';
import { houseDay } from '../domain/time/house-zone';
import { ruleText } from '../sync/refusals/rule-text';
import { dayAndMonth } from '../ui/kit/text/days';

export function issueBadgeText(count: number): string | null {
  if (count <= 0) return null;
  return `⚠️ ${counted(count, 'anomalia — tocca per vederla', 'anomalie — tocca per vederle')}`;
}

export const resolveAllQuestion = (count: number): string =>
  count === 1
    ? 'Chiudere l’anomalia aperta di questa cassa?'
    : `Chiudere tutte le ${count} anomalie aperte di questa cassa?`;

/** Whoever closes it gives up the money that it is about. */
export function closeElsewhereQuestion(issue: DeviceIssueReport): string {
  const amount = valueOf(issue, 'amount');
  const lost = amount === undefined ? 'quello che è rimasto fermo lì è perso' : `di ${amount} nessuno saprà più niente`;
  return `È ferma su un altro dispositivo, e si chiude da sola quando la sistemi lì. Quel dispositivo non torna più? Allora ${lost}.`;
}

const valueOf = ({ params }: DeviceIssueReport, key: string): string | undefined =>
  params.find((param) => param.key === key)?.value;

/** What is no rule of the cloud's, but trouble of the till's own. */
const TROUBLES: ReadonlyMap<string, string> = new Map([
  ['payment_not_recorded', 'Questo incasso non è ancora su Brimel: decidi dallo stato della sincronizzazione.'],
  ['payment_charged_not_recorded', 'La carta è stata addebitata, e l’incasso non è ancora su Brimel.'],
  ['fiscal_receipt_not_recorded', 'Lo scontrino è uscito, e Brimel non ne ha i numeri.'],
  ['totals_diverge', 'Il totale su questa cassa è diverso da quello su Brimel.'],
  ['app_closed_while_printing', 'L’app si è chiusa mentre stampava: guarda se il documento è uscito.'],
  ['print_outcome_unknown', 'Non si sa se il documento sia uscito: guarda la carta.'],
  [
    'app_closed_while_terminal_working',
    'L’app si è chiusa mentre il terminale lavorava: guarda se la carta è stata addebitata.',
  ],
  ['card_reversal_outcome_unknown', 'Non si sa se lo storno sia riuscito: guarda sul terminale.'],
]);

const CARD_UNCLEAR = 'Non si sa se la carta sia stata addebitata: guarda sul terminale.';

const reasonOf = (code: string): string =>
  TROUBLES.get(code) ?? (code.startsWith('card_') ? CARD_UNCLEAR : ruleText(code));

/** "07/03 09:05 · ordine 12 · Tiramisù — Questo prodotto non ha un prezzo per la sala." */
export function issueDetails(issue: DeviceIssueReport): string {
  const orderNumber = valueOf(issue, 'orderNumber');
  const facts = [
    dayAndTime(issue.occurredAt),
    orderNumber && `ordine ${orderNumber}`,
    valueOf(issue, 'item'),
    valueOf(issue, 'amount'),
  ];
  return `${facts.filter(Boolean).join(' · ')} — ${reasonOf(issue.code)}`;
}

function dayAndTime(instant: string): string {
  const time = clockTime(instant);
  return time && `${dayAndMonth(houseDay(Date.parse(instant)))} ${time}`;
}
