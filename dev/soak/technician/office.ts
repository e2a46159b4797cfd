import type { OperationDocument } from '../../../src/api/graphql-executor';
import * as works from '../../../src/api/operations/works/work-changes';
import { QuantityMode } from '../../../src/api/schema-enums';
import { allowedTransitions } from '../../../src/domain/works/work-status';
import { isOpenWork } from '../../../src/domain/works/field-work';
import { workMutations } from '../../../src/works/data/online/work-mutations';
import { askAs } from '../../cloud/ask-as';
import type { Cloud } from '../../cloud/cloud';
import { executorAs } from '../../cloud/executor-as';
import type { SegmentRecord, WorkRecord } from '../../cloud/works/records';
import { fillOnWeb } from '../../cloud/works/on-site/fill-on-web';
import { decideExtension } from '../../cloud/works/on-site/told';
import type { Dice } from '../clockwork/dice';
import { HOUSE } from '../people/menu';
import { HOUR, MINUTE } from '../clockwork/timeline';
import { timesOf } from './deeds';
import { dayOf, type Diary, type EndedVisit } from './diary';

/** What customers ask for, with the assets that it is about. */
const JOBS: readonly { lines: readonly (readonly [serviceId: string, quantity?: string])[]; assets?: number }[] = [
  { lines: [['sanificazione', '2'], ['manodopera']], assets: 2 },
  {
    lines: [
      ['montaggio', '1'],
      ['filtro', '1'],
    ],
  },
  { lines: [['manodopera'], ['tubo', '6'], ['uscita', '1']] },
  { lines: [['trasporto', '1']], assets: 3 },
  { lines: [] },
];

const LABOUR = 'manodopera';
const SERVICE_OF_ASSETS = 'sanificazione';

const planned = new WeakMap<Cloud, Map<string, Set<string>>>();
/** The services that the office has put on a work: whatever becomes of their quantities, each is there once. */
export const plannedOn = (cloud: Cloud, workId: string): ReadonlySet<string> =>
  planned.get(cloud)?.get(workId) ?? new Set();

const shared = new WeakMap<Cloud, Set<string>>();
const shareWork = (cloud: Cloud, id: string) => shared.set(cloud, (shared.get(cloud) ?? new Set()).add(id));
/** Whether more than one person has ever had it to do. */
export const isShared = (cloud: Cloud, workId: string): boolean => shared.get(cloud)?.has(workId) ?? false;

