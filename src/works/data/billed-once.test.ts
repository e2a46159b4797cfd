import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import type { CloudState } from '../../../dev/cloud/state';
import type { WorkLineRecord } from '../../../dev/cloud/works/records';
import { PosWorkDocument } from '../../api/operations/works/works';
import { QuantityMode } from '../../api/schema-enums';
import { log } from '../../platform/log';
import { lineWrites } from '../detail/office/dialogs/line-writes';
import { arrivedHours, recordWrites } from '../detail/office/dialogs/record-work/record-writes';
import { billedText, unbilledText } from '../detail/office/sections/history/history-texts';
import { workMutations, type WorkMutations } from './online/work-mutations';
import { sendAll } from '../../sync/send/send-passes';
import { discardWorkQueueIssue, retryWorkQueueIssue } from './stuck/settle-issue';
import { workQueueIssues } from './stuck/work-queue-issues';
import { openPhoneWithCloud, PORTO, type PhoneWithCloud } from './technician-fixture';

const workId = 'int-montaggio';
const at = (clock: string) => `2026-03-06T${clock}:00.000Z`;
const LABOUR = { productId: 'manodopera', quantityMode: QuantityMode.FromSegments } as const;

let phone: PhoneWithCloud;
let state: CloudState;
let office: WorkMutations;
/** What the office's page has told. */
let told: (string | null)[];
/** The operation whose next answer the office doesn't get. */
let lost: string | null;

