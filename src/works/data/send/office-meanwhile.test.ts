import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CloudState } from '../../../../dev/cloud/state';
import type { FieldWork } from '../../../domain/works/field-work';
import { log } from '../../../platform/log';
import { flag, park } from '../../../sync/outbox/queue/command-moves';
import { pendingKinds, queuedInLane } from '../../../sync/outbox/queue/outbox-queries';
import { sendAll } from '../../../sync/send/send-passes';
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../stuck/settle-issue';
import { workQueueIssues } from '../stuck/work-queue-issues';
import { openPhoneWithCloud, type PhoneWithCloud } from '../technician-fixture';

const workId = 'int-spine';
const at = (clock: string) => `2026-03-06T${clock}:00.000Z`;
const morning = { workId, startAt: at('06:00'), endAt: at('07:00') };
const hours = { workId, startAt: at('08:00'), endAt: at('09:00') };

let phone: PhoneWithCloud;
let state: CloudState;
beforeEach(async () => {
  vi.useFakeTimers({ now: Date.parse(at('10:00')), toFake: ['Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  ({ state } = phone.cloud);
  const work = state.works.get(workId)!;
  const [question] = state.checklistTemplates.get('furgone')!.fields.filter(({ kind }) => kind === 'TEXT');
  const fields = ['a', 'b'].map((id) => ({ ...question!, id }));
  state.checklistTemplates.put({ ...state.checklistTemplates.get('furgone')!, id: 'giro', fields });
  state.works.put({ ...work, checklistTemplateId: 'giro', assets: work.assets.slice(0, 1) });
  state.customers.put({ ...state.customers.get(work.customerId!)!, kind: 'fiscal' });
  for (const [serviceId, quantity] of [
    ['manodopera', null],
    ['filtro', '1'],
  ] as const) {
    const quantityMode = quantity === null ? 'from_segments' : 'manual';
    const line = {
      id: serviceId,
      workId,
      serviceId,
      quantity,
      quantityMode,
      included: false,
      splitFromId: null,
    } as const;
    state.workLines.put(line);
  }
  await phone.pull();
});
afterEach(() => void vi.useRealTimers());

const lineOf = (serviceId: string) =>
  state.workLines.where('workId', workId).find((line) => line.serviceId === serviceId)!;

/** Whoever corrects a line in the office puts another one in its place. */
function replaceLine(serviceId: string, quantity = lineOf(serviceId).quantity): void {
  const line = lineOf(serviceId);
  state.workLines.delete(line.id);
  state.workLines.put({ ...line, id: `${line.id}-2`, quantity });
}

function readAsset(): void {
  const asset = { workId, assetId: 'spi-003', workProductId: 'int-spine-sanificazione' };
  phone.gestures.recordScan({ ...asset, kind: 'WORK', method: 'QR', fix: null });
  phone.gestures.answerAssetChecklist({ ...asset, answers: [{ fieldId: 'sanificazione-1', value: 'yes' }] });
}

/** What the phone says last, however the gesture before it fares. */
async function finish(): Promise<void> {
  phone.gestures.addSegment(hours);
  phone.gestures.addNote({ workId, body: 'Finito', inReport: false });
  phone.gestures.changeStatus({ workId, status: 'done' });
  // What goes again in another form has its next turn later.
  for (let turn = 0; turn < 4; turn++) await phone.sendAllThereIs();
}

const issues = () => workQueueIssues(phone.db);
const filters = (work: FieldWork) =>
  work.lines.filter(({ productId }) => productId === 'filtro').map((line) => line.quantity);

interface Meanwhile {
  office(): void;
  gesture(): void;
  /** How what is stuck begins; a notice only wants to be read. */
  stuck?: { text: string; isNotice?: true };
  /** What is there in the end. */
  there?: (work: FieldWork) => unknown;
  as?: unknown;
}

const answers = [
  { fieldId: 'a', value: 'Cambiata la guarnizione' },
  { fieldId: 'b', value: 'Niente' },
];
const told = ({ checklists }: FieldWork) =>
  checklists.flatMap(({ perAsset, checklist }) =>
    perAsset ? [] : checklist.fields.map(({ answer }) => answer?.value),
  );

it.each<[string, Meanwhile]>([
  [
    'corrects the service that an asset belongs to',
    { office: () => replaceLine('sanificazione', '3'), gesture: readAsset },
  ],
  [
    'corrects the service that the hours are for',
    {
      office: () => replaceLine('manodopera'),
      gesture: () => phone.gestures.addSegment({ ...morning, workProductId: 'manodopera' }),
      there: ({ segments }) => segments.map(({ workProductId }) => workProductId),
      as: ['manodopera-2', 'manodopera-2'],
    },
  ],
  [
    'takes away one question of two',
    {
      office() {
        const template = state.checklistTemplates.get('giro')!;
        state.checklistTemplates.put({ ...template, fields: template.fields.slice(1) });
      },
      gesture: () => phone.gestures.answerChecklist({ workId, answers }),
      stuck: { text: 'L’ufficio ha tolto questa domanda', isNotice: true },
      there: told,
      as: ['Niente'],
    },
  ],
  [
    'bills the work',
    {
      office: () => state.works.put({ ...state.works.get(workId)!, invoicedAt: at('09:00') }),
      gesture: () => phone.gestures.setServiceQuantity({ workId, productId: 'tubo', quantity: '2' }),
      stuck: { text: 'Questo intervento è già stato fatturato' },
    },
  ],
  [
    'enters the same hours',
    {
      office: () =>
        state.workSegments.put({
          ...morning,
          id: 'office',
          staffMemberId: 'dip-bruno',
          note: null,
          workProductId: null,
        }),
      gesture: () => phone.gestures.addSegment(morning),
      there: ({ segments }) => segments.length,
      as: 2,
    },
  ],
  [
    'enters other hours in their place',
    {
      office: () =>
        state.workSegments.put({
          ...morning,
          id: 'office',
          staffMemberId: 'dip-bruno',
          note: null,
          workProductId: null,
          startAt: at('06:30'),
        }),
      gesture: () => phone.gestures.addSegment(morning),
      stuck: { text: 'Il periodo 07:00–08:00' },
    },
  ],
  [
    'enters the same hours for a colleague, and others for the technician elsewhere',
    {
      office() {
        const entered = { ...morning, note: null, workProductId: null };
        state.workSegments.put({ ...entered, id: 'colleague', staffMemberId: 'dip-anna' });
        state.workSegments.put({ ...entered, id: 'elsewhere', staffMemberId: 'dip-bruno', workId: 'int-montaggio' });
      },
      gesture: () => phone.gestures.addSegment(morning),
      stuck: { text: 'Il periodo 07:00–08:00' },
    },
  ],
  [
    'takes the work a step further',
    {
      office: () => state.works.put({ ...state.works.get(workId)!, status: 'done' }),
      gesture: () => phone.gestures.changeStatus({ workId, status: 'in_progress' }),
    },
  ],
  [
    'takes the price off the list',
    {
      office: () => state.workServices.put({ ...state.workServices.get('tubo')!, unitPriceCents: null }),
      gesture: () => phone.gestures.setServiceQuantity({ workId, productId: 'tubo', quantity: '2' }),
      stuck: { text: 'Questo prodotto non ha un prezzo' },
    },
  ],
])(
  'lets hours, notes and "Fatto" arrive although the office %s',
  async (_what, { office, gesture, stuck, there, as }) => {
    if (gesture !== readAsset) readAsset();
    await phone.sendAllThereIs();
    office();
    gesture();
    await finish();
    expect(pendingKinds(phone.db, `work:${workId}`)).toEqual([]);
    const work = await phone.inCloud(workId);
    expect(work).toMatchObject({ status: 'done', notes: [{ body: 'Finito' }], assetProgress: { done: 1 } });
    expect(work.segments.map(({ startAt }) => startAt)).toContain(hours.startAt);
    if (there) expect(there(work)).toEqual(as);
    const { text, isNotice = false } = stuck ?? {};
    expect(issues()).toMatchObject(text ? [{ text: expect.stringMatching(`^${text}`), isNotice }] : []);
    if (text) expect(discardWorkQueueIssue(phone.db, issues()[0]!)).toBe(true);
    expect(issues()).toEqual([]);
  },
);

it('tells whoever corrects hours that the office has deleted', async () => {
  readAsset();
  const id = phone.gestures.addSegment(morning);
  await phone.sendAllThereIs();
  state.workSegments.delete(id);
  phone.gestures.updateSegment({ id, workId, endAt: at('07:30') });
  await finish();
  expect(issues()).toMatchObject([{ isNotice: true, text: expect.stringMatching('^Le ore che hai corretto') }]);
  expect((await phone.inCloud(workId)).status).toBe('done');
});

it.each([
  ['theirs', discardWorkQueueIssue, ['3']],
  ['their own', retryWorkQueueIssue, ['2']],
])('asks the later of two who correct a quantity, who settles for %s', async (_whose, settle, expected) => {
  readAsset();
  await phone.sendAllThereIs();
  replaceLine('filtro', '3');
  phone.gestures.setServiceQuantity({ workId, productId: 'filtro', quantity: '2', replacesLineId: 'filtro' });
  await finish();
  expect(await phone.inCloud(workId)).toMatchObject({ status: 'done' });
  expect(filters(await phone.inCloud(workId))).toEqual(['3']);
  expect(issues()).toMatchObject([{ text: expect.stringContaining('adesso è 3, tu hai scritto 2') }]);
  expect(settle(phone.db, issues()[0]!)).toBe(true);
  await phone.sendAllThereIs();
  expect([filters(await phone.inCloud(workId)), issues()]).toEqual([expected, []]);
});

it.each(['2', '3'])(
  'tells a line of the same product from the one that was corrected, whose quantity is %s',
  async (other) => {
    state.workLines.put({ ...lineOf('filtro'), id: 'upstairs', quantity: other });
    await phone.pull();
    readAsset();
    await phone.sendAllThereIs();
    state.workLines.delete('filtro');
    phone.gestures.setServiceQuantity({ workId, productId: 'filtro', quantity: '2', replacesLineId: 'filtro' });
    await finish();
    expect([filters(await phone.inCloud(workId)).toSorted(), issues()]).toEqual([['2', other], []]);
  },
);

it.each([
  ['theirs', discardWorkQueueIssue, '3', ['3']],
  ['their own', retryWorkQueueIssue, '3', ['4']],
  ['theirs', discardWorkQueueIssue, '2', ['2']],
  ['their own', retryWorkQueueIssue, '2', ['4']],
])('asks once whoever has corrected a quantity twice, who settles for %s', async (_whose, settle, theirs, expected) => {
  readAsset();
  await phone.sendAllThereIs();
  replaceLine('filtro', theirs);
  const first = { workId, productId: 'filtro', quantity: '2', replacesLineId: 'filtro' };
  const replacesLineId = phone.gestures.setServiceQuantity(first);
  vi.setSystemTime(at('10:01'));
  phone.gestures.setServiceQuantity({ ...first, quantity: '4', replacesLineId });
  await finish();
  expect(issues()).toMatchObject([{ text: expect.stringContaining(`adesso è ${theirs}, tu hai scritto 4`) }]);
  expect(settle(phone.db, issues()[0]!)).toBe(true);
  await phone.sendAllThereIs();
  expect([filters(await phone.inCloud(workId)), issues()]).toEqual([expected, []]);
});

it('keeps two quantities apart that were corrected in the same instant', async () => {
  state.workLines.put({ ...lineOf('filtro'), id: 'tubo', serviceId: 'tubo' });
  await phone.pull();
  readAsset();
  await phone.sendAllThereIs();
  for (const productId of ['filtro', 'tubo']) {
    replaceLine(productId, '3');
    phone.gestures.setServiceQuantity({ workId, productId, quantity: '2', replacesLineId: productId });
  }
  await finish();
  expect(discardWorkQueueIssue(phone.db, issues()[0]!)).toBe(true);
  expect(retryWorkQueueIssue(phone.db, issues()[0]!)).toBe(true);
  await phone.sendAllThereIs();
  expect([lineOf('filtro').quantity, lineOf('tubo')?.quantity, issues()]).toEqual(['3', '2', []]);
});

it.each([
  ['gives the work to somebody else', { assignedStaffIds: ['dip-anna'] }, 'Questo intervento non è più assegnato a te'],
  ['cancels the work', { status: 'canceled' }, 'Questo intervento è annullato'],
] as const)(
  'keeps all that was done when the office %s, and sends it once it is given back',
  async (_what, change, text) => {
    readAsset();
    await phone.sendAllThereIs();
    const work = state.works.get(workId)!;
    state.works.put({ ...work, ...change });
    await finish();
    // One question for all of it.
    expect(issues()).toMatchObject([
      {
        text: expect.stringMatching(`^${text}`),
        willLose: ['1 periodo di ore', '1 nota', '1 cambio di stato'],
      },
    ]);
    state.works.put(work);
    await phone.pull();
    await phone.sendAllThereIs();
    expect(issues()).toEqual([]);
    expect(await phone.inCloud(workId)).toMatchObject({
      status: 'done',
      notes: [{ body: 'Finito' }],
      totalSeconds: 3600,
    });
  },
);

it('asks the technician what the office asks since they have declared the work done', async () => {
  readAsset();
  phone.gestures.answerChecklist({ workId, answers });
  const template = state.checklistTemplates.get('giro')!;
  const fields = [...template.fields, { ...template.fields[0]!, id: 'c', required: true }];
  state.checklistTemplates.put({ ...template, fields });
  await finish();
  expect(issues()).toMatchObject([{ text: expect.stringContaining('mancano risposte') }]);
  vi.setSystemTime(at('10:01'));
  await phone.pull();
  const copy = phone.onPhone(workId);
  expect([copy.status, told(copy)]).toEqual(['scheduled', [...answers.map(({ value }) => value), undefined]]);
  phone.gestures.answerChecklist({ workId, answers: [{ fieldId: 'c', value: 'Sì' }] });
  await phone.sendAllThereIs();
  expect([issues(), phone.onPhone(workId).status, (await phone.inCloud(workId)).status]).toEqual([[], 'done', 'done']);
});

it.each([
  ['plans a work anew that was declared done without a date', { status: 'to_schedule', plannedStartAt: null }],
  ['opens a work again that a colleague had closed', { status: 'done' }],
] as const)('lets all that was done arrive once the office %s', async (_what, change) => {
  readAsset();
  await phone.sendAllThereIs();
  const work = state.works.get(workId)!;
  state.works.put({ ...work, ...change });
  phone.gestures.answerChecklist({ workId, answers });
  await finish();
  expect(issues()).toMatchObject([{ text: expect.stringContaining('da sol') }]);
  state.works.put({ ...state.works.get(workId)!, status: 'scheduled', plannedStartAt: work.plannedStartAt });
  await phone.pull();
  await phone.sendAllThereIs();
  expect([issues(), told(await phone.inCloud(workId))]).toEqual([[], answers.map(({ value }) => value)]);
});

it.each([
  ['the technician is blocked', park, 'in_progress'],
  ['somebody has to decide', flag, 'scheduled'],
] as const)('shows what the office changes while %s, beneath all that was done', async (_why, stop, status) => {
  const { db, gestures } = phone;
  readAsset();
  gestures.setAssetDestination({ workId, assetId: 'spi-003', destination: { kind: 'SITE' } });
  gestures.answerChecklist({ workId, answers });
  gestures.deleteSegment(gestures.addSegment(morning), workId);
  gestures.addSegment(hours);
  gestures.addNote({ workId, body: 'Finito', inReport: true });
  gestures.setSignature({ workId, signerName: 'Sara' });
  gestures.requestExtension({ workId, reason: 'OTHER' });
  gestures.setServiceQuantity({ workId, productId: 'tubo', name: 'Tubo', quantity: '2' });
  gestures.changeStatus({ workId, status: 'in_progress' });
  for (const { id } of queuedInLane(db, `work:${workId}`)) stop(db, id, 'refused', 'manual_quantity_required');
  const before = phone.onPhone(workId);
  const instructions = 'Suonare due volte';
  state.works.put({ ...state.works.get(workId)!, instructions });
  vi.setSystemTime(at('10:01'));
  // Otherwise it says that nobody is blocked.
  phone.faults.next({ kind: 'cut' }, 'PosMyWorkBlock');
  await phone.pull();
  const { lines, assetProgress: _, ...copy } = phone.onPhone(workId);
  expect({ ...before, ...copy, status }).toEqual({ ...before, instructions, status });
  expect(copy.status).toBe(status);
  expect(lines.map(({ name }) => name)).toContain('Tubo');
});

it('closes a work by itself whose hours were away just as it was declared done', async () => {
  readAsset();
  phone.gestures.answerChecklist({ workId, answers });
  phone.gestures.addSegment(morning);
  await phone.sendAllThereIs();
  const { workSegments } = state;
  const away = workSegments.where('workId', workId);
  for (const { id } of away) workSegments.delete(id);
  phone.gestures.changeStatus({ workId, status: 'done' });
  await phone.sendAllThereIs();
  expect(issues()).toMatchObject([{ text: expect.stringContaining('mancano orari') }]);
  for (const segment of away) workSegments.put(segment);
  for (const clock of ['10:01', '10:12']) {
    vi.setSystemTime(at(clock));
    await phone.pull();
    await phone.sendAllThereIs();
  }
  expect([issues(), (await phone.inCloud(workId)).status]).toEqual([[], 'done']);
});

it('sends an answer again once its question is back, as after a colleague’s correction of a quantity', async () => {
  const work = state.works.get(workId)!;
  phone.gestures.answerChecklist({ workId, answers: [{ fieldId: 'a', value: 'Vista' }] });
  state.works.put({ ...work, checklistTemplateId: null });
  await phone.sendAllThereIs();
  await phone.pull();
  expect(issues()).toMatchObject([{ isNotice: true }]);
  state.works.put(work);
  await phone.pull();
  await phone.sendAllThereIs();
  expect(issues()).toEqual([]);
  expect(told(await phone.inCloud(workId))[0]).toBe('Vista');
});

it('never lets an older word about something undo a newer one', async () => {
  const { gestures, sender, faults } = phone;
  const answer = (value: string) => gestures.answerChecklist({ workId, answers: [{ fieldId: 'a', value }] });
  const refused = { kind: 'refused', code: 'WORK_VALIDATION_ERROR', rule: 'checklist_value_invalid' } as const;
  const answered = async () => told(await phone.inCloud(workId))[0];
  // Refused before the newer one is given, and after that.
  for (const isGivenLater of [true, false]) {
    answer('vecchia');
    if (!isGivenLater) answer('nuova');
    faults.next(refused, 'PosFieldAnswerWorkChecklist');
    await sendAll(sender, phone.db);
    if (isGivenLater) answer('nuova');
    await phone.sendAllThereIs();
    expect([issues(), await answered()]).toEqual([[], 'nuova']);
  }
});

it('leaves a work open that was taken up again before its refused "Fatto" went once more', async () => {
  const { gestures, faults } = phone;
  const refused = { kind: 'refused', code: 'WORK_VALIDATION_ERROR', rule: 'work_close_incomplete' } as const;
  readAsset();
  gestures.addSegment(hours);
  gestures.addNote({ workId, body: 'Finito', inReport: false });
  await phone.sendAllThereIs();
  gestures.changeStatus({ workId, status: 'done' });
  faults.next(refused, 'PosFieldChangeWorkStatus');
  await sendAll(phone.sender, phone.db);
  expect(retryWorkQueueIssue(phone.db, issues()[0]!)).toBe(true);
  gestures.changeStatus({ workId, status: 'in_progress' });
  await phone.sendAllThereIs();
  expect([issues(), (await phone.inCloud(workId)).status]).toEqual([[], 'in_progress']);
  gestures.changeStatus({ workId, status: 'done' });
  await phone.sendAllThereIs();
  expect((await phone.inCloud(workId)).status).toBe('done');
});

it.each([
  ['takes', null, 'done'],
  ['takes, and its answer is lost,', { kind: 'lost' }, 'done'],
  ['never hears of', { kind: 'cut' }, 'in_progress'],
  ['refuses', { kind: 'refused', code: 'WORK_VALIDATION_ERROR', rule: 'work_close_incomplete' }, 'in_progress'],
] as const)(
  'takes a work up again, or says that it can’t, when the cloud %s the "Fatto" before',
  async (_how, fault, as) => {
    const { gestures, faults, sender } = phone;
    readAsset();
    gestures.addSegment(hours);
    gestures.addNote({ workId, body: 'Finito', inReport: false });
    await phone.sendAllThereIs();
    gestures.changeStatus({ workId, status: 'done' });
    if (fault) faults.next(fault, 'PosFieldChangeWorkStatus');
    const { execute } = sender;
    vi.spyOn(sender, 'execute').mockImplementationOnce((...call) => {
      gestures.changeStatus({ workId, status: 'in_progress' });
      return execute(...call);
    });
    for (let turn = 0; turn < 3; turn++) await phone.sendAllThereIs();
    const told = { isNotice: true, text: expect.stringMatching('solo l’ufficio può riaprirlo') };
    expect(issues()).toMatchObject(as === 'done' ? [told] : []);
    expect((await phone.inCloud(workId)).status).toBe(as);
  },
);
