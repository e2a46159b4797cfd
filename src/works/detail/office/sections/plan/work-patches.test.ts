import { expect, it } from 'vitest';
import {
  lavoroPatch,
  moveStart,
  openingWindow,
  openTaskQuando,
  plannedTimes,
  quandoDirty,
  quandoPatch,
  taskLavoroPatch,
  taskQuandoDirty,
  taskQuandoPatch,
} from './work-patches';

const ROME = 'Europe/Rome';
const NOW = new Date('2026-03-06T09:20:00.000Z');
const at = (day: number, hours: number, minutes = 0) => ({ day: `2026-03-0${day}`, minutes: hours * 60 + minutes });
const START = '2026-03-07T08:00:00.000Z';
const NO_END = { plannedStartAt: START, plannedEndAt: null };
const NO_DATE = { plannedStartAt: null, plannedEndAt: null };

it('keeps the day of a work that has a start and no end', () => {
  const times = plannedTimes(NO_END, ROME);
  const window = openingWindow(times, NOW, ROME);
  expect(quandoDirty(times, window)).toBe(true);
  expect(quandoPatch(window, ROME)).toEqual({
    ok: true,
    patch: { plannedStartAt: START, plannedEndAt: '2026-03-07T10:00:00.000Z' },
  });
});

const NEXT_HOUR = { plannedStartAt: '2026-03-06T10:00:00.000Z', plannedEndAt: '2026-03-06T12:00:00.000Z' };

it.each<
  [what: string, work: typeof NO_DATE | typeof NO_END, days: number | null, remind: string, patch: object | null]
>([
  ['a task without a date, untouched', NO_DATE, null, '', NEXT_HOUR],
  ['a task with a start alone, untouched', NO_END, null, '', null],
  ['only the reminder of one with a start alone', NO_END, null, '7', { remindDaysBefore: 7 }],
  ['no reminder any more', NO_END, 7, '', { remindDaysBefore: null }],
])('plans %s', (_what, work, remindDaysBefore, remind, patch) => {
  const { from, draft } = openTaskQuando({ ...work, remindDaysBefore }, NOW, ROME);
  const changed = { ...draft, remind };
  expect(taskQuandoDirty(from, changed)).toBe(patch !== null);
  expect(taskQuandoPatch(from, changed, ROME)).toEqual({ ok: true, patch: patch ?? {} });
});

it('refuses a reminder of half a day and an end at the start', () => {
  const { from, draft } = openTaskQuando({ ...NO_DATE, remindDaysBefore: null }, NOW, ROME);
  const atOnce = { ...draft, end: draft.start };
  expect(taskQuandoPatch(from, { ...atOnce, remind: '2.5' }, ROME)).toMatchObject({
    problem: expect.stringContaining('preavviso'),
  });
  expect(taskQuandoPatch(from, atOnce, ROME)).toMatchObject({ problem: expect.stringContaining('ora di fine') });
});

it.each([
  ['on past midnight', at(6, 23), at(7, 0, 30), at(6, 23, 30), at(7, 1)],
  ['two hours behind it when it had no length', at(6, 9), at(6, 9), at(6, 12), at(6, 14)],
])('takes the end along with the start, %s', (_how, start, end, moved, newEnd) => {
  expect(moveStart({ start, end }, moved)).toEqual({ start: moved, end: newEnd });
});

const LAVORO = { title: 'Filtro', description: 'Due filtri', performed: 'Cambiati' };
const CLEARED = { title: ' ', description: '', performed: '' };

it('sends only what may be changed, and clears a text as the cloud wants it', () => {
  const all = { instructions: true, performed: true };
  const [patch, problem] = [{ instructions: null, performedWork: '' }, "Scrivi il titolo dell'intervento."];
  expect(lavoroPatch(LAVORO, { ...CLEARED, title: 'Filtro ' }, all)).toEqual({ ok: true, patch });
  expect(lavoroPatch(LAVORO, CLEARED, all)).toEqual({ ok: false, problem });
  const onlyPerformed = { instructions: false, performed: true };
  expect(lavoroPatch(LAVORO, CLEARED, onlyPerformed)).toEqual({ ok: true, patch: { performedWork: '' } });
});

it('leaves a task one of its two texts', () => {
  const task = { title: 'Furgone', instructions: 'Olio', checklistTemplateId: 'furgone' };
  const changed = { title: '', instructions: 'Olio', checklistTemplateId: null };
  expect(taskLavoroPatch(task, changed)).toEqual({ ok: true, patch: { title: null, checklistTemplateId: null } });
  expect(taskLavoroPatch(task, { ...changed, instructions: ' ' }).ok).toBe(false);
});
