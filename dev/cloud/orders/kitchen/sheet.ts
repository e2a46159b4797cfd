import type { CloudContext } from '../../context';
import { isLive } from '../bill';
import { dishesOfCourse, isCourse, linesOf, modifiersOf } from '../lines/order-lines';
import { departmentIdsOf } from '../order-view';
import type { OrderLineRecord, OrderRecord } from '../records';

interface Sheet {
  kind?: 'correction' | 'course' | 'reprint';
  /** The called course, on its own sheet. */
  course?: OrderLineRecord;
  at: string;
  dishes: readonly OrderLineRecord[];
}

/** Hands the till that prints for the whole house a sheet that nobody has printed yet. */
export function sendSheet(context: CloudContext, order: OrderRecord, { kind, course, at, dishes }: Sheet): void {
  const { state, commandId } = context;
  const terminalId = state.locationHubs.get(order.locationId)?.orderTicketHubTerminalId;
  if (!terminalId || dishes.length === 0) return;
  const lines = linesOf(state, order.id);
  const table = state.tables.get(order.tableId);
  const ids = new Set(dishes.map(({ id }) => id));

  const cookedBy = (line: OrderLineRecord) => ({
    primaryDepartmentIds: departmentIdsOf(state, order.locationId, line, 'primary'),
    secondaryDepartmentIds: departmentIdsOf(state, order.locationId, line, 'secondary'),
  });
  const itemOf = (line: OrderLineRecord) => ({
    name: line.name,
    quantity: line.quantity,
    note: line.note,
    ...cookedBy(line),
    modifiers: modifiersOf(lines, line)
      .filter(isLive)
      .map((modifier) => ({
        name: modifier.name,
        quantity: Math.max(1, Math.round(modifier.quantity / line.quantity)),
        ...cookedBy(modifier),
      })),
    ...(isCourse(line) && { courseMarker: true }),
  });
  const heads = (line: OrderLineRecord) =>
    !course && isCourse(line) && dishesOfCourse(lines, line).some(({ id }) => ids.has(id));

  const pickupAt = order.scheduledAt ?? order.expectedAt;
  const deliveryAddress = {
    street: order.deliveryStreet,
    houseNumber: order.deliveryHouseNumber,
    postalCode: order.deliveryPostalCode,
    city: order.deliveryCity,
  };
  const dedupKey = [order.id, kind, course?.id, at].filter(Boolean).join(':');
  state.printJobs.put({
    id: dedupKey,
    locationId: order.locationId,
    terminalId,
    topic: 'order-tickets',
    message: {
      dedupKey,
      orderId: order.id,
      terminalId,
      firedAt: at,
      ...(kind && { kind }),
      ...(course && { courseName: course.name }),
      floorName: state.floors.get(table?.floorId)?.name ?? null,
      tableName: table?.name ?? null,
      channel: order.channel,
      ...(order.customerName && { customerName: order.customerName }),
      ...(pickupAt && { pickupAt }),
      ...(Object.values(deliveryAddress).some(Boolean) && { deliveryAddress }),
      ...(order.people > 0 && { people: order.people }),
      items: lines.filter((line) => ids.has(line.id) || heads(line)).map(itemOf),
      ...(commandId && { commandId }),
    },
  });
}
