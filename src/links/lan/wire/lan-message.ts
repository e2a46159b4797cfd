import { isRecord } from '../../../domain/json';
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
  | { type: 'ping' }
  /**
   * `news` is another text each time that the mother till has learned something from the cloud. `standstill` is there while
   * nothing prints.
   */
  | { type: 'pong'; news?: string; standstill?: TillStandstill }
  | { type: 'command'; cmd: ForwardedCommand }
  /** Comes before a command on an order that the mother till may not have. */
  | { type: 'adoptOrder'; snapshot: OrderSnapshot }
  | { type: 'ack'; commandId: string; outcome: ForwardOutcome; notice?: string }
  /** Complete when these are all the orders that are open. */
  | { type: 'orders'; snapshots: OrderSnapshot[]; complete: boolean };

export type MessageOf<Type extends LanMessage['type']> = Extract<LanMessage, { type: Type }>;

type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isNumber: Check = (value) => typeof value === 'number';
const isFlag: Check = (value) => typeof value === 'boolean';
const isOneOf =
  (...values: readonly unknown[]): Check =>
  (value) =>
    values.includes(value);
const orNull =
  (check: Check): Check =>
  (value) =>
    value === null || check(value);
const orAbsent =
  (check: Check): Check =>
  (value) =>
    value === undefined || check(value);
const isListOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
const has =
  (members: Record<string, Check>): Check =>
  (value) =>
    isRecord(value) && Object.entries(members).every(([name, check]) => check(value[name]));

const isSnapshot = has({ id: isText, locationId: isText, status: isText, updatedAt: isText, items: Array.isArray });

const OUTCOMES: Record<ForwardOutcome['result'], Check> = {
  accepted: () => true,
  duplicate: has({ orderId: orNull(isText) }),
  merged: has({ orderId: isText }),
  refused: has({ reason: isOneOf('not_forwardable', 'unknown_order', 'order_not_open', 'invalid') }),
};

const MESSAGES: Record<LanMessage['type'], Check> = {
  hello: has({ protocol: isNumber, locationId: isText, motherTerminalId: isText, nonce: isText }),
  welcome: has({
    protocol: isNumber,
    accepting: isFlag,
    nonce: isText,
    reason: orAbsent(isOneOf('protocol', 'no_till_session', 'other_terminal')),
  }),
  ping: () => true,
  pong: has({
    news: orAbsent(isText),
    standstill: orAbsent(has({ terminalId: isText, label: isText, text: isText })),
  }),
  command: has({
    cmd: has({
      id: isText,
      kind: isText,
      orderId: orNull(isText),
      variables: isRecord,
      occurredAt: isText,
      actorUserId: isText,
      signerToken: orAbsent(isText),
    }),
  }),
  adoptOrder: has({ snapshot: isSnapshot }),
  ack: has({ commandId: isText, outcome: checkedBy(OUTCOMES, 'result'), notice: orAbsent(isText) }),
  orders: has({ snapshots: isListOf(isSnapshot), complete: isFlag }),
};

const isMessage = checkedBy(MESSAGES, 'type');

function checkedBy(checks: Readonly<Record<string, Check>>, member: string): Check {
  return (value) => {
    const name = isRecord(value) ? value[member] : null;
    return typeof name === 'string' && Object.hasOwn(checks, name) && checks[name]!(value);
  };
}

/** Null for what no device of the location would say. */
export const parseLanMessage = (body: unknown): LanMessage | null => (isMessage(body) ? (body as LanMessage) : null);
