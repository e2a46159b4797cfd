import { isRecord, parseJsonRecord } from '../../domain/json';
import { formatCents } from '../../domain/money/cents';
import { houseDay } from '../../domain/time/house-zone';
import { DAY_MS } from '../../domain/time/time-zone';
import type { HubDeps } from '../../links/hub/hub-deps';
import { LEDGER_REASON_PREVIOUS_DAY } from '../../print/ledger/ledger-reasons';
import type { HubEntry } from '../../print/stack/hub-entry';
import { failedReasonText } from '../../print/texts/failed-reason-text';

type Told = Pick<HubEntry, 'kind' | 'amountCents'>;

/** "Scontrino di ieri (€12,50): stampo o scarto?"; the days are dates, empty where nobody can tell. */
export function previousDayQuestion({ kind, amountCents }: Told, saleDay: string, today: string): string {
  const amount = amountCents === null ? '' : ` (${formatCents(amountCents)})`;
  return `${kind === 'void' ? 'Annullo' : 'Scontrino'} ${whenText(saleDay, today)}${amount}: stampo o scarto?`;
}

function whenText(saleDay: string, today: string): string {
  if (Date.parse(today) - Date.parse(saleDay) === DAY_MS) return 'di ieri';
  const [, month, day] = /^\d{4}-(\d\d)-(\d\d)$/.exec(saleDay) ?? [];
  return day ? `del ${day}/${month}` : 'di un altro giorno';
}

/** Why a document failed. */
export const documentReasonText = ({ now }: Pick<HubDeps, 'now'>, entry: HubEntry): string =>
  entry.error === LEDGER_REASON_PREVIOUS_DAY
    ? previousDayQuestion(entry, houseDay(Date.parse(entry.jobAt)), houseDay(now()))
    : failedReasonText(entry.error);

const REFUNDS: Partial<Record<string, (euro: string) => string>> = {
  card: (euro) => `Ricordati di stornare ${euro} sul terminale della carta.`,
  debit: (euro) => `Ricordati di stornare ${euro} sul terminale della carta.`,
  gateway: (euro) => `Ricordati di rimborsare ${euro} dal pagamento online.`,
};

/** Money that discarding the receipt doesn't give back by itself. */
export function discardRefundText({ payload, amountCents }: Pick<HubEntry, 'payload' | 'amountCents'>): string | null {
  const { document } = parseJsonRecord(payload);
  if (amountCents === null || !isRecord(document)) return null;
  return REFUNDS[String(document.method)]?.(formatCents(amountCents)) ?? null;
}
