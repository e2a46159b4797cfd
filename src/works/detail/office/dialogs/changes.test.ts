import { expect, it } from 'vitest';
import type { RemoteLine } from '../../../../api/operations/works/works';
import { hoursChange, segmentWindow } from './hours-change';
import { lineInPlaceOf, lineToAdd } from './line-change';

const ROME = 'Europe/Rome';

it('sends only the end that was moved, and nothing when neither was', () => {
  const segment = { startAt: '2026-03-06T08:00:27.000Z', endAt: '2026-03-06T22:45:12.000Z' };
  const from = segmentWindow(segment, new Date(), ROME);
  const to = (day: string, minutes: number) => hoursChange(segment, { ...from, end: { day, minutes } }, ROME);
  expect(hoursChange(segment, from, ROME)).toEqual({ ok: true, ends: null });
  expect(to('2026-03-07', 30)).toEqual({ ok: true, ends: { endAt: '2026-03-06T23:30:00.000Z' } });
  expect(to('2026-03-06', 540)).toMatchObject({ problem: "L'ora di fine deve essere dopo quella di inizio." });
});

const FILTER = {
  productId: 'filtro',
  name: 'Filtro',
  uom: 'pz',
  hourly: false,
  unitPriceCents: 900,
  vatRate: 22,
} as const;
const HOSE = { ...FILTER, productId: 'tubo', uom: 'm' } as const;
const LABOUR = { ...FILTER, productId: 'manodopera', uom: 'h', hourly: true } as const;

it.each([
  ['nothing', undefined, '1', 'Scegli un articolo.'],
  ['hours', LABOUR, 'x', { productId: 'manodopera', quantityMode: 'from_segments' }],
  ['a metre and a half', HOSE, '1,5', { productId: 'tubo', quantityMode: 'manual', quantity: '1.5' }],
  ['half a filter', FILTER, '1,5', 'In questa unità la quantità è un numero intero.'],
  ['no filter', FILTER, '0', 'Inserisci una quantità maggiore di zero.'],
])('adds %s', (_what, item, typed, expected) => {
  const change = lineToAdd(item, typed);
  expect(change.ok ? change.line : change.problem).toEqual(expected);
});

const LINE = { id: 'riga', productId: 'tubo', quantity: '2.000', uom: 'm', hourly: false } as RemoteLine;

it.each([
  ['the same quantity', LINE, '2', null],
  ['recorded hours', { ...LINE, hourly: true }, '', null],
  ['another quantity', LINE, '3', { productId: 'tubo', quantityMode: 'manual', quantity: '3' }],
  ['a line without a product', { ...LINE, productId: null }, '3', expect.stringMatching(/toglila e aggiungila/)],
])('puts in the place of a line %s', (_what, line, typed, expected) => {
  const change = lineInPlaceOf(line, typed);
  expect(change.ok ? change.line : change.problem).toEqual(expected);
});
