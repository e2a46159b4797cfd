/*
 * Sends the technicians' field operations to a simulated cloud as named people, and checks what
 * comes back or which rule refuses it. A new workday before each test keeps one test's segments,
 * scans and notes out of the next. day.done throws when the cloud refuses, so the preparing steps
 * are checks too, while day.refusalOf carries the operation out and gives undefined if it went
 * through. Some tests also reach into day.cloud.state directly.
 */
import { beforeEach, expect, it } from 'vitest';
import {
  PosFieldAddWorkNoteDocument,
  PosFieldAddWorkProductDocument,
  PosFieldAddWorkSegmentDocument,
  PosFieldAnswerWorkAssetChecklistDocument,
  PosFieldAnswerWorkChecklistDocument,
  PosFieldChangeWorkStatusDocument,
  PosFieldDeleteWorkSegmentDocument,
  PosFieldPlaceAssetByCensusDocument,
  PosFieldRecordAssetScanDocument,
  PosFieldRemoveWorkProductDocument,
  PosFieldRequestWorkDeadlineExtensionDocument,
  PosFieldUpdateWorkSegmentDocument,
  PosFieldWorkDocument,
  PosFieldWorksWindowDocument,
  PosMyWorkBlockDocument,
} from '../../../src/api/operations/works/field-works';
import { decideExtension } from './on-site/told';
import { openWorkday, type Workday } from './works-fixture';

let day: Workday;
beforeEach(() => {
  day = openWorkday();
});

/**
 * One hour exactly, which the closing test reads back as 3600 seconds.
 */
const hours = { workId: 'int-spine', startAt: '2026-03-06T13:00:00.000Z', endAt: '2026-03-06T14:00:00.000Z' };
/**
 * Starts an hour after the segment above ends, so that the row using it isn't refused for an
 * overlap instead.
 */
const later = { ...hours, startAt: '2026-03-06T15:00:00.000Z', endAt: '2026-03-06T16:00:00.000Z' };
const scan = { kind: 'WORK', method: 'QR', deviceAt: '2026-03-06T10:30:00.000Z' };
/**
 * Has no quantity although its mode is manual: sent as it stands it brings
 * manual_quantity_required, so the other rows add one.
 */
const line = { workId: 'int-spine', productId: 'filtro', quantityMode: 'manual' };
const blocked = { code: 'WORK_VALIDATION_ERROR', rule: 'work_overdue_blocked' };

// Each row is the rule expected, the operation and its input. The first segment ends when it
// starts, so one without length is refused as well. The overlap row sets 13:59 to 15:00 against
// 13:00 to 14:00 on another work: one shared minute is enough, since hours are compared by person
// and not by job.
it.each([
  ['segment_end_before_start', PosFieldAddWorkSegmentDocument, { ...hours, endAt: hours.startAt }],
  [
    'staff_member_segment_overlap',
    PosFieldAddWorkSegmentDocument,
    { ...hours, workId: 'int-montaggio', startAt: '2026-03-06T13:59:00.000Z', endAt: '2026-03-06T15:00:00.000Z' },
  ],
  ['segment_line_not_hourly', PosFieldAddWorkSegmentDocument, { ...later, workProductId: 'int-spine-trasporto' }],
  ['work_segment_not_mine', PosFieldUpdateWorkSegmentDocument, { id: 'int-in-due-ore-1', endAt: hours.endAt }],
  ['work_not_assigned_to_me', PosFieldAddWorkNoteDocument, { id: 'int-ieri', body: 'Ciao' }],
  ['work_task_not_allowed', PosFieldAddWorkProductDocument, { ...line, workId: 'man-cantina', quantity: '1' }],
  ['manual_quantity_required', PosFieldAddWorkProductDocument, line],
  ['price_missing_in_price_list', PosFieldAddWorkProductDocument, { ...line, productId: 'sopralluogo', quantity: '1' }],
  ['work_already_invoiced', PosFieldAddWorkProductDocument, { ...line, workId: 'int-fatturato', quantity: '1' }],
  ['work_checklist_closed', PosFieldAnswerWorkChecklistDocument, { workId: 'int-fatturato', answers: [] }],
  ['invalid_status_transition', PosFieldChangeWorkStatusDocument, { id: 'int-spine', status: 'scheduled' }],
  [
    'checklist_value_invalid',
    PosFieldAnswerWorkChecklistDocument,
    { workId: 'int-montaggio', answers: [{ fieldId: 'montaggio-2', value: ['levante/never-uploaded'] }] },
  ],
  ['asset_code_unknown', PosFieldRecordAssetScanDocument, { ...scan, id: 's', assetId: 'x', workId: 'int-spine' }],
])('%s', (rule, command, input) => {
  // The overlap row needs these hours to run into; the other rows get them too and must still meet
  // their own rule.
  day.done('bruno', PosFieldAddWorkSegmentDocument, { input: { ...hours, id: 'mine' } });
  expect(day.refusalOf('bruno', command, { input })).toMatchObject({ rule });
});

it('tells how many decimals a unit takes', () => {
  const input = { ...line, quantity: '1.5' };
  expect(day.refusalOf('bruno', PosFieldAddWorkProductDocument, { input })).toMatchObject({
    rule: 'invalid_quantity',
    details: { maxDecimals: 0 },
  });
});

it('does not know what is gone', () => {
  for (const gone of [PosFieldDeleteWorkSegmentDocument, PosFieldRemoveWorkProductDocument]) {
    expect(day.refusalOf('bruno', gone, { id: 'gone' })).toMatchObject({ code: 'NOT_FOUND' });
  }
});

