import { expect, it } from 'vitest';
import { createCloud } from '../../../../../dev/cloud/cloud';
import { osteria } from '../../../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../../../dev/cloud/executor-as';
import { workCapabilities } from '../../../../domain/works/capabilities';
import { workMutations } from '../../../data/online/work-mutations';
import { buildTaskCreateInput } from '../series/task-input';
import { plannerOf } from './planner';
import { createSteps, firstBlockedStep } from './steps';
import {
  EMPTY_DRAFT,
  interventionInput,
  isUnsaved,
  withCustomer,
  withNewAddress,
  withStart,
  type WorkDraft,
} from './work-draft';

const ROME = 'Europe/Rome';
const BAR = { id: 'bar-sport', lite: true, displayName: 'Bar Sport', phone: null };
const door = (id: string) => ({
  id,
  label: null,
  street: 'Via San Vincenzo',
  houseNumber: '44',
  postalCode: '16121',
  city: 'Genova',
  province: 'GE',
  country: 'IT',
  latitude: null,
  longitude: null,
});
const AT_TEN = { day: '2026-03-07', minutes: 600 };

const OFFICE = workCapabilities(['work.read', 'work.write', 'customer.read', 'staff.read']);
const ALONE = workCapabilities(['workSelf.create']);

it.each<[what: string, kind: 'intervention' | 'task', draft: Partial<WorkDraft>, blocked: string | undefined]>([
  ['nothing', 'intervention', {}, 'who customer_missing'],
  [
    'a customer with two doors',
    'intervention',
    withCustomer({ ...BAR, addresses: [door('a'), door('b')] }),
    'where address_missing',
  ],
  [
    'a title alone',
    'intervention',
    { ...withCustomer({ ...BAR, addresses: [door('a')] }), title: 'Spina' },
    'what instructions_missing',
  ],
  ['a title alone', 'task', { title: 'Furgone' }, undefined],
  ['blanks', 'task', { title: ' ', instructions: '\n' }, 'what title_or_instructions_missing'],
  ['an end at the start', 'task', { title: 'Furgone', start: AT_TEN, end: AT_TEN }, 'when end_not_after_start'],
  ['a reminder 400 days ahead', 'task', { title: 'Furgone', remind: '400' }, 'when remind_invalid'],
])('with %s says what %s still needs', (_what, kind, changes, blocked) => {
  const steps = createSteps(plannerOf(kind, OFFICE));
  const found = firstBlockedStep(steps, { ...EMPTY_DRAFT, ...changes }, kind === 'task');
  expect(found ? `${found.step} ${found.problem}` : undefined).toBe(blocked);
});

it('plans for the office whom, where and how urgently, and for a technician alone only what', async () => {
  const cloud = createCloud(osteria());
  const plan = (who: string, input: Parameters<ReturnType<typeof workMutations>['createWork']>[0]) =>
    workMutations(executorAs(cloud, who), 'porto', false)
      .createWork(input)
      .then(({ id }) => cloud.state.works.get(id));

  const draft: WorkDraft = {
    ...EMPTY_DRAFT,
    ...withCustomer({ ...BAR, addresses: [door('bar-sport-1')] }),
    instructions: ' Cambiare il filtro ',
    start: AT_TEN,
    end: { ...AT_TEN, minutes: 660 },
    priority: 'high',
    assignedStaffIds: ['dip-gino'],
  };
  expect(await plan('nadia', interventionInput(draft, plannerOf('intervention', OFFICE), ROME))).toMatchObject({
    kind: 'INTERVENTION',
    instructions: 'Cambiare il filtro',
    customerId: 'bar-sport',
    addressId: 'bar-sport-1',
    plannedStartAt: '2026-03-07T09:00:00.000Z',
    priority: 'high',
    assignedStaffIds: ['dip-gino'],
  });
  const own = interventionInput({ ...EMPTY_DRAFT, instructions: 'Spina' }, plannerOf('intervention', ALONE), ROME);
  expect(Object.keys(JSON.parse(JSON.stringify(own)))).toEqual(['instructions']);

  const task = { ...EMPTY_DRAFT, title: 'Furgone', assignedStaffIds: ['dip-gino'], remind: '7' };
  const given = await plan('nadia', buildTaskCreateInput(task, true, ROME));
  expect(given).toMatchObject({ kind: 'TASK', remindDaysBefore: 7, assignedStaffIds: ['dip-gino'] });
  expect((await plan('anna', buildTaskCreateInput(task, false, ROME)))?.assignedStaffIds).not.toContain('dip-gino');
});

it('keeps the length of a work whose start moves, unless it had none', () => {
  const moved = { day: '2026-03-08', minutes: 600 };
  expect(withStart({ start: AT_TEN, end: { ...AT_TEN, minutes: 690 } }, moved).end).toEqual({ ...moved, minutes: 690 });
  expect(withStart({ start: AT_TEN, end: AT_TEN }, moved).end).toEqual({ ...moved, minutes: 720 });
});

it('chooses the address that was just written down', () => {
  const changes = withNewAddress({ ...BAR, addresses: [door('a')] }, door('b'));
  expect([changes.addressId, changes.customer?.addresses.map(({ id }) => id)]).toEqual(['b', ['a', 'b']]);
});

it.each<[changes: Partial<WorkDraft>, unsaved: boolean]>([
  [{ title: ' ', series: { ...EMPTY_DRAFT.series, interval: '2' } }, false],
  [{ instructions: ' ' }, true],
  [{ repeats: true }, true],
  [{ start: AT_TEN, end: AT_TEN }, true],
])('asks before %j is lost: %s', (changes, unsaved) => {
  expect(isUnsaved({ ...EMPTY_DRAFT, ...changes }, EMPTY_DRAFT)).toBe(unsaved);
});
