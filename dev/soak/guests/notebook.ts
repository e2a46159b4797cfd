import { PosOrderDocument } from '../../../src/api/operations/orders/orders';
import { isLive } from '../../../src/domain/order-lines/order-item';
import type { ItemPick } from '../../../src/domain/payments/checkout/item-picks';
import type { LocalDb } from '../../../src/store/local-db';
import { readItems } from '../../../src/store/orders/work-order-item';
import { readStandingPayments } from '../../../src/store/payments/collected-money';
import { orderPaymentHistory } from '../../../src/store/payments/payment-history';
import { hasUnsettledCommands } from '../../../src/sync/outbox/queue/outbox-queries';
import { askAs } from '../../cloud/ask-as';
import type { Cloud } from '../../cloud/cloud';
import { HOUSE } from '../people/menu';

/** Guests who share a bill, with what they know themselves, whatever a till says. */
export interface Party {
  orderId: string;
  /** The till of whoever serves them: nobody else takes their orders. */
  home: string;
  /** What they have had and not sent back. */
  hadCents: number;
  /** What they have put on the counter. */
  notesCents: number;
  /** What they have back, and what was taken off the invoice that follows. */
  givenBackCents: number;
  /** The cloud is taking money off their gift card, or their card goes to the terminal once more. */
  isWaiting: boolean;
}

/** Sums that came in over the counter, as notes, cheques or the slip of a transfer. */
const OVER_THE_COUNTER: readonly string[] = ['cash', 'checks', 'bankTransfer'];

const IN_DOUBT = `SELECT 1 FROM card_tx WHERE order_id = ? AND state NOT IN ('declined', 'aborted')
  AND record_dismissed_at IS NULL AND NOT EXISTS (SELECT 1 FROM local_payment WHERE local_payment.id = card_tx.id)`;

export function openNotebook(cloud: Cloud) {
  const parties: Party[] = [];
  const tills = new Map<string, LocalDb>();
  const files = () => [...tills.values()];
  const inCloud = (orderId: string) =>
    cloud.state.payments.where('orderId', orderId).filter(({ status }) => status !== 'canceled');

  /** All that anybody in the house has taken from them, each payment once. */
  function paidBy({ orderId }: Party): number {
    const payments = [...files().flatMap((db) => readStandingPayments(db, orderId)), ...inCloud(orderId)];
    const amounts = new Map(payments.map(({ id, amountCents }) => [id, amountCents]));
    return [...amounts.values()].reduce((sum, cents) => sum + cents, 0);
  }

  /** Whether these dishes came, and nobody of them has paid for one yet. */
  function areTheirs({ orderId, home }: Party, picks: readonly ItemPick[]): boolean {
    const payments = new Map(files().flatMap((db) => orderPaymentHistory(db, orderId).map((paid) => [paid.id, paid])));
    const paid = [...payments.values()].flatMap(({ items }) => items);
    const lines = readItems(tills.get(home)!, orderId).filter(isLive);
    return picks.every(({ orderItemId, quantity }) => {
      // A beer that costs what its size costs is paid by that alone.
      const parts = lines.filter(({ id, parentId }) => id === orderItemId || parentId === orderItemId);
      return parts.every((part) => {
        const before = paid.filter((pick) => pick.orderItemId === part.id);
        return quantity <= before.reduce((count, pick) => count - pick.quantity, part.quantity);
      });
    });
  }

  function disagreements(party: Party): string[] {
    const { orderId, hadCents, notesCents, givenBackCents } = party;
    // Somebody is still asked what became of a card. Who has had nothing has nothing to close.
    if (isInDoubt(party) || (hadCents === 0 && notesCents === 0)) return [];
    const order = askAs(cloud, 'marta')(PosOrderDocument, { locationId: HOUSE, id: orderId }).data!.order!;
    const payments = inCloud(orderId);
    const sumOf = (paid: typeof payments) => paid.reduce((sum, { amountCents }) => sum + amountCents, 0);
    const overTheCounter = sumOf(payments.filter(({ method }) => OVER_THE_COUNTER.includes(method)));
    const told = { status: order.status, total: order.totalCents, paid: sumOf(payments), notes: overTheCounter };
    const own = { status: 'closed', total: hadCents, paid: hadCents + givenBackCents, notes: notesCents };
    const isSame = JSON.stringify(told) === JSON.stringify(own);
    return isSame ? [] : [`${orderId}: the guests say ${JSON.stringify(own)}, the cloud ${JSON.stringify(told)}`];
  }

  const isInDoubt = ({ orderId, isWaiting }: Party) =>
    isWaiting || files().some((db) => db.all(IN_DOUBT, [orderId]).length > 0);

  return {
    parties,
    tills,
    isInDoubt,
    areTheirs,
    dueFrom: (party: Party): number => party.hadCents + party.givenBackCents - paidBy(party),
    /** The cloud has heard of everything that was done for them at the other tills. */
    isHeardOf: ({ orderId }: Party, at: string): boolean =>
      [...tills].every(([name, db]) => name === at || !hasUnsettledCommands(db, orderId)),
    disagreements: (): string[] => parties.flatMap(disagreements),
  };
}

export type Notebook = ReturnType<typeof openNotebook>;
