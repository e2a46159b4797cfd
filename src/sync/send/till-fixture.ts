import { askAs } from '../../../dev/cloud/ask-as';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { createFaults } from '../../../dev/cloud/faults';
import { GraphqlRequestError, type GraphqlCallOptions, type OperationDocument } from '../../api/graphql-executor';
import { operationText } from '../../api/operation-text';
import { PosOrderDocument } from '../../api/operations/orders/orders';
import { PosOneOrderPaymentsDocument } from '../../api/operations/payments/payments';
import type { SalesChannel } from '../../api/schema-enums';
import type { JsonObject } from '../../domain/json';
import { newId } from '../../platform/random/new-id';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { recordLocalPayment } from '../../store/payments/local-payment';
import { doAddOrderItem } from '../gestures/lines/add-item';
import { doCloseOrder, doCreateOrder } from '../gestures/order/order-life';
import { recordPaymentCommand } from '../outbox/commands/order-commands';
import { enqueue } from '../outbox/queue/enqueue';
import type { CommandSender } from './command-sender';

export interface Call {
  operation: string;
  input: JsonObject;
  options: GraphqlCallOptions;
}

/** Takes so much in cash. */
function takeCash(db: LocalDb, orderId: string, amountCents: number): string {
  const id = newId();
  const occurredAt = new Date().toISOString();
  const payment = { orderId, locationId: 'porto', method: 'cash', emissionType: 'receipt' } as const;
  const taken = { customerId: null, cardTxId: null, lines: null };
  const variables = { id, ...payment, mode: 'full', idempotencyKey: id, chargedAmountCents: amountCents } as const;
  db.transaction(() => {
    recordLocalPayment(db, { id, ...payment, ...taken, amountCents }, occurredAt);
    enqueue(db, recordPaymentCommand({ variables, occurredAt }));
  });
  return id;
}

/** Takes the whole bill in cash, or what is left of it, and closes the order. */
export const payCash = (db: LocalDb, orderId: string, leftCents = orderTotals(db, orderId).totalCents): string =>
  db.transaction(() => {
    const id = takeCash(db, orderId, leftCents);
    doCloseOrder(db, orderId);
    return id;
  });

/** A till in the osteria by the port, and its cloud, in one process: what `faults` says goes wrong between them. */
export function openTillWithCloud(db = openTillDb(':memory:')) {
  const cloud = createCloud(osteria());
  const faults = createFaults();
  const calls: Call[] = [];
  const ask = askAs(cloud, 'marta');

  const sender: CommandSender = {
    async execute<Data, Variables>(
      document: OperationDocument<Data, Variables>,
      variables?: Variables,
      options: GraphqlCallOptions = {},
    ): Promise<Data> {
      const text = operationText(document);
      const operation = /mutation (\w+)/.exec(text)?.[1];
      if (operation) calls.push({ operation, input: (variables as { input: JsonObject }).input, options });
      const fault = faults.of(text);
      if (fault?.kind === 'cut') throw new TypeError('Network request failed');
      if (fault?.kind === 'refused') throw refused(fault);
      const { data, refusal } = ask(document as OperationDocument, variables as JsonObject, options.headers);
      if (fault?.kind === 'lost') throw new GraphqlRequestError('no answer within 20000ms', { timedOut: true });
      if (refusal) throw refused(refusal as JsonObject);
      return structuredClone(data) as Data;
    },
  };

  const take = (orderId: string, amountCents: number) => takeCash(db, orderId, amountCents);

  return {
    db,
    cloud,
    faults,
    calls,
    sender,

    open: (tableId: string | null = null, channel: SalesChannel = 'dine_in') =>
      doCreateOrder(db, { locationId: 'porto', tableId, channel, people: 0 }),

    add: (orderId: string, unitPriceCents = 750) =>
      doAddOrderItem(db, {
        orderId,
        productId: 'margherita',
        name: 'Margherita',
        unitPriceCents,
        vatRateBasisPoints: 1000,
        quantity: 1,
      }),

    take,

    pay: (orderId: string, leftCents?: number): string => payCash(db, orderId, leftCents),

    serverOrder: (id: string) => ask(PosOrderDocument, { locationId: 'porto', id }).data!.order,
    serverPayments: (id: string) =>
      ask(PosOneOrderPaymentsDocument, { locationId: 'porto', id }).data!.order?.payments ?? [],
  };
}

export type TillWithCloud = ReturnType<typeof openTillWithCloud>;

const refused = ({ code, message = 'refused', ...facts }: JsonObject) =>
  new GraphqlRequestError(String(message), {
    serverAnswered: true,
    code: code as string,
    extensions: { code, ...facts },
  });
