import { log } from '../../platform/log';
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
      figures = this.reckon(orderId);
      this.known.set(orderId, figures);
    }
    return figures;
  }

  /** An order that can't be read still has its table, and takes none of the others with it. */
  private reckon(orderId: string): Figures {
    try {
      const { totalCents } = orderTotals(this.db, orderId);
      return { totalCents, remainingCents: remainingCentsOf(this.db, orderId, totalCents) };
    } catch (error) {
      log.error('sala: conto illeggibile', orderId, error);
      return { totalCents: 0, remainingCents: 0 };
    }
  }

  readonly forget = (orderIds: readonly string[]): void => {
    for (const id of orderIds) this.known.delete(id);
  };

  /** A few changes happen without a word. Whatever was held longest is reckoned again, a handful at a time. */
  forgetOldest(): void {
    this.forget([...this.known.keys()].slice(0, CHECKED_AT_ONCE));
  }
}
