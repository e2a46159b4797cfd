import { DAY_MS } from '../../../../src/domain/time/time-zone';
import { instantToWallClock, wallClockToInstant } from '../../../../src/domain/time/wall-clock';
import { UNPLANNED } from '../../works/planning/plan';
import type { SegmentRecord, StaffMemberRecord, WorkLineRecord, WorkRecord } from '../../works/records';
import { assetsOf } from './assets';
import { checklistsOf } from './checklists';
import { servedCustomers } from './customers';
import { addressOf, assetOf, PLAN, STAFF_ID, type PlannedWork } from './plan';
import { contractsOf, servicesOf, tagsOf } from './services';

const TIME_ZONE = 'Europe/Rome';
const FIRST_NUMBER = 1041;

const NAMES = [
  { userId: 'anna', firstName: 'Anna', lastName: 'Casaretto' },
  { userId: 'bruno', firstName: 'Bruno', lastName: 'Olcese' },
  { userId: 'irene', firstName: 'Irene', lastName: 'Schiaffino' },
  { userId: 'piero', firstName: 'Piero', lastName: 'Noceti' },
] as const;

const staffMembersOf = (locationId: string): StaffMemberRecord[] => [
  ...NAMES.map((member) => ({ ...member, id: STAFF_ID[member.userId], locationId, active: true })),
  // Has left, and never had an account.
  { id: 'dip-gino', locationId, userId: null, firstName: 'Gino', lastName: 'Ratto', active: false },
];

/** The house's second trade, around the day of `now`: what it lends to its neighbours it also looks after. */
export function fieldWorkOf(businessId: string, locationId: string, now: number) {
  const at = (day: number, time: string) => {
    // At noon no change of the clocks moves a date.
    const noon = wallClockToInstant(`${instantToWallClock(now, TIME_ZONE).slice(0, 10)}T12:00`, TIME_ZONE)!;
    const date = instantToWallClock(Date.parse(noon) + day * DAY_MS, TIME_ZONE).slice(0, 10);
    return wallClockToInstant(`${date}T${time}`, TIME_ZONE)!;
  };

  function workOf(planned: PlannedWork, index: number): WorkRecord {
    const { slot, at: door, staff = [], assets = [], lines: _lines, hours: _hours, ...given } = planned;
    const plannedStartAt = slot ? at(slot[0], slot[1]) : null;
    const createdAt = at(Math.min(slot?.[0] ?? 0, 0) - 3, '09:00');
    const plannedEndAt = slot?.[2] ? at(slot[0], slot[2]) : null;
    return {
      ...UNPLANNED,
      locationId,
      number: FIRST_NUMBER + index,
      kind: 'INTERVENTION',
      customerId: door?.[0] ?? null,
      addressId: door ? addressOf(door) : null,
      plannedStartAt,
      plannedEndAt,
      createdAt,
      updatedAt: createdAt,
      receivedAt: createdAt,
      status: slot ? 'scheduled' : 'to_schedule',
      doneAt: given.status === 'done' ? plannedEndAt : null,
      invoicedAt: given.id === 'int-fatturato' ? at(-10, '12:00') : null,
      assignedStaffIds: staff,
      assets: assets.map(assetOf),
      ...given,
    };
  }

  const workLines = PLAN.flatMap(({ id, lines = [], contractId }) =>
    lines.map(([serviceId, quantity = null]): WorkLineRecord => ({
      id: `${id}-${serviceId}`,
      workId: id,
      serviceId,
      quantity,
      splitFromId: null,
      quantityMode: quantity === null ? 'from_segments' : 'manual',
      included: Boolean(contractId) && quantity === null,
    })),
  );
  const workSegments = PLAN.flatMap(({ id, hours = [] }) =>
    hours.map(([staffMemberId, day, start, end], index): SegmentRecord => ({
      id: `${id}-ore-${index + 1}`,
      workId: id,
      staffMemberId,
      note: null,
      startAt: at(day, start),
      endAt: at(day, end),
      workProductId: `${id}-manodopera`,
    })),
  );
  const served = servedCustomers(businessId);
  return {
    ...served,
    staffMembers: staffMembersOf(locationId),
    works: PLAN.map(workOf),
    workLines,
    workSegments,
    workServices: servicesOf(locationId),
    workTags: tagsOf(locationId),
    contracts: contractsOf(locationId),
    checklistTemplates: checklistsOf(locationId, at(-30, '09:00')),
    assets: assetsOf(locationId, at(-60, '12:00').slice(0, 10), served.addresses),
  };
}