/** Whoever plans the works of a technician, and now and then changes one while they are at it. */
export function createOffice(
  cloud: Cloud,
  dice: Dice,
  staffId: string,
  diary: Diary,
  colleagues: readonly string[] = [],
) {
  const { state, clock } = cloud;
  const instantIn = (ms: number) => new Date(clock.now() + ms).toISOString();

  function done<Answer>(command: OperationDocument<Record<string, Answer>, never>, given: object): Answer {
    const { data, refusal } = askAs(cloud, 'nadia')(command, { locationId: HOUSE, ...given } as never);
    if (!data) throw new Error(`The cloud refuses the office: ${JSON.stringify(refusal)}`);
    return Object.values(data)[0]!;
  }

  function plan(startsInMs: number): void {
    const { lines, assets = 0 } = dice.oneOf(JOBS);
    const address = dice.oneOf(state.addresses.where('customerId', 'circolo-nautico'));
    const helpers = colleagues.filter(() => dice.falls(0.3));
    const { id: workId } = done(works.PosCreateWorkDocument, {
      input: {
        kind: 'INTERVENTION',
        instructions: 'Chiedere al banco.',
        customerId: 'circolo-nautico',
        addressId: address.id,
        assignedStaffIds: [staffId, ...helpers],
        plannedStartAt: instantIn(startsInMs),
        plannedEndAt: instantIn(startsInMs + HOUR),
      },
    });
    if (helpers.length > 0) shareWork(cloud, workId);
    for (const [productId, quantity] of lines) {
      const quantityMode = quantity ? QuantityMode.Manual : QuantityMode.FromSegments;
      done(works.PosAddWorkProductDocument, { input: { workId, productId, quantity, quantityMode } });
    }
    const services = new Set(lines.map(([productId]) => productId));
    planned.set(cloud, (planned.get(cloud) ?? new Map<string, Set<string>>()).set(workId, services));
    const serviceId = lines.some(([id]) => id === SERVICE_OF_ASSETS) ? SERVICE_OF_ASSETS : null;
    const expected = dice.shuffled(state.assets.where('locationId', HOUSE)).slice(0, assets);
    const work = state.works.get(workId)!;
    const unseen = expected.map(({ id }) => ({ assetId: id, serviceId, scanned: false, destination: null }));
    state.works.put({ ...work, assets: unseen });
  }

  const CHANGES: readonly ((work: WorkRecord) => void)[] = [
    ({ id }) => done(works.PosUpdateWorkDocument, { input: { id, instructions: 'Passare dal retro.' } }),
    ({ id }) => {
      // Nobody plans anew what was worked already.
      if (diary.hasBeenAt(id) || isShared(cloud, id)) return;
      const plannedStartAt = instantIn(dice.between(10, 300) * MINUTE);
      const plannedEndAt = new Date(Date.parse(plannedStartAt) + HOUR).toISOString();
      done(works.PosUpdateWorkDocument, { input: { id, plannedStartAt, plannedEndAt } });
    },
    ({ id }) => done(works.PosAddWorkNoteDocument, { input: { id, body: 'Il cliente ha chiamato.' } }),
    ({ id }) => done(works.PosCancelWorkDocument, { id }),
    ({ id }) => {
      shareWork(cloud, id);
      done(works.PosUpdateWorkDocument, { input: { id, assignedStaffIds: ['dip-anna'] } });
    },
    ({ id, status }) =>
      allowedTransitions(status).includes('on_hold') &&
      done(works.PosChangeWorkStatusDocument, { input: { id, status: 'on_hold' } }),
    ({ id }) => {
      const [line] = dice.shuffled(state.workLines.where('workId', id).filter(({ quantity }) => quantity !== null));
      if (!line) return;
      const { serviceId: productId, quantityMode } = line;
      done(works.PosRemoveWorkProductDocument, { id: line.id });
      const quantity = String(dice.between(1, 9));
      done(works.PosAddWorkProductDocument, { input: { workId: id, productId, quantity, quantityMode } });
    },
    ({ id: workId, kind }) => {
      // Somebody thinks of the labour only once the work is under way.
      const lines = state.workLines.where('workId', workId);
      if (kind === 'TASK' || lines.some(({ serviceId }) => serviceId === LABOUR)) return;
      const page = workMutations(executorAs(cloud, 'nadia'), HOUSE, true);
      const line = { workId, productId: LABOUR, quantityMode: QuantityMode.FromSegments };
      void page.addWorkProduct(line).then(() => page.billHours(workId));
    },
    ({ id: workId }) => {
      // What a technician has told on the phone may be on its way already, and they have told the office too.
      const visit = diary.ended(workId).at(-1);
      if (!visit || visit.endAt < clock.now() - 12 * HOUR || hasTold(workId, visit)) return;
      const labour = state.workLines.where('workId', workId).find(({ quantity }) => quantity === null);
      const input = {
        workId,
        ...timesOf({ ...visit, endAt: visit.endAt - 5 * MINUTE }),
        staffMemberId: staffId,
        workProductId: labour?.id,
      };
      askAs(cloud, 'nadia')(works.PosAddWorkSegmentDocument, { locationId: HOUSE, input });
    },
  ];

  /** Whether hours of a visit stand in the books, beside those that they mean. */
  function hasTold(workId: string, { startAt, endAt }: EndedVisit, meantId?: string): boolean {
    const isOfVisit = (one: SegmentRecord) => Date.parse(one.startAt) < endAt && startAt < Date.parse(one.endAt);
    return state.workSegments
      .where('workId', workId)
      .some((one) => one.staffMemberId === staffId && one.id !== meantId && isOfVisit(one));
  }

  const openWorks = () =>
    state.works
      .where('locationId', HOUSE)
      .filter((work) => isOpenWork(work) && work.assignedStaffIds.includes(staffId));

  /** Within three days somebody would have to close it, before they do anything else. */
  const isForgotten = ({ plannedStartAt }: WorkRecord) =>
    plannedStartAt !== null && Date.parse(plannedStartAt) < clock.now() - 2 * 24 * HOUR;

  for (const { id, assignedStaffIds } of openWorks()) if (assignedStaffIds.length > 1) shareWork(cloud, id);

  return {
    hasTold,
    /** Where the technician is expected now; where they have been too late or not to the end once nobody expects them. */
    nextVisit(): WorkRecord | undefined {
      const now = clock.now();
      const today = dayOf(now);
      const left = openWorks().filter(
        ({ id, kind, plannedStartAt }) =>
          kind === 'INTERVENTION' &&
          plannedStartAt !== null &&
          !diary.ended(id).some((visit) => dayOf(visit.startAt) === today || !visit.goesOn),
      );
      const startsIn = (work: WorkRecord) => Date.parse(work.plannedStartAt!) - now;
      // A visit is as long as the plan says, and this one plans hours.
      const isForAnHour = (work: WorkRecord) =>
        Date.parse(work.plannedEndAt!) - Date.parse(work.plannedStartAt!) === HOUR;
      const expected = left.find((work) => Math.abs(startsIn(work)) < 10 * MINUTE && isForAnHour(work));
      if (expected || left.some((work) => startsIn(work) > 0 && startsIn(work) < HOUR)) return expected;
      return left.find((work) => dayOf(Date.parse(work.plannedStartAt!)) < today);
    },
    planDay(): void {
      for (const { id } of openWorks().filter(isForgotten)) done(works.PosCancelWorkDocument, { id });
      for (let count = dice.between(2, 5), place = 0; place < count; place++) plan(place * HOUR);
      for (const work of openWorks()) fillOnWeb(cloud, work);
    },
    /** Answers which work it has changed. */
    changeSomething(): WorkRecord | null {
      const open = openWorks();
      if (open.length === 0) return null;
      const work = dice.oneOf(open);
      dice.oneOf(CHANGES)(work);
      return work;
    },
    /** Gives more time, or doesn't. */
    answerRequests(): void {
      for (const work of openWorks()) {
        const { id, extensions } = work;
        fillOnWeb(cloud, work);
        if (!extensions.some(({ status }) => status === 'REQUESTED')) continue;
        decideExtension(cloud, id, dice.falls(0.5) ? instantIn(24 * HOUR) : null);
      }
    },
    /** Somebody has told them of a service that stands there twice. */
    removeDoubles(workId: string): void {
      for (const service of plannedOn(cloud, workId)) {
        const lines = state.workLines.where('workId', workId).filter(({ serviceId }) => serviceId === service);
        for (const { id } of lines.slice(0, -1)) done(works.PosRemoveWorkProductDocument, { id });
      }
    },
    /** What the technician would do with the customer before them, on the customer's own page. */
    completeCustomer(workId: string): void {
      const customer = state.customers.get(state.works.get(workId)!.customerId);
      if (customer?.kind === 'lite') state.customers.put({ ...customer, kind: 'fiscal' });
    },
  };
}

export type Office = ReturnType<typeof createOffice>;
