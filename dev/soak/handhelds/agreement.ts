import type { LocalDb } from '../../../src/store/local-db';
import { readOpenOrders, readOrder } from '../../../src/store/orders/work-order';
import { hasUnsettledCommands } from '../../../src/sync/outbox/queue/outbox-queries';
import type { Cloud } from '../../cloud/cloud';
import { HOUSE } from '../people/menu';
import { whatOneSees } from '../people/what-one-sees';

/** What a waiter and whoever stands at the mother till read differently of what is open. She is held to the cloud. */
export function differentBills(handheld: LocalDb, mother: LocalDb): string[] {
  const open = [handheld, mother].flatMap((db) => readOpenOrders(db, HOUSE).map(({ id }) => id));
  return [...new Set(open)].flatMap((id) => {
    const [here, there] = [handheld, mother].map((db) => whatOneSees(db, id).join('\n    '));
    return here === there ? [] : [`${id} differs\n  handheld: ${here}\n  mother: ${there}`];
  });
}

/** The mother till has read the cloud's last word on the order, and there is nothing that either has yet to tell. */
export function isSettled({ state }: Cloud, handheld: LocalDb, mother: LocalDb, id: string): boolean {
  const hasNews = readOrder(mother, id)?.serverUpdatedAt !== state.orders.get(id)?.updatedAt;
  const isTelling = [handheld, mother].some((db) => hasUnsettledCommands(db, id));
  return !hasNews && !isTelling && whatOneSees(handheld, id).join() === whatOneSees(mother, id).join();
}

interface Command {
  id: string;
  kind: string;
  state: string;
  lastError: string | null;
}

const COMMANDS = 'SELECT id, kind, state, last_error AS lastError FROM outbox_command';

/** Somebody was told why it will never happen. */
const isGivenUp = (command?: Command) => command?.state === 'discarded' && command.lastError !== null;

/** Nobody has to be told of a line that is gone or stands there already, a course without dishes, or a table's second order. */
const MAY_COME_TO_NOTHING = ['removeOrderItem', 'reorderOrderItems', 'sendOrderCourse', 'createOrder'];

/** What was done on the handheld, and neither reached the cloud by any way nor was given up at either end. */
export function lostDeeds({ state }: Cloud, handheld: LocalDb, tills: readonly LocalDb[]): string[] {
  const hers = new Map(tills.flatMap((db) => db.all<Command>(COMMANDS)).map((command) => [command.id, command]));
  return handheld.all<Command>(COMMANDS).flatMap((command) => {
    const { id, kind } = command;
    if (isGivenUp(command) || isGivenUp(hers.get(id))) return [];
    const hasArrived = state.answeredCommands.get(id) !== undefined || MAY_COME_TO_NOTHING.includes(kind);
    return command.state === 'done' && hasArrived ? [] : [`never reached the cloud: ${JSON.stringify(command)}`];
  });
}
