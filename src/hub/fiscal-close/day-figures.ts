import { serverAnswered } from '../../api/graphql-executor';
import type { FiscalDaySummaryAnswer } from '../../api/operations/payments/receipts';
import { PAYMENT_METHOD_LABELS } from '../../domain/payments/payment-method-labels';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import { clockTime } from '../../domain/time/clock-time';
import { houseDay } from '../../domain/time/house-zone';
import { DAY_MS } from '../../domain/time/time-zone';
import { dayAndMonth } from '../../ui/kit/text/days';
import { formatEuro } from '../../ui/kit/text/euro';
import type { RemoteQueryState } from '../../ui/remote/use-remote-query';

export type FiscalDayState = RemoteQueryState<FiscalDaySummaryAnswer['fiscalDaySummary']>;

interface CollectedByMethod {
  method: string;
  collectedCents: number;
  count: number;
}

interface DocumentFigures {
  receiptsAmountCents: number;
  invoicesCount: number;
  invoicesAmountCents: number;
}

export type Tile = readonly [label: string, value: string];

const SINCE_LAST_CLOSE = 'dall’ultima chiusura';

/** Since when the figures count. */
export function periodText(day: FiscalDayState, now: Date): string {
  if (day.status === 'loading') return '';
  if (day.status === 'error') return serverAnswered(day.error) ? 'non disponibile' : 'non disponibile senza rete';
  const { periodStart, lastClose } = day.data;
  if (periodStart !== 'LAST_CLOSE' || lastClose === null) return 'da oggi alle 00:00';
  const time = clockTime(lastClose.closedAt);
  return time ? `${SINCE_LAST_CLOSE}, ${dayWords(new Date(lastClose.closedAt), now)} alle ${time}` : SINCE_LAST_CLOSE;
}

function dayWords(date: Date, now: Date): string {
  const daysAgo = (Date.parse(houseDay(now)) - Date.parse(houseDay(date))) / DAY_MS;
  if (daysAgo === 0) return 'oggi';
  if (daysAgo === 1) return 'ieri';
  return `il ${dayAndMonth(houseDay(date))}`;
}

const UNKNOWN = { loading: '…', error: '—' } as const;

const SHOWN_METHODS = 2;

export function dayTiles(day: FiscalDayState, methods: readonly CollectedByMethod[] | null): Tile[] {
  if (day.status !== 'ready') return [['Incassato', UNKNOWN[day.status]]];
  return [['Incassato', formatEuro(day.data.collectedCents)], ...methodTiles(methods ?? [])];
}

function methodTiles(methods: readonly CollectedByMethod[]): Tile[] {
  const used = methods
    .filter(({ collectedCents, count }) => collectedCents !== 0 || count !== 0)
    .toSorted((one, other) => other.collectedCents - one.collectedCents);
  const others = used.slice(SHOWN_METHODS).map(({ collectedCents }) => collectedCents);
  return [
    ...used
      .slice(0, SHOWN_METHODS)
      .map(({ method, collectedCents }): Tile => [methodLabel(method), formatEuro(collectedCents)]),
    ...(others.length > 0 ? [['Altro', formatEuro(others.reduce((sum, cents) => sum + cents, 0))] as const] : []),
  ];
}

const methodLabel = (method: string): string =>
  method === 'card' ? 'Carta' : (PAYMENT_METHOD_LABELS[method as PaymentMethod] ?? method);

/** How many documents there are, and what they come to. */
export function documentRows(day: FiscalDayState, documents: DocumentFigures | null): Tile[][] {
  if (day.status !== 'ready') {
    return [['Documenti', 'Scontrini', 'Fatture'].map((label) => [label, UNKNOWN[day.status]] as const)];
  }
  const { receiptsCount } = day.data;
  if (documents === null) return [[['Scontrini', String(receiptsCount)]]];
  const { receiptsAmountCents, invoicesCount, invoicesAmountCents } = documents;
  return [
    [
      ['Documenti', String(receiptsCount + invoicesCount)],
      ['Scontrini', String(receiptsCount)],
      ['Fatture', String(invoicesCount)],
    ],
    [
      ['Documenti €', formatEuro(receiptsAmountCents + invoicesAmountCents)],
      ['Scontrini €', formatEuro(receiptsAmountCents)],
      ['Fatture €', formatEuro(invoicesAmountCents)],
    ],
  ];
}

/** Two to a row, for a phone: the documents of each kind beside what they come to. */
export function phoneRows(day: readonly Tile[], documents: readonly Tile[][]): Tile[][] {
  const pairs = day.flatMap((tile, index) => (index % 2 === 0 ? [[tile, ...day.slice(index + 1, index + 2)]] : []));
  const [counts = [], amounts] = documents;
  return [...pairs, ...(amounts ? counts.map((count, index) => [count, amounts[index]!]) : [counts])];
}
