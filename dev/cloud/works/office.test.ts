/*
 * Plays the changes and searches of works against a fresh workday, mostly as the office and partly
 * as technicians. done carries out an operation as the named person and gives its answer,
 * refusalOf gives the refusal or undefined when there was none, and work reads a work back. The
 * expected ids, amounts and rules lean on the records of the fixture, so a change there can break
 * tests here.
 */
import { beforeEach, expect, it } from 'vitest';
import {
  PosArchiveChecklistTemplateDocument,
  PosChecklistTemplateDocument,
  PosDeleteChecklistTemplateDocument,
  PosSaveChecklistTemplateDocument,
} from '../../../src/api/operations/works/checklists';
import {
  PosAddWorkProductDocument,
  PosAddWorkSegmentDocument,
  PosAnswerWorkChecklistDocument,
  PosChangeWorkStatusDocument,
  PosCreateRecurringWorksDocument,
  PosCreateWorkDocument,
  PosRecordWorkDocument,
  PosRemoveWorkProductDocument,
  PosSendMyWorkReportDocument,
  PosSplitWorkProductAtHourBankDocument,
  PosUpdateWorkDocument,
} from '../../../src/api/operations/works/work-changes';
import {
  PosMyCustomersDocument,
  PosOfficeCustomersDocument,
  PosPromoteMyCustomerDocument,
} from '../../../src/api/operations/works/work-customers';
import {
  PosPreviewRecurringWorksDocument,
  PosStaffMembersDocument,
} from '../../../src/api/operations/works/work-planning';
import { PosWorksDocument } from '../../../src/api/operations/works/works';
import { openWorkday, type Workday } from './works-fixture';

let day: Workday;
// A new workday for each test, table rows included, so that no change made in one can be seen by
// another.
beforeEach(() => {
  day = openWorkday();
});

/**
 * An hour and a half, which makes 5400 seconds and a quantity of 1.50 on the line. Other tests use
 * it as hours of a segment or as planned dates.
 */
const slot = { startAt: '2026-03-06T13:00:00.000Z', endAt: '2026-03-06T14:30:00.000Z' };

it('records hours, their line, the text and the end of a work in one go, or nothing of it', () => {
  const record = { workId: 'int-montaggio', productId: 'manodopera', ...slot, performedWork: 'Montata.' };
  const before = day.work('int-montaggio');
  // markDone is what brings the refusal: the two checklist questions have no answer yet.
  const done = { ...record, staffMemberId: 'dip-bruno', markDone: true };
  expect(day.refusalOf('nadia', PosRecordWorkDocument, { input: done })).toMatchObject({
    rule: 'work_checklist_incomplete',
    details: { missingFieldIds: ['montaggio-1', 'montaggio-2'], missingAssetIds: [] },
  });
  // Hours, line and text came in the same input as the refused end, so an unchanged work proves
  // that none of them stayed behind.
  expect(day.work('int-montaggio')).toEqual(before);

  // Without markDone the checklist doesn't matter, and the call now fails for want of a staff
  // member; the next one names him and passes.
  expect(day.refusalOf('nadia', PosRecordWorkDocument, { input: record })).toMatchObject({
    rule: 'segment_staff_member_required',
  });
  day.done('nadia', PosRecordWorkDocument, { input: { ...record, staffMemberId: 'dip-bruno' } });
  const { lines, totalSeconds, performedWork, amount } = day.work('int-montaggio');
  expect({ totalSeconds, performedWork }).toEqual({ totalSeconds: 5400, performedWork: 'Montata.' });
  // 1.50 hours at 42.00 make 63.00. The new line is expected at the end of the list.
  expect(lines.at(-1)).toMatchObject({ name: 'Manodopera', resolvedQuantity: '1.50', amountCents: 6300 });
  // 60.00, 18.50 and 63.00, with 22 % on top.
  expect(amount).toMatchObject({ netCents: 14150, vatCents: 3113, grossCents: 17263 });
});

