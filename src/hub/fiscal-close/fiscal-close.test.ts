import { expect, it } from 'vitest';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { checklistRows, type ChecklistPrinter } from './checklist';
import { dayTiles, documentRows, periodText, phoneRows, type FiscalDayState } from './day-figures';

const NOW = new Date('2026-03-02T00:30+01:00');
const at = (day: number, hour: number) => new Date(Date.UTC(2026, 2, day, hour - 1, 41)).toISOString();

const closedAt = (instant: string | null, periodStart: 'LAST_CLOSE' | 'MIDNIGHT' = 'LAST_CLOSE'): FiscalDayState => ({
  status: 'ready',
  refreshing: false,
  data: {
    periodStartAt: '',
    periodStart,
    collectedCents: 123_400,
    receiptsCount: 31,
    lastClose: instant === null ? null : { id: 'close', closedAt: instant, zNumber: null },
  },
});
const failed = (error: unknown): FiscalDayState => ({ status: 'error', error });

it.each([
  [closedAt(at(2, 0)), 'dall’ultima chiusura, oggi alle 00:41'],
  [closedAt(at(1, 22)), 'dall’ultima chiusura, ieri alle 22:41'],
  [closedAt('2026-02-07T09:05+01:00'), 'dall’ultima chiusura, il 07/02 alle 09:05'],
  [closedAt('soon'), 'dall’ultima chiusura'],
  [closedAt(at(1, 22), 'MIDNIGHT'), 'da oggi alle 00:00'],
  [closedAt(null), 'da oggi alle 00:00'],
  [failed(new TypeError('Network request failed')), 'non disponibile senza rete'],
  [failed(new GraphqlRequestError('no', { serverAnswered: true })), 'non disponibile'],
])('says since when the figures count: %#', (day, text) => {
  expect(periodText(day, NOW)).toBe(text);
});

it('shows the two largest methods, and the rest as one', () => {
  const methods = [
    { method: 'voucher', collectedCents: 1000, count: 1 },
    { method: 'cash', collectedCents: 3000, count: 2 },
    { method: 'checks', collectedCents: 0, count: 0 },
    { method: 'card', collectedCents: 5000, count: 1 },
  ];
  const tiles = [
    ['Incassato', '€ 1.234,00'],
    ['Carta', '€ 50,00'],
    ['Contanti', '€ 30,00'],
  ];
  expect(dayTiles(closedAt(null), methods)).toEqual([...tiles, ['Altro', '€ 10,00']]);
  expect(dayTiles(closedAt(null), methods.slice(1))).toEqual(tiles);
});

it('shows what it knows of the documents', () => {
  const values = (...asked: Parameters<typeof documentRows>) =>
    documentRows(...asked).map((row) => row.map(([, value]) => value));
  const documents = { receiptsAmountCents: 120_000, invoicesCount: 2, invoicesAmountCents: 3400 };
  expect(values(closedAt(null), documents)).toEqual([
    ['33', '31', '2'],
    ['€ 1.234,00', '€ 1.200,00', '€ 34,00'],
  ]);
  expect(values(closedAt(null), null)).toEqual([['31']]);
  expect(values({ status: 'loading' }, null)).toEqual([['…', '…', '…']]);
});

it('keeps every figure on a phone, two to a row', () => {
  const labels = (documents: Parameters<typeof documentRows>[1]) =>
    phoneRows(
      dayTiles(closedAt(null), [
        { method: 'card', collectedCents: 1, count: 1 },
        { method: 'cash', collectedCents: 1, count: 1 },
      ]),
      documentRows(closedAt(null), documents),
    ).map((row) => row.map(([label]) => label).join(' '));
  expect(labels({ receiptsAmountCents: 0, invoicesCount: 0, invoicesAmountCents: 0 })).toEqual([
    'Incassato Carta',
    'Contanti',
    'Documenti Documenti €',
    'Scontrini Scontrini €',
    'Fatture Fatture €',
  ]);
  expect(labels(null).at(-1)).toBe('Scontrini');
});

it('warns of what is better settled before', () => {
  const printer: ChecklistPrinter = { id: 'rt', name: 'RT', health: 'ok', readAt: at(1, 22), reason: null };
  const read = (unsentPayments: number, changes: Partial<ChecklistPrinter>, ...tables: (string | null)[]) =>
    checklistRows({
      unsentPayments,
      printers: [{ ...printer, ...changes }],
      openOrders: tables.map((tableId) => ({ tableId })),
    }).map(({ tone, text, note, side }) => [tone, text, note, side].filter(Boolean).join(' · '));

  expect(read(0, {})).toEqual([
    'ok · Tutti gli incassi sono arrivati al server',
    'ok · RT pronta · letta alle 22:41',
    'ok · Nessun ordine aperto',
  ]);
  expect(read(1, { health: 'out_of_service', readAt: null }, '4')).toEqual([
    'warn · 1 incasso ancora da inviare',
    'warn · RT: fuori servizio · mai letta',
    'warn · 1 tavolo ancora aperto',
  ]);
  expect(read(2, { reason: 'un comando è in corso' }, '4', null)).toEqual([
    'warn · 2 incassi ancora da inviare',
    'warn · RT pronta · un comando è in corso · letta alle 22:41',
    'warn · 2 ordini ancora aperti',
  ]);
});
