/*
 * Checks the pure functions behind the record dialog: the proposed hours and chips, the choices of
 * service and technician, and the input that is sent. Nothing is rendered and no server is called.
 * Expected times depend on the fixed clock and time zone below, and the input cases each change a
 * few fields of one base record.
 */
import { expect, it } from 'vitest';
import type { StaffMember, WorkCatalogItem } from '../../../../../api/operations/works/work-planning';
import type { RemoteLine } from '../../../../../api/operations/works/works';
import { wallKey } from '../../../../../domain/works/times/day-time';
import { defaultStaffId, serviceChoices, staffChoices } from './record-choices';
import { buildRecordInput, type RecordedWork } from './record-input';
import { applyRecordChip, hasPlannedSlot, hoursLabel, openingHours } from './record-window';

const ROME = 'Europe/Rome';
/**
 * 10:07 in Rome, which is one hour ahead of UTC until the end of March.
 */
const NOW = new Date('2026-03-06T09:07:00.000Z');

// A plan with both ends in order is proposed on its own day, 08:00Z to 10:00Z as 09:00 to 11:00.
// Without an end, or with one that comes first, the proposal is the hour up to now, 09:07 to
// 10:07.
it.each([
  ['2026-03-05T08:00:00Z', '2026-03-05T10:00:00Z', '2026-03-05T09:00 2026-03-05T11:00'],
  ['2026-03-05T08:00:00Z', null, '2026-03-06T09:07 2026-03-06T10:07'],
  ['2026-03-05T08:00:00Z', '2026-03-05T07:00:00Z', '2026-03-06T09:07 2026-03-06T10:07'],
])('proposes for a work planned from %s to %s the hours %s', (plannedStartAt, plannedEndAt, hours) => {
  const { start, end } = openingHours({ plannedStartAt, plannedEndAt }, NOW, ROME);
  expect(`${wallKey(start)} ${wallKey(end)}`).toBe(hours);
});

it('lengthens hours past midnight, and knows no slot whose end comes first', () => {
  const start = { day: '2026-03-06', minutes: 22 * 60 };
  const end = { day: '2026-03-06', minutes: 23 * 60 + 45 };
  // 23:45 is minute 1425; 30 more make 1455, which is minute 15 of the next day. The planned ends
  // are null because this chip doesn't need them.
  const longer = applyRecordChip('+30m', { start, end }, { start: null, end: null });
  expect(longer).toEqual({ start, end: { day: '2026-03-07', minutes: 15 } });
  // The same ends swapped: 23:45 to 22:00 is a negative length.
  expect(hasPlannedSlot({ start: end, end: start })).toBe(false);
  expect([0, 5400, 7200].map(hoursLabel)).toEqual(['0 m', '1 h 30 m', '2 h']);
});

it('puts hours on the part of a divided service that is counted from them, and on a fixed one where there is no other', () => {
  // Both lines share this product, and that is what serviceChoices compares to decide whether a
  // fixed line has a counted one beside it.
  const line = { productId: 'manodopera', name: 'Manodopera', hourly: true, imputedSeconds: 0 };
  const counted = { ...line, id: 'counted', quantityMode: 'from_segments' } as RemoteLine;
  const fixed = { ...line, id: 'fixed', quantityMode: 'manual' } as RemoteLine;
  const keys = (...lines: RemoteLine[]) => serviceChoices(lines, [], '').map(({ key }) => key);
  // Next to the counted line the fixed one disappears; alone, it is offered.
  expect([keys(counted, fixed), keys(fixed)]).toEqual([['line:counted'], ['line:fixed']]);
});

it('offers a service that the work has already only once', () => {
  const line = {
    id: 'l1',
    productId: 'manodopera',
    name: 'Manodopera',
    hourly: true,
    imputedSeconds: 60,
  } as RemoteLine;
  // Not hourly on the work although the catalog has it as hourly. It is offered neither as a line
  // nor as a service, since its product is on the work already.
  const filter = { id: 'l2', productId: 'viaggio', name: 'Viaggio', hourly: false } as RemoteLine;
  const catalog = ['manodopera', 'viaggio', 'notturno'].map(
    (productId) => ({ productId, name: productId, hourly: true }) as WorkCatalogItem,
  );
  const keys = (search: string) => serviceChoices([line, filter], catalog, search).map(({ key }) => key);
  // Of the three catalog services only "notturno" has no line, so it alone gets a service key,
  // after the lines of the work.
  expect(keys('')).toEqual(['line:l1', 'service:notturno']);
  // The search ignores case and the spaces around it.
  expect(keys(' MANO ')).toEqual(['line:l1']);
});