it('bills the hours that the package no longer pays for on a line of their own', () => {
  const id = 'int-oltre-pacchetto-manodopera';
  // A function and not a value, because the lines are read again after the split.
  const lines = () =>
    day
      .work('int-oltre-pacchetto')
      .lines.map(({ resolvedQuantity, amountCents, hourBankOverrun }) => [
        resolvedQuantity,
        amountCents,
        hourBankOverrun?.billableHours ?? null,
      ]);
  // Twelve hours at no charge, of which two go beyond the package.
  expect(lines()).toEqual([['12.00', 0, '2.00']]);
  day.done('nadia', PosSplitWorkProductAtHourBankDocument, { id });
  // The first line keeps the ten hours that the package covers, at 0. The other two become a line
  // at 42.00 an hour, so 84.00, and neither is marked as an overrun any more.
  expect(lines()).toEqual([
    ['10.00', 0, null],
    ['2.00', 8400, null],
  ]);
  // The line keeps its id but has nothing left to split, so doing it twice is refused instead of
  // billing twice.
  expect(day.refusalOf('nadia', PosSplitWorkProductAtHourBankDocument, { id })).toMatchObject({
    rule: 'work_line_not_over_hour_bank',
  });
});

// Each row is the rule expected, the operation and its variables; the rule serves as the name of
// the test too.
it.each([
  ['line_has_imputed_segments', PosRemoveWorkProductDocument, { id: 'int-in-due-manodopera' }],
  ['work_already_invoiced', PosUpdateWorkDocument, { input: { id: 'int-fatturato', instructions: 'Altro' } }],
  ['work_canceled_read_only', PosUpdateWorkDocument, { input: { id: 'int-annullato', instructions: 'Altro' } }],
  ['work_not_completable', PosChangeWorkStatusDocument, { input: { id: 'int-prossimo', status: 'done' } }],
  ['work_intervention_not_allowed', PosUpdateWorkDocument, { input: { id: 'int-ieri', remindDaysBefore: 1 } }],
  ['work_address_not_found', PosUpdateWorkDocument, { input: { id: 'int-ieri', addressId: 'mario-1' } }],
  [
    'from_segments_requires_hourly_service',
    PosAddWorkProductDocument,
    { input: { workId: 'int-ieri', productId: 'filtro', quantityMode: 'from_segments' } },
  ],
])('%s', (rule, document, variables) => {
  expect(day.refusalOf('nadia', document, variables)).toMatchObject({ code: 'WORK_VALIDATION_ERROR', rule });
});

// The same invoiced work that refuses new instructions in the table above still takes a segment.
it('lets hours be put right after the invoice', () => {
  const input = { workId: 'int-fatturato', staffMemberId: 'dip-anna', ...slot };
  expect(day.refusalOf('nadia', PosAddWorkSegmentDocument, { input })).toBeUndefined();
});

// Setting the dates is enough: the input names no status, yet the work comes back as scheduled.
it('schedules a work that is given a date', () => {
  const dates = { plannedStartAt: slot.startAt, plannedEndAt: slot.endAt };
  expect(day.done('nadia', PosUpdateWorkDocument, { input: { id: 'int-di-nessuno', ...dates } }).status).toBe(
    'scheduled',
  );
});

