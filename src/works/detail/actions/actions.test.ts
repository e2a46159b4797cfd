import { expect, it, vi } from 'vitest';
import { workCapabilities } from '../../../domain/works/capabilities';
import type { ExtensionReason, FieldExtension } from '../../../domain/works/field-work';
import { log } from '../../../platform/log';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { canRequestExtension, extensionPendingText } from './extensions';
import { footerPlan } from './footer-plan';
import { jumpsFor } from './jumps';
import { lavoroEditable, sectionAccess } from './section-access';

const OFFICE = workCapabilities(['work.write']);
const TECHNICIAN = workCapabilities(['workSelf.status', 'workSelf.cancel', 'workSelf.hours', 'workSelf.report']);
const HELPER = workCapabilities(['workSelf.status', 'workSelf.report']);

const toSchedule = { status: 'to_schedule', hasDate: false } as const;
const scheduled = { status: 'scheduled', hasDate: true } as const;
const task = { ...scheduled, isTask: true };

it.each([
  ['office', toSchedule, OFFICE, 'schedule', ['Annulla']],
  ['office, with an invoice', { ...toSchedule, locked: true }, OFFICE, undefined, ['Annulla']],
  ['technician', toSchedule, TECHNICIAN, undefined, ['Annulla']],
  ['technician', scheduled, TECHNICIAN, 'complete', ['Avvia', 'Annulla']],
  ['helper', scheduled, HELPER, 'close', ['Avvia']],
  ['office, of a task', task, OFFICE, 'close', ['Avvia', 'Salta']],
  ['technician', { status: 'on_hold', hasDate: true }, TECHNICIAN, 'complete', ['Riprendi', 'Annulla']],
  ['technician', { status: 'done', hasDate: true }, TECHNICIAN, undefined, []],
  ['technician, of a task', { status: 'done', hasDate: true, isTask: true }, TECHNICIAN, undefined, []],
  ['office', { status: 'done', hasDate: true }, OFFICE, undefined, ['Riapri', 'Annulla']],
  ['technician', { status: 'canceled', hasDate: true }, TECHNICIAN, undefined, []],
] as const)('offers the %s what may be done: %o', (_who, work, caps, primary, secondary) => {
  const plan = footerPlan(work, caps);
  expect([plan.primary?.kind, plan.secondary.map(({ label }) => label)]).toEqual([primary, secondary]);
  expect(plan.canRecord).toBe(caps.hours && work.status !== 'canceled' && !('isTask' in work));
});

it('reopens a canceled work to where its date puts it', () => {
  const targets = [true, false].map((hasDate) => footerPlan({ status: 'canceled', hasDate }, OFFICE).secondary);
  expect(targets.map((actions) => actions.map(({ to }) => to))).toEqual([['scheduled'], ['to_schedule']]);
});

it('leaves of an invoiced work only what was done to be written', () => {
  const facts = { status: 'done', locked: true, hasAddresses: true, isTask: false };
  const access = sectionAccess(OFFICE, facts);
  expect(access).toEqual({ lavoro: { instructions: false, performed: true }, quando: false, dove: false });
  expect(lavoroEditable(access)).toBe(true);
  expect(lavoroEditable(sectionAccess(OFFICE, { ...facts, isTask: true }))).toBe(false);
  expect(sectionAccess(OFFICE, { ...facts, locked: false, hasAddresses: false })).toMatchObject({
    quando: true,
    dove: false,
  });
});

it('says how far a request for more time has come', async () => {
  vi.spyOn(log, 'info').mockReturnValue();
  const phone = openPhoneWithCloud();
  await phone.pull();
  const workId = 'int-spine';
  const text = () => extensionPendingText(phone.db, workId);
  phone.gestures.requestExtension({ workId, reason: 'ILLNESS' });
  expect(text()).toMatch(/parte appena c’è rete/);
  await phone.sendAllThereIs();
  expect(text()).toMatch(/^Richiesta inviata/);
});

it('leads to the questions only of a task that has some', () => {
  const keys = (isTask: boolean, hasChecklist: boolean) => jumpsFor({ isTask, hasChecklist }).map(({ key }) => key);
  expect(keys(true, true)).toContain('checklist');
  expect(keys(true, false)).toEqual(['chi', 'lavoro', 'cronologia']);
  expect(keys(false, true)).toContain('rapporto');
});

const NOW = new Date('2026-03-07T12:00:00.000Z');
const [PAST, FUTURE] = ['2026-03-07T11:00:00.000Z', '2026-03-07T13:00:00.000Z'];
const asked = (status: FieldExtension['status']): FieldExtension => ({
  id: '1',
  status,
  reason: 'OTHER' satisfies ExtensionReason,
  note: null,
  newDeadlineAt: null,
  requestedAt: PAST,
  decidedAt: null,
});

it.each([
  ['its end is over', { plannedEndAt: PAST }, true],
  ['its end is to come', { plannedEndAt: FUTURE }, false],
  ['it has a start alone', { plannedEndAt: null }, true],
  ['it has no date', { plannedStartAt: null, plannedEndAt: null }, false],
  ['it is done', { status: 'done' as const }, false],
  ['the office hasn’t answered yet', { deadlineExtensions: [asked('GRANTED'), asked('REQUESTED')] }, false],
  ['the office said no', { deadlineExtensions: [asked('REJECTED')] }, true],
])('lets more time be asked for, or not, when %s', (_when, changes, expected) => {
  const work = { status: 'in_progress' as const, plannedStartAt: PAST, plannedEndAt: PAST, deadlineExtensions: [] };
  expect(canRequestExtension({ ...work, ...changes }, NOW)).toBe(expected);
});
