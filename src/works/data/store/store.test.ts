import { expect, it } from 'vitest';
import type { FieldWork } from '../../../domain/works/field-work';
import { newTillDb } from '../../../store/orders/order-fixtures';
import type { CommandState } from '../../../sync/outbox/queue/command-state';
import { queued } from '../../../sync/outbox/queue/outbox-fixture';
import { findAssetByCode, saveFieldAssets } from './field-assets';
import { readFieldWork, readFieldWorksBetween, saveFieldWorkSnapshots } from './field-works';

const ASKED_AT = '2026-03-06T12:00:00.000Z';
const workOf = (facts: Partial<FieldWork>) =>
  ({ id: 'w', status: 'scheduled', plannedStartAt: ASKED_AT, expectedAssets: [], ...facts }) as unknown as FieldWork;

it.each<[CommandState, string, boolean]>([
  ['pending', '11:00:00', true],
  ['flagged', '11:00:00', false],
  ['flagged', '12:00:30', true],
  ['parked', '11:00:00', false],
  ['discarded', '12:00:30', false],
  ['done', '11:59:59', false],
  ['done', '12:00:30', true],
  ['done', '13:00:30', true],
])('lets a gesture that is %s since %s hold back an older answer: %s', (state, time, isHeld) => {
  const db = newTillDb();
  const save = (title: string) =>
    saveFieldWorkSnapshots(db, 'porto', [workOf({ title })], ASKED_AT, { inWindow: true }).heldBack;
  queued(db, 'work:w', { state, updatedAt: `2026-03-06T${time}.000Z` });
  // Whatever waits to be sent: a work that isn't here yet has nothing to lose.
  expect(save('before')).toEqual([]);
  expect(save('after')).toEqual(isHeld ? ['w'] : []);
  expect(readFieldWork(db, 'w')?.title).toBe(isHeld ? 'before' : 'after');
});

it('finds the works of a day', () => {
  const db = newTillDb();
  const works = ['2026-03-05T23:00:00.000Z', '2026-03-06T23:00:00.000Z', null].map((plannedStartAt, index) =>
    workOf({ id: `w${index}`, plannedStartAt }),
  );
  works.push(
    workOf({ id: 'long', plannedStartAt: '2026-03-02T07:00:00.000Z', plannedEndAt: '2026-03-08T16:00:00.000Z' }),
  );
  saveFieldWorkSnapshots(db, 'porto', works, ASKED_AT, { inWindow: true });
  const day = readFieldWorksBetween(db, 'porto', '2026-03-05T23:00:00.000Z', '2026-03-06T23:00:00.000Z');
  expect(day.map(({ id }) => id)).toEqual(['long', 'w0']);
});

it('gives a code to the asset that carries it last, and keeps the names it knows', () => {
  const db = newTillDb();
  const asset = (id: string, code: string, linkCode: string | null = null, name?: string) => ({
    id,
    code,
    linkCode,
    name,
    productId: null,
  });
  const find = (code: string) => findAssetByCode(db, 'porto', code);
  saveFieldAssets(db, 'porto', [asset('old', 'SPI-1', null, 'Spina'), asset('new', 'SPI-1', 'abc', 'Spina nuova')]);
  expect(find('SPI-1')?.id).toBe('new');
  saveFieldAssets(db, 'porto', [asset('new', 'SPI-2', 'SPI-3'), asset('other', 'SPI-3')]);
  expect(find('SPI-2')).toMatchObject({ id: 'new', name: 'Spina nuova' });
  expect([find('SPI-1'), find('SPI-3')?.id, find('abc')]).toEqual([null, 'other', null]);
});