it('gives tasks and jobs each their own rights', () => {
  const task = { kind: 'TASK', title: 'Pulire il furgone' };
  const job = { instructions: 'Cambiare il tubo' };
  const created = day.done('bruno', PosCreateWorkDocument, { input: task });
  // The input named neither dates nor staff. The task therefore waits to be scheduled and falls to
  // the person who created it.
  expect(day.work(created.id)).toMatchObject({ kind: 'TASK', status: 'to_schedule', assignedStaffIds: ['dip-bruno'] });
  // Both kinds are tried, since being refused one says nothing about the other.
  for (const input of [task, job]) {
    expect(day.refusalOf('piero', PosCreateWorkDocument, { input })).toMatchObject({ code: 'PERMISSION_DENIED' });
  }
  // Differs from the plain job only in naming a colleague, which is what asks for the extra
  // permission.
  const others = { ...job, assignedStaffIds: ['dip-anna'] };
  expect(day.refusalOf('bruno', PosCreateWorkDocument, { input: others })).toMatchObject({
    permission: 'workSelf.assignOthers',
  });
  expect(day.refusalOf('bruno', PosStaffMembersDocument, {})).toMatchObject({ code: 'PERMISSION_DENIED' });
  // One finished work read by two people: the technician gets null for doneAt where the office
  // gets the time.
  expect(day.work('int-fatturato', 'bruno').doneAt).toBeNull();
  expect(day.work('int-fatturato').doneAt).not.toBeNull();
});

// Each row names what is searched by, then the filter and the ids expected. The words of a search
// may match in different places, one in the customer and another in the street, and a time range
// needs only to touch the planned time.
it.each([
  ['a number', { search: '#1043' }, ['int-in-due']],
  [
    'words of the customer and the street',
    { search: 'mario brigida' },
    ['int-montaggio', 'int-senza-fine', 'int-di-nessuno'],
  ],
  [
    'any hour of its planned time',
    { from: '2026-03-06T09:30:00.000Z', to: '2026-03-06T10:00:00.000Z' },
    ['int-in-due'],
  ],
  ['its late end', { overdue: true }, ['int-scaduto']],
  ['nothing billed yet', { invoiced: false, statuses: ['done'] }, ['int-oltre-pacchetto']],
])('finds a work by %s', (_, filter, ids) => {
  // toEqual compares the order as well, so a row with several ids also fixes how the works are
  // sorted.
  expect(day.done('nadia', PosWorksDocument, { filter }).map(({ id }) => id)).toEqual(ids);
});

const weekly = { startAt: '2026-03-20T07:00:00.000Z', frequency: 'weekly', interval: 1 };

// The first series starts at 07:00 UTC, which is 08:00 in Italy; after the change of 29 March the
// same 08:00 is 06:00 UTC. Its end, 00:30 on 3 April, lies before that day's work and still lets
// it in. The second counts from the 31st each time: February gets the 28th, but March returns to
// the 31st instead of staying on the 28th.
it.each([
  [
    'keeps its hour when the clocks change, up to any hour of the last day',
    { ...weekly, endMode: 'date', endDate: '2026-04-03T00:30:00.000Z' },
    ['2026-03-20T07:00:00.000Z', '2026-03-27T07:00:00.000Z', '2026-04-03T06:00:00.000Z'],
  ],
  [
    'falls on the last day of a month that is too short',
    { startAt: '2026-01-31T08:00:00.000Z', frequency: 'monthly', interval: 1, endMode: 'count', count: 3 },
    ['2026-01-31T08:00:00.000Z', '2026-02-28T08:00:00.000Z', '2026-03-31T07:00:00.000Z'],
  ],
])('a series %s', (_, rule, times) => {
  expect(day.done('nadia', PosPreviewRecurringWorksDocument, { rule })).toEqual(times);
});

it('creates a series whole, and none that is too long', () => {
  const template = { title: 'Pulire i filtri' };
  // Only the count varies: 200 is the longest series accepted, and 201 is refused.
  const create = (count: number) => ({ input: { rule: { ...weekly, endMode: 'count', count }, template } });
  expect(day.done('nadia', PosCreateRecurringWorksDocument, create(200))).toHaveLength(200);
  expect(day.refusalOf('nadia', PosCreateRecurringWorksDocument, create(201))).toMatchObject({
    rule: 'recurrence_limit_exceeded',
  });
});

