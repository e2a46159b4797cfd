/*
 * Sets up a demo cloud for tests and gives them short helpers to work on it. The helpers share the
 * one cloud that openHouse creates: done sends a command as marta and throws if it is refused,
 * while refusalOf hands the refusal back. Set-up steps go through done, so a broken one stops the
 * test where it happens.
 */
import type { OperationDocument } from '../../../src/api/graphql-executor';
import {
  AddOrderItemDocument,
  CreateOrderDocument,
  PosOrderDocument,
  type ServerOrder,
} from '../../../src/api/operations/orders/orders';
import { RecordPaymentDocument } from '../../../src/api/operations/payments/payments';
import { askAs } from '../ask-as';
import { systemClock } from '../clock';
import { createCloud } from '../cloud';
import { osteria } from '../demo/osteria';

type Command<Answer> = OperationDocument<Record<string, Answer>, never>;

/**
 * The cast lets tests send wrong input on purpose, but the compiler won't catch a slip either. The
 * location comes first so that a test can name another.
 */
const inputOf = (input: object) => ({ input: { locationId: 'porto', ...input } }) as never;

/** The house by the port on an evening in March. Marta runs it and may do everything. */
export function openHouse() {
  const now = Date.parse('2026-03-06T18:30:00.000Z');
  // Time stands still here: now gives the same instant however often the cloud asks.
  const cloud = createCloud(osteria(), { ...systemClock, now: () => now });
  const marta = askAs(cloud, 'marta');

  function done<Answer>(command: Command<Answer>, input: object): Answer {
    const { data, refusal } = marta(command, inputOf(input));
    if (!data) throw new Error(JSON.stringify(refusal));
    // Takes the first field of the answer, whatever its name, so it suits commands that answer
    // with one.
    return Object.values(data)[0]!;
  }

  return {
    cloud,
    done,

    /** Why the cloud won't; undefined when it did. */
    refusalOf: (command: Command<unknown>, input: object, who = 'marta') =>
      askAs(cloud, who)(command, inputOf(input)).refusal,

    open: (id: string, given: object = {}): ServerOrder =>
      done(CreateOrderDocument, { id, channel: 'dine_in', people: 0, ...given }),

    add: (orderId: string, id: string, productId: string, given: object = {}): ServerOrder =>
      done(AddOrderItemDocument, { id, orderId, productId, quantity: 1, modifierOptionIds: [], ...given }),

    pay: (orderId: string, id: string, given: object = {}) =>
      done(RecordPaymentDocument, paymentOf(orderId, id, given)),

    // The query takes its variables bare, without the input wrapper that commands get from
    // inputOf.
    order: (id: string): ServerOrder => marta(PosOrderDocument, { locationId: 'porto', id }).data!.order!,
  };
}

export type House = ReturnType<typeof openHouse>;

/** The whole bill in cash at the first till, unless told otherwise. */
export const paymentOf = (orderId: string, id: string, given: object = {}) => ({
  orderId,
  id,
  idempotencyKey: id,
  method: 'cash',
  mode: 'full',
  emissionType: 'receipt',
  terminalId: 'porto-cassa-1',
  ...given,
});