const person = (id: string) => ({ id, firstName: id, lastName: null });
/**
 * Two people have left. Only the one that a work is assigned to may still turn up among the
 * choices.
 */
const staff = [
  { ...person('anna'), active: false },
  { ...person('bruno'), active: true },
  { ...person('irene'), active: false },
] as StaffMember[];

// One assigned person is the default even with others on offer, and two assigned leave it open.
// With nobody assigned, the single active colleague is taken.
it.each([
  [['anna'], ['anna', 'bruno'], 'anna'],
  [['anna', 'bruno'], ['anna', 'bruno'], null],
  [[], ['bruno'], 'bruno'],
])('gives the hours on a work of %j to one of %j, at first to %s', (assigned, offered, first) => {
  const choices = staffChoices(assigned.map(person), staff);
  // Compares the order too: assigned people must come before the rest.
  expect(choices.map(({ id }) => id)).toEqual(offered);
  expect(defaultStaffId(assigned.map(person), choices)).toBe(first);
});

/**
 * Valid as it stands, with two fields that must leave no trace: the note is blank, and the
 * performed text differs from the work's only by a space at the end. Minutes 540 to 600 are 09:00
 * to 10:00 in Rome.
 */
const RECORDED: RecordedWork = {
  work: { id: 'int-1', performedWork: 'Fatto tutto', status: 'scheduled' },
  timeZone: ROME,
  window: { start: { day: '2026-03-06', minutes: 540 }, end: { day: '2026-03-06', minutes: 600 } },
  target: { productId: 'manodopera' },
  note: ' ',
  skipHours: false,
  markDone: false,
  performed: 'Fatto tutto ',
  canReport: true,
  office: false,
  staffMemberId: null,
};
/**
 * A work that is closed already, with a new text. Although markDone is set, the expected input
 * must not repeat it.
 */
const DONE: Partial<RecordedWork> = {
  work: { ...RECORDED.work, status: 'done' },
  skipHours: true,
  markDone: true,
  performed: 'Anche i filtri',
};
/**
 * The base window in UTC, an hour behind Rome: 09:00 becomes 08:00Z.
 */
const HOURS = { workId: 'int-1', startAt: '2026-03-06T08:00:00.000Z', endAt: '2026-03-06T09:00:00.000Z' };

// An object is the input to send, null means nothing to send, and a string is the problem. In the
// case of the skipped hour, 179 is 02:59 and 195 is 03:15 on the night when Rome jumps from 02:00
// to 03:00. With the offset from before the jump, 02:59 is 01:59Z, while 03:15 is 01:15Z, so the
// end comes first although its minute is higher.
it.each<[what: string, changes: Partial<RecordedWork>, expected: unknown]>([
  ['hours alone', {}, { ...HOURS, productId: 'manodopera' }],
  [
    'hours of a colleague on a line, and the end of the work',
    { target: { workProductId: 'l1' }, office: true, staffMemberId: 'anna', note: ' Freddo ', markDone: true },
    { ...HOURS, workProductId: 'l1', staffMemberId: 'anna', note: 'Freddo', markDone: true },
  ],
  [
    'hours, and what was done in them',
    { markDone: true, performed: ' Anche i filtri ' },
    { ...HOURS, productId: 'manodopera', markDone: true, performedWork: 'Anche i filtri' },
  ],
  ['the end alone', { skipHours: true, markDone: true, target: null }, { workId: 'int-1', markDone: true }],
  ['nothing, where others have told the hours', { skipHours: true }, null],
  ['nothing of what is done', { ...DONE, performed: 'Fatto tutto' }, null],
  ['what was done, once the work is', DONE, { workId: 'int-1', performedWork: 'Anche i filtri' }],
  ['no service', { target: null }, 'Scegli un servizio.'],
  [
    'hours that end in the hour that the clocks skip',
    { window: { start: { day: '2026-03-29', minutes: 179 }, end: { day: '2026-03-29', minutes: 195 } } },
    "L'ora di fine deve essere dopo quella di inizio.",
  ],
  ['nobody’s hours', { office: true }, 'Scegli il tecnico a cui vanno le ore.'],
])('records %s', (_what, changes, expected) => {
  // Changes replace whole fields, so a case that alters the window or the work must give all of
  // it.
  const built = buildRecordInput({ ...RECORDED, ...changes });
  expect(built.ok ? built.input : built.problem).toEqual(expected);
});