it('keeps an answered question for the works that answered it, and a used template for good', () => {
  const value = 'Luci posteriori da rifare';
  const answers = [{ fieldId: 'furgone-5', value }];
  day.done('piero', PosAnswerWorkChecklistDocument, { input: { workId: 'man-furgone', answers } });
  const { name, fields } = day.done('nadia', PosChecklistTemplateDocument, { id: 'furgone' })!;
  // hasAnswers is worked out across works: one answer on man-furgone marks the question in the
  // template itself.
  expect(fields.filter(({ hasAnswers }) => hasAnswers).map(({ id }) => id)).toEqual(['furgone-5']);

  // The new version keeps two questions and so drops furgone-5, the answered one. hasAnswers is
  // taken off because it belongs to the view and not to the input.
  const kept = fields.slice(0, 2).map(({ hasAnswers: _hasAnswers, ...field }) => field);
  day.done('nadia', PosSaveChecklistTemplateDocument, { input: { id: 'furgone', name, fields: kept } });
  // The work follows the new template but still shows the dropped question at the end, with its
  // answer.
  expect(day.work('man-furgone').checklist!.fields.map(({ fieldId, answer }) => [fieldId, answer?.value])).toEqual([
    ['furgone-1', undefined],
    ['furgone-2', undefined],
    ['furgone-5', value],
  ]);

  // Undefined means that the template was deleted.
  const remove = (id: string) => day.refusalOf('nadia', PosDeleteChecklistTemplateDocument, { id });
  // Archiving comes first; once that is done, the use by a work still stands in the way, and
  // archiving doesn't lift it.
  expect(remove('furgone')).toMatchObject({ code: 'DELETE_BLOCKED', rule: 'not_archived' });
  day.done('nadia', PosArchiveChecklistTemplateDocument, { id: 'furgone' });
  expect(remove('furgone')).toMatchObject({ code: 'DELETE_BLOCKED', rule: 'in_use' });
  expect(remove('vecchio-inventario')).toBeUndefined();
});

it('shows technicians only their own customers, and lets them complete those', () => {
  const names = day.done('anna', PosMyCustomersDocument, { search: null }).map(({ displayName }) => displayName);
  expect(names).toEqual(['Bar Sport', 'Circolo Nautico Sturla', 'Mario']);
  expect(day.refusalOf('anna', PosOfficeCustomersDocument, { search: null })).toMatchObject({
    code: 'PERMISSION_DENIED',
  });
  const legal = {
    legalStreet: 'Via San Vincenzo',
    legalHouseNumber: '44',
    legalPostalCode: '16121',
    legalCity: 'Genova',
  };
  const person = { firstName: 'Gino', lastName: 'Bo', fiscalCode: 'BOXGNI60A01D969X', ...legal };
  // more is spread last, so it can add a field to the person's data, such as an explicit null.
  const promote = (id: string, more = {}) => ({ input: { id, ...person, ...more } });
  expect(day.refusalOf('anna', PosPromoteMyCustomerDocument, promote('teresa-costa'))).toMatchObject({
    permission: 'workSelf.customerRead [customerId]',
  });
  // Leaving companyName out is refused as a conflict, while the same input with companyName null
  // passes and the customer is then named after the person. Absent and null must therefore stay
  // distinct on the way in.
  expect(day.refusalOf('anna', PosPromoteMyCustomerDocument, promote('bar-sport'))).toMatchObject({
    rule: 'customer_type_conflict',
  });
  expect(day.done('anna', PosPromoteMyCustomerDocument, promote('bar-sport', { companyName: null }))).toMatchObject({
    lite: false,
    displayName: 'Gino Bo',
  });
});

it('mails the report of a finished work to the customer', () => {
  day.done('nadia', PosSendMyWorkReportDocument, { workId: 'int-fatturato' });
  // Matching against a list of one also proves that no second mail went out.
  expect([...day.cloud.state.emails]).toMatchObject([{ to: 'barsport@posta.test', body: 'Cambiati i due filtri.' }]);
  // Checks only that there is a refusal, not which rule it names.
  expect(day.refusalOf('nadia', PosSendMyWorkReportDocument, { workId: 'int-ieri' })).toBeDefined();
});