beforeEach(async () => {
  vi.useFakeTimers({ now: Date.parse(at('10:00')), toFake: ['Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  ({ state } = phone.cloud);
  told = [];
  lost = null;
  const lose = (operation: string) => (answer: unknown) => {
    if (lost !== operation) return answer;
    lost = null;
    throw new TypeError('Network request failed');
  };
  const twists = { PosAddWorkProduct: lose('PosAddWorkProduct'), PosRecordWork: lose('PosRecordWork') };
  office = workMutations(executorAs(phone.cloud, 'nadia', twists), PORTO, true);
  await phone.pull();
});
afterEach(() => void vi.useRealTimers());

const workNow = async () =>
  (await executorAs(phone.cloud, 'nadia').execute(PosWorkDocument, { locationId: PORTO, id: workId })).work!;
const lineOf = (productId: string) =>
  state.workLines.where('workId', workId).find(({ serviceId }) => serviceId === productId)!;
const change = (work: object) => state.works.put({ ...state.works.get(workId)!, ...work });
const works = (start: string, end: string) => phone.gestures.addSegment({ workId, startAt: at(start), endAt: at(end) });
const send = () => phone.sendAllThereIs();
const uses = (quantity: string) =>
  phone.gestures.setServiceQuantity({ workId, productId: 'filtro', quantity, replacesLineId: lineOf('filtro').id });

/** As the page does it once one of its windows has closed. */
async function afterWindow(write: Promise<unknown>): Promise<void> {
  await write;
  const billed = await office.billHours(workId);
  if (billed) told.push(billedText(billed));
}
const addLabour = () => afterWindow(office.addWorkProduct({ workId, ...LABOUR }));

/** A service by the hour beside "Manodopera". */
function addDriving(given: Partial<WorkLineRecord> = {}): void {
  state.workServices.put({ ...state.workServices.get('manodopera')!, id: 'viaggio', name: 'Viaggio' });
  const line = { id: 'viaggio', workId, serviceId: 'viaggio', quantity: null, included: false, splitFromId: null };
  state.workLines.put({ ...line, quantityMode: 'from_segments', ...given });
}

const manual = (quantity: string) => ({ productId: 'filtro', quantityMode: QuantityMode.Manual, quantity });

async function correctInOffice(quantity: string): Promise<void> {
  const { lines } = await workNow();
  await lineWrites(office, workId, lines).replace(lineOf('filtro'), manual(quantity));
}

interface Billed {
  happen(): unknown;
  /** How much of each service, for how many cents. */
  bill: string[];
  phone?: RegExp;
  office?: string;
}

const MOVED = 'Le ore già registrate (1 h 30 m) ora sono su «Manodopera».';
const OTHERS = ['montaggio 1 6000', 'filtro 1 1850'];
const LABOUR_ONCE = [...OTHERS, 'manodopera 1.50 6300'];

it.each<[string, Billed]>([
  [
    'hours that were there before their service',
    {
      happen: async () => [works('06:00', '07:30'), await send(), await addLabour()],
      bill: LABOUR_ONCE,
      office: MOVED,
    },
  ],
  [
    'hours of a phone that was off line when their service came',
    { happen: async () => [works('06:00', '07:30'), await addLabour(), await send()], bill: LABOUR_ONCE },
  ],
  [
    'hours whose service the office has removed and put back meanwhile',
    {
      async happen() {
        await addLabour();
        await phone.pull();
        phone.gestures.addSegment({
          workId,
          startAt: at('06:00'),
          endAt: at('07:30'),
          workProductId: lineOf('manodopera').id,
        });
        await office.removeWorkProduct(lineOf('manodopera').id);
        // Refused with their service, the hours go again without it.
        await send();
        await send();
        await addLabour();
      },
      bill: LABOUR_ONCE,
      office: MOVED,
    },
  ],
  [
    'hours whose service the office has removed, at the price that the office then sees',
    {
      async happen() {
        addDriving();
        await addLabour();
        await phone.pull();
        const lineId = lineOf('manodopera').id;
        phone.gestures.addSegment({ workId, startAt: at('06:00'), endAt: at('07:30'), workProductId: lineId });
        await office.removeWorkProduct(lineId);
        for (let turn = 0; turn < 3; turn++) await send();
        expect((await workNow()).segments).toMatchObject([{ workProductId: null }]);
        await afterWindow(Promise.resolve());
      },
      bill: [...OTHERS, 'viaggio 1.50 6300'],
      office: 'Le ore già registrate (1 h 30 m) ora sono su «Viaggio».',
    },
  ],
  [
    'the technician’s hours beside those with which the office has brought the service',
    {
      async happen() {
        works('06:00', '07:30');
        await send();
        const staffMemberId = 'dip-anna';
        const hours = { startAt: at('06:00'), endAt: at('07:00'), staffMemberId, productId: 'manodopera' };
        await afterWindow(office.recordWork({ workId, ...hours }));
      },
      bill: [...OTHERS, 'manodopera 2.50 10500'],
      office: MOVED,
    },
  ],
  [
    'hours for which there are two services, once somebody has chosen',
    {
      async happen() {
        const id = works('06:00', '07:30');
        await send();
        addDriving();
        await addLabour();
        told.push(unbilledText(await workNow()));
        await office.updateWorkSegment({ id, workProductId: 'viaggio' });
      },
      bill: [...OTHERS, 'manodopera 0.00 0', 'viaggio 1.50 6300'],
      office: '1 h 30 m non sono su nessun servizio: tocca le ore in Cronologia e scegli quale.',
    },
  ],
  [
    'new hours after a service was divided in two',
    {
      async happen() {
        await addLabour();
        addDriving({ serviceId: 'manodopera', quantityMode: 'manual', quantity: '2', id: 'beyond' });
        works('06:00', '07:30');
        await send();
      },
      bill: [...LABOUR_ONCE, 'manodopera 2 8400'],
    },
  ],
  [
    'a material whose new quantity the cloud refuses',
    {
      async happen() {
        uses('3');
        state.workServices.put({ ...state.workServices.get('filtro')!, unitPriceCents: null });
        await send();
        state.workServices.put({ ...state.workServices.get('filtro')!, unitPriceCents: 1850 });
      },
      bill: OTHERS,
      phone: /^Filtro dell’acqua: Questo prodotto non ha un prezzo/,
    },
  ],
  ...(
    [
      ['given to a colleague', { assignedStaffIds: ['dip-anna'] }],
      ['canceled', { status: 'canceled' }],
    ] as const
  ).map(([what, taken]): [string, Billed] => [
    `a material that two have corrected while the work was ${what}`,
    {
      async happen() {
        const work = state.works.get(workId)!;
        uses('3');
        change(taken);
        await send();
        change(work);
        await correctInOffice('2');
        await phone.pull();
        await send();
      },
      bill: ['montaggio 1 6000', 'filtro 2 3700'],
      phone: /^Filtro dell’acqua: Qualcuno ha già corretto la quantità: adesso è 2, tu hai scritto 3\./,
    },
  ]),
  [
    'a material that the office corrects twice, having lost the first answer',
    {
      async happen() {
        const { lines } = await workNow();
        const { replace } = lineWrites(office, workId, lines);
        const old = lineOf('filtro');
        lost = 'PosAddWorkProduct';
        await expect(replace(old, manual('8'))).rejects.toThrow('Network');
        await replace(old, manual('9'));
      },
      bill: ['montaggio 1 6000', 'filtro 9 16650'],
    },
  ],
])('bills once %s', async (_what, { happen, bill, phone: asked, office: says }) => {
  await happen();
  const { lines } = await workNow();
  const billed = lines.map((line) => `${line.productId} ${line.resolvedQuantity} ${line.amountCents}`);
  expect(billed.toSorted()).toEqual(bill.toSorted());
  expect(told).toEqual(says ? [says] : []);
  expect(workQueueIssues(phone.db)).toMatchObject(asked ? [{ text: expect.stringMatching(asked) }] : []);
});

/** The technician makes it half an hour longer, not having seen what the office has done since. */
it.each<[string, (id: string) => unknown, settled: string, kept: string, RegExp?]>([
  [
    'has moved them',
    (id) => office.updateWorkSegment({ id, startAt: at('05:00') }),
    '06:00 08:00',
    '05:00 07:30',
    /sono 06:00–08:30, tu hai scritto 07:00–09:00/,
  ],
  [
    'has moved them as they were corrected, of which the phone has not heard',
    async (id) => {
      phone.faults.next({ kind: 'lost' }, 'PosFieldUpdateWorkSegment');
      await sendAll(phone.sender, phone.db);
      await office.updateWorkSegment({ id, startAt: at('05:00') });
    },
    '06:00 08:00',
    '05:00 08:00',
    /sono 06:00–09:00, tu hai scritto 07:00–09:00/,
  ],
  ['has put them on their service', () => addLabour(), '06:00 08:00', '06:00 08:00'],
  ['has made them as long', (id) => office.updateWorkSegment({ id, endAt: at('08:00') }), '06:00 08:00', '06:00 08:00'],
])('corrects hours after the office %s', async (_what, correct, retried, discarded, asked) => {
  for (const [settle, expected] of [
    [retryWorkQueueIssue, retried],
    [discardWorkQueueIssue, discarded],
  ] as const) {
    const id = works('06:00', '07:30');
    await send();
    await phone.pull();
    phone.gestures.updateSegment({ id, workId, startAt: at('06:00'), endAt: at('08:00') });
    await correct(id);
    await send();
    const issues = workQueueIssues(phone.db);
    expect(issues).toMatchObject(asked ? [{ text: expect.stringMatching(asked) }] : []);
    for (const issue of issues) settle(phone.db, issue);
    await send();
    const { startAt, endAt } = state.workSegments.get(id)!;
    expect([startAt, endAt]).toEqual(expected.split(' ').map(at));
    state.workSegments.delete(id);
  }
});

it('asks who deletes hours that the office has corrected since', async () => {
  const id = works('06:00', '07:30');
  await send();
  await phone.pull();
  await office.updateWorkSegment({ id, startAt: at('05:00') });
  phone.gestures.deleteSegment(id, workId);
  await send();
  const [issue] = workQueueIssues(phone.db);
  expect([issue?.text, state.workSegments.get(id)]).toEqual([expect.stringMatching('06:00–08:30'), expect.anything()]);
  retryWorkQueueIssue(phone.db, issue!);
  await send();
  expect([workQueueIssues(phone.db), state.workSegments.get(id)]).toEqual([[], undefined]);
});

const writes = (start: string, end: string, staffMemberId = 'dip-bruno') =>
  office.addWorkSegment({ workId, startAt: at(start), endAt: at(end), staffMemberId });
const THEIRS = '08:00 09:00';
const MINE = '06:00 07:30';

/** The technician has worked from six to half past seven. */
it.each<[string, { happen(): unknown; asked?: true; there: string[] }]>([
  [
    'told others while the phone was off line',
    { happen: () => writes('08:00', '09:00'), asked: true, there: [THEIRS] },
  ],
  [
    'told others, which the phone reads before it sends, and the technician corrects theirs',
    {
      async happen() {
        await writes('08:00', '09:00');
        await phone.pull();
        await send();
        await phone.pull();
        const { id } = phone.onPhone(workId).segments.find(({ startAt }) => startAt === at('06:00'))!;
        phone.gestures.updateSegment({ id, workId, endAt: at('07:00') });
        await send();
        phone.gestures.updateSegment({ id, workId, endAt: at('07:30') });
      },
      asked: true,
      there: [THEIRS],
    },
  ],
  ['told the same', { happen: () => writes('06:00', '07:30'), there: [MINE] }],
  ['told a colleague’s', { happen: () => writes('08:00', '09:00', 'dip-piero'), there: [MINE, THEIRS] }],
  [
    'told others once it had these, of which the phone has not heard',
    {
      async happen() {
        phone.faults.next({ kind: 'lost' }, 'PosFieldAddWorkSegment');
        await sendAll(phone.sender, phone.db);
        await writes('08:00', '09:00');
      },
      there: [MINE, THEIRS],
    },
  ],
])('bills hours beside which the office has %s', async (_what, { happen, asked, there }) => {
  const billed = async () =>
    (await workNow()).segments
      .map(({ startAt, endAt }) => `${startAt.slice(11, 16)} ${endAt.slice(11, 16)}`)
      .toSorted();
  for (const [settle, settled] of [
    [retryWorkQueueIssue, [MINE, THEIRS]],
    [discardWorkQueueIssue, [THEIRS]],
  ] as const) {
    works('06:00', '07:30');
    await happen();
    await send();
    expect(await billed()).toEqual(there);
    const issues = workQueueIssues(phone.db);
    const text = expect.stringMatching(/altre tue ore \(09:00 – 10:00\), tu hai scritto 07:00–08:30\./);
    expect(issues).toMatchObject(asked ? [{ text }] : []);
    for (const issue of issues) settle(phone.db, issue);
    await send();
    expect([await billed(), workQueueIssues(phone.db)]).toEqual([asked ? settled : there, []]);
    for (const { id } of state.workSegments.where('workId', workId)) state.workSegments.delete(id);
    await phone.pull();
  }
});

it('asks nothing about hours that the phone knew, or has told itself in another order', async () => {
  await writes('08:00', '09:00');
  await phone.pull();
  works('06:00', '07:30');
  phone.faults.next(
    { kind: 'refused', code: 'WORK_VALIDATION_ERROR', rule: 'not_a_staff_member' },
    'PosFieldAddWorkSegment',
  );
  works('09:00', '09:30');
  await send();
  const [issue] = workQueueIssues(phone.db);
  retryWorkQueueIssue(phone.db, issue!);
  await send();
  expect([workQueueIssues(phone.db), (await workNow()).segments.length]).toEqual([[], 3]);
});

it('asks before the office adds hours to those that have come since its page was read, and closes the work once', async () => {
  addDriving();
  const seen = await workNow();
  const record = recordWrites(office);
  const hours = {
    workId,
    startAt: at('08:00'),
    endAt: at('09:00'),
    staffMemberId: 'dip-bruno',
    workProductId: 'viaggio',
  };
  const close = { workId, markDone: true } as const;
  const periods = async () => (await workNow()).segments.length;

  works('06:00', '07:30');
  await send();
  const now = await record({ ...hours, ...close }, seen);
  expect([arrivedHours(now!, seen).length, await periods(), now!.status]).toEqual([1, 1, seen.status]);
  // They add to those, and the answer is lost.
  lost = 'PosRecordWork';
  await expect(record(hours, now!)).rejects.toThrow('Network');
  expect([await record(hours, now!), await periods()]).toEqual([null, 2]);

  change({ status: 'done' });
  expect(await record({ ...close, performedWork: 'Montato' }, now!)).toMatchObject({ status: 'done' });
  expect(await record(close, now!)).toBeNull();
});
