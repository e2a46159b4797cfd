import { formatCents } from '../../domain/money/cents';
import { isRecord, parseJson } from '../../domain/json';
import { DAY_MS } from '../../domain/time/time-zone';
import { instantToWallClock } from '../../domain/time/wall-clock';
import type { HubDeps } from '../../links/hub/hub-deps';
import { readClockSkewMs } from '../../print/fiscal/job-age';
import { LEDGER_REASON_PREVIOUS_DAY } from '../../print/ledger/ledger-reasons';
import type { HubEntry } from '../../print/stack/hub-entry';
import { failedReasonText } from '../../print/texts/failed-reason-text';
import { readLocationTimeZone } from '../../store/settings/session-identity';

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

/** Why a document failed. Its day is told by the location's clocks, and today by the cloud's. */
export function documentReasonText(
  { db, locationId, now }: Pick<HubDeps, 'db' | 'locationId' | 'now'>,
  entry: HubEntry,
): string {
  if (entry.error !== LEDGER_REASON_PREVIOUS_DAY) return failedReasonText(entry.error);
  const timeZone = readLocationTimeZone(db, locationId);
  const dayOf = (instant: string | number) => instantToWallClock(instant, timeZone).slice(0, 10);
  return previousDayQuestion(entry, dayOf(entry.jobAt), dayOf(now().getTime() - (readClockSkewMs(db) ?? 0)));
}

const REFUNDS: Partial<Record<string, (euro: string) => string>> = {
  card: (euro) => `Ricordati di stornare ${euro} sul terminale della carta.`,
  debit: (euro) => `Ricordati di stornare ${euro} sul terminale della carta.`,
  gateway: (euro) => `Ricordati di rimborsare ${euro} dal pagamento online.`,
};

/** Money that discarding the receipt doesn't give back by itself. */
export function discardRefundText({ payload, amountCents }: Pick<HubEntry, 'payload' | 'amountCents'>): string | null {
  const job = parseJson(payload);
  const document = isRecord(job) && isRecord(job.document) ? job.document : {};
  if (amountCents === null || typeof document.method !== 'string') return null;
  return REFUNDS[document.method]?.(formatCents(amountCents)) ?? null;
}
