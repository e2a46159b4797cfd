import { isRecord } from '../../../domain/json';
import { isFlag, isNumber, isText, listOf, orAbsent, orNull, recordOf, type Shape } from '../../../domain/json-shape';
import type { Trouble } from '../../../domain/troubles/trouble';
import type { ForwardedCommand, ForwardOutcome } from '../../../sync/send/handheld/forwarded-command';
import type { OrderSnapshot } from '../../../sync/snapshots/order-snapshot';
import type { TillStandstill } from '../../hub-presence';

export const LAN_PROTOCOL_VERSION = 1;

/** Why a till takes no handheld. */
export type WelcomeRefusal = 'protocol' | 'no_till_session' | 'other_terminal';

/** The members stand in the order in which other devices sign them. */
export type LanMessage =
  | { type: 'hello'; protocol: number; locationId: string; motherTerminalId: string; nonce: string }
  | { type: 'welcome'; protocol: number; accepting: boolean; nonce: string; reason?: WelcomeRefusal }
  /** `seen` are the ids of troubles that somebody at the handheld has seen to. */
  | { type: 'ping'; seen?: readonly string[] }
  /**
   * `news` is another text each time that the mother till has learned something from the cloud. `standstill` is there while
   * nothing prints, `troubles` while something is wrong with an order.
   */
  | { type: 'pong'; news?: string; standstill?: TillStandstill; troubles?: readonly Trouble[] }
  | { type: 'command'; cmd: ForwardedCommand }
  /** Comes before a command on an order that the mother till may not have. */
  | { type: 'adoptOrder'; snapshot: OrderSnapshot }
  /** `printed` is there when she prints the sheets of the command. */
  | { type: 'ack'; commandId: string; outcome: ForwardOutcome; notice?: string; printed?: boolean }
  /** Complete when these are all the orders that are open. */
  | { type: 'orders'; snapshots: OrderSnapshot[]; complete: boolean };

export type MessageOf<Type extends LanMessage['type']> = Extract<LanMessage, { type: Type }>;

const isOneOf =
  (...values: readonly unknown[]): Shape =>
  (value) =>
    values.includes(value);

const isSnapshot = recordOf({
  id: isText,
  locationId: isText,
  status: isText,
  updatedAt: isText,
  items: Array.isArray,
});

const OUTCOMES: Record<ForwardOutcome['result'], Shape> = {
  accepted: () => true,
  duplicate: recordOf({ orderId: orNull(isText) }),
  merged: recordOf({ orderId: isText }),
  refused: recordOf({ reason: isOneOf('not_forwardable', 'unknown_order', 'order_not_open', 'invalid') }),
};

const MESSAGES: Record<LanMessage['type'], Shape> = {
  hello: recordOf({ protocol: isNumber, locationId: isText, motherTerminalId: isText, nonce: isText }),
  welcome: recordOf({
    protocol: isNumber,
    accepting: isFlag,
    nonce: isText,
    reason: orAbsent(isOneOf('protocol', 'no_till_session', 'other_terminal')),
  }),
  ping: recordOf({ seen: orAbsent(listOf(isText)) }),
  pong: recordOf({
    news: orAbsent(isText),
    standstill: orAbsent(recordOf({ terminalId: isText, label: isText, text: isText })),
  }),
  command: recordOf({
    cmd: recordOf({
      id: isText,
      kind: isText,
      orderId: orNull(isText),
      variables: isRecord,
      occurredAt: isText,
      actorUserId: isText,
      signerToken: orAbsent(isText),
    }),
  }),
  adoptOrder: recordOf({ snapshot: isSnapshot }),
  ack: recordOf({
    commandId: isText,
    outcome: shapedBy(OUTCOMES, 'result'),
    notice: orAbsent(isText),
    printed: orAbsent(isFlag),
  }),
  orders: recordOf({ snapshots: listOf(isSnapshot), complete: isFlag }),
};

const isMessage = shapedBy(MESSAGES, 'type');

function shapedBy(shapes: Readonly<Record<string, Shape>>, member: string): Shape {
  return (value) => {
    const name = isRecord(value) ? value[member] : null;
    return typeof name === 'string' && Object.hasOwn(shapes, name) && shapes[name]!(value);
  };
}

/** Null for what no device of the location would say. */
export const parseLanMessage = (body: unknown): LanMessage | null => (isMessage(body) ? (body as LanMessage) : null);