it('closes a job once its assets are found and answered for and the hours are there', () => {
  const input = { id: 'int-spine', status: 'done' };
  // Really asks for the change each time: a refused try leaves the job open for the next, and the
  // last one is what makes it done below.
  const close = () => day.refusalOf('bruno', PosFieldChangeWorkStatusDocument, { input });
  expect(close()).toMatchObject({ rule: 'work_close_incomplete', details: { missing: ['answers', 'hours'] } });

  day.done('bruno', PosFieldAddWorkSegmentDocument, { input: hours });
  for (const assetId of ['spi-003', 'spi-004', 'fri-001']) {
    const found = { ...scan, id: `scan-${assetId}`, assetId, workId: 'int-spine' };
    day.done('bruno', PosFieldRecordAssetScanDocument, { input: found });
  }
  // An array has to match whole here, so this also proves that the hours are no longer missing.
  expect(close()).toMatchObject({ details: { missing: ['answers'] } });
  // No answers are sent for fri-001 and the job closes all the same: the report below says 2
  // assets, while the progress counts 3.
  for (const assetId of ['spi-003', 'spi-004']) {
    const answers = [{ fieldId: 'sanificazione-1', value: 'yes' }];
    const answered = { workId: 'int-spine', assetId, workProductId: 'int-spine-sanificazione', answers };
    day.done('bruno', PosFieldAnswerWorkAssetChecklistDocument, { input: answered });
  }
  expect(close()).toBeUndefined();
  expect(day.done('bruno', PosFieldWorkDocument, { id: 'int-spine' })).toMatchObject({
    status: 'done',
    totalSeconds: 3600,
    assetProgress: { expected: 3, done: 3 },
    reportText: 'Linea sanificata. (2 beni)',
  });
});

it('asks of a technician only what they may put there', () => {
  day.daysPass(-4);
  const input = { id: 'int-scaduto', status: 'done' };
  const [scanned, note] = [
    { ...scan, id: 's', assetId: 'fri-002', workId: 'int-scaduto' },
    { id: 'int-scaduto', body: 'Ritirato' },
  ];
  // A scan and a note are what this test sends before closing: no hours and no answers.
  day.done('irene', PosFieldRecordAssetScanDocument, { input: scanned });
  day.done('irene', PosFieldAddWorkNoteDocument, { input: note });
  expect(day.refusalOf('irene', PosFieldChangeWorkStatusDocument, { input })).toBeUndefined();
});

it('keeps who let a deadline pass to the late works, until those are closed or put off', () => {
  const block = () => day.done('irene', PosMyWorkBlockDocument, {});
  const note = (id: string) => day.refusalOf('irene', PosFieldAddWorkNoteDocument, { input: { id, body: 'Ciao' } });
  // Puts her on the job first: assignment is checked before the block, so without it the refusal
  // would be work_not_assigned_to_me.
  day.cloud.state.works.put({ ...day.cloud.state.works.get('int-in-due')!, assignedStaffIds: ['dip-irene'] });
  expect(block()).toEqual({ blocked: true, overdueWorkIds: ['int-scaduto'] });
  expect(note('int-in-due')).toMatchObject(blocked);
  expect(note('int-scaduto')).toBeUndefined();

  const input = { id: 'ext', workId: 'int-scaduto', reason: 'ILLNESS' };
  day.done('irene', PosFieldRequestWorkDeadlineExtensionDocument, { input });
  // Asking lifts nothing yet: a second request is refused while the first waits, and the block
  // stays until that one is decided.
  expect(
    day.refusalOf('irene', PosFieldRequestWorkDeadlineExtensionDocument, { input: { ...input, id: 'ext2' } }),
  ).toMatchObject({ rule: 'work_deadline_extension_pending' });
  expect(block().blocked).toBe(true);
  // A day after the opening, so that the new deadline lies ahead of the clock.
  decideExtension(day.cloud, 'int-scaduto', '2026-03-07T09:00:00.000Z');
  expect(block()).toEqual({ blocked: false, overdueWorkIds: [] });
  expect(note('int-in-due')).toBeUndefined();
});

it('shows everybody their own works', () => {
  // In UTC+1 these are whole days, from midnight on 5 March to the last millisecond of 13 March.
  const filter = { from: '2026-03-04T23:00:00.000Z', to: '2026-03-13T22:59:59.999Z' };
  const idsOf = (who: string) => day.done(who, PosFieldWorksWindowDocument, { filter }).map(({ id }) => id);
  expect(idsOf('piero')).toEqual(['man-furgone']);
  expect(idsOf('anna')).toEqual(['int-ieri', 'int-in-due', 'int-senza-fine', 'int-prossimo']);
  // Somebody else's work is answered with null, not refused: done would throw on a refusal.
  expect(day.done('anna', PosFieldWorkDocument, { id: 'int-spine' })).toBeNull();
});

it('moves an asset to where the census found it, for the one scan that found it', () => {
  const destination = { kind: 'CUSTOMER', addressId: 'mario-1' };
  const place = (scanId: string) => ({ input: { scanId, assetId: 'spi-004', destination } });
  const found = { ...scan, kind: 'CENSUS', id: 'census', assetId: 'spi-004' };
  day.done('bruno', PosFieldRecordAssetScanDocument, { input: found });
  // The scan id must be that of the recorded census scan, even when the asset is the right one.
  expect(day.refusalOf('bruno', PosFieldPlaceAssetByCensusDocument, place('other'))).toMatchObject({
    rule: 'asset_scan_conflict',
  });
  day.done('bruno', PosFieldPlaceAssetByCensusDocument, place('census'));
  // The input names just the address; the customer is worked out from it.
  expect(day.cloud.state.assets.get('spi-004')!.placement).toMatchObject({ customerId: 'mario' });
  expect(day.refusalOf('piero', PosFieldRecordAssetScanDocument, { input: found })).toMatchObject({
    code: 'PERMISSION_DENIED',
  });
});
