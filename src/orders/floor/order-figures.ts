import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { remainingCentsOf } from '../../store/payments/collected-money';

export interface Figures {
  totalCents: number;
  remainingCents: number;
}

const CHECKED_AT_ONCE = 20;

/** What the open orders come to. Each is reckoned again only once it was touched: a full room has hundreds of them. */
export class OrderFigures {
  private readonly db: LocalDb;
  private readonly known = new Map<string, Figures>();

  constructor(db: LocalDb) {
    this.db = db;
  }

  of(orderId: string): Figures {
    let figures = this.known.get(orderId);
    if (!figures) {
      const { totalCents } = orderTotals(this.db, orderId);
      figures = { totalCents, remainingCents: remainingCentsOf(this.db, orderId, totalCents) };
      this.known.set(orderId, figures);
    }
    return figures;
  }

  readonly forget = (orderIds: readonly string[]): void => {
    for (const id of orderIds) this.known.delete(id);
  };

  /** A few changes happen without a word. Whatever was held longest is reckoned again, a handful at a time. */
  forgetOldest(): void {
    this.forget([...this.known.keys()].slice(0, CHECKED_AT_ONCE));
  }
}
