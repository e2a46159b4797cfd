import {
  AddFreeOrderItemDocument,
  AddOrderItemDocument,
  ApplyOrderDiscountDocument,
  CreateOrderDocument,
} from '../../../src/api/operations/orders/orders';
import { PosVoidPhysicalReceiptDocument } from '../../../src/api/operations/customers/documents';
import { RecordPaymentDocument } from '../../../src/api/operations/payments/payments';
import type { OperationDocument } from '../../../src/api/graphql-executor';
import { askAs } from '../../cloud/ask-as';
import type { Cloud } from '../../cloud/cloud';
import type { Dice } from '../clockwork/dice';
import { HOUSE } from '../people/menu';
import type { FiscalTill } from './fiscal-till';

const DISHES = ['trofie-al-pesto', 'acciughe-ripiene', 'cima-alla-genovese', 'margherita'];

type PayingTill = Pick<FiscalTill, 'terminalId' | 'notePaid'>;

/** The guests of a house whose fiscal documents are what matters. */
export function createService(cloud: Cloud, dice: Dice) {
  let bills = 0;

  function done<Answer>(command: OperationDocument<Record<string, Answer>, never>, input: object): Answer {
    const { data, refusal } = askAs(cloud, 'marta')(command, { input: { locationId: HOUSE, ...input } } as never);
    if (!data) throw new Error(`The cloud refuses the service: ${JSON.stringify(refusal)}`);
    return Object.values(data)[0]!;
  }

  return {
    /** One or two payments at the till for food and wine, often with something taken off. */
    sell(till: PayingTill): void {
      const orderId = `order-${++bills}`;
      done(CreateOrderDocument, { id: orderId, channel: 'dine_in', people: 0 });
      for (const [at, productId] of dice.shuffled(DISHES).slice(0, dice.between(1, 3)).entries()) {
        const dish = { id: `${orderId}-${at}`, quantity: dice.between(1, 4), modifierOptionIds: [] };
        done(AddOrderItemDocument, { ...dish, orderId, productId });
      }
      if (dice.falls(0.6)) {
        const wine = { name: 'Vermentino «Colli»', unitPriceCents: dice.between(300, 2999), vatRate: 2200 };
        done(AddFreeOrderItemDocument, { ...wine, id: `${orderId}-wine`, orderId, quantity: dice.between(1, 3) });
      }
      if (dice.falls(0.4)) {
        const off = dice.falls(0.5)
          ? { percentBasisPoints: dice.between(1, 30) * 100 }
          : { amountCents: dice.between(1, 500) };
        done(ApplyOrderDiscountDocument, { id: `${orderId}-off`, orderId, ...off });
      }
      if (dice.falls(0.2)) pay(till, orderId, 'a', { mode: 'custom', amountCents: dice.between(50, 200) });
      pay(till, orderId, 'b', { mode: 'full' });
    },

    /** Takes back one of the receipts that came out today. */
    takeBack(since: number): void {
      const out = cloud.state.receipts
        .where('locationId', HOUSE)
        .filter(({ kind, issuedAt }) => kind === 'sale' && issuedAt !== null && Date.parse(issuedAt) >= since);
      if (out.length === 0) return;
      const { paymentId } = dice.oneOf(out);
      askAs(cloud, 'marta')(PosVoidPhysicalReceiptDocument, { paymentId, locationId: HOUSE });
    },
  };

  function pay({ terminalId, notePaid }: PayingTill, orderId: string, share: string, given: object): void {
    const id = `${orderId}-${share}`;
    done(RecordPaymentDocument, {
      orderId,
      id,
      idempotencyKey: id,
      method: dice.oneOf(['cash', 'card', 'debit']),
      emissionType: 'receipt',
      terminalId,
      ...(dice.falls(0.2) && { lotteryCode: `LOTT${dice.between(1000, 9999)}` }),
      ...given,
    });
    notePaid(cloud.state.printJobs.get(id)!);
  }
}

export type Service = ReturnType<typeof createService>;
