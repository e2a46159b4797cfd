import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb, SqlValue } from '../../store/local-db';
import { OPEN_ORDER_STATUS } from '../../store/orders/work-order';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { ORDER_SUM } from '../order-sum';

export interface Figures {
  totalCents: number;
  remainingCents: number;
}

const NOTHING: Figures = { totalCents: 0, remainingCents: 0 };

/** All in one question: a full room has hundreds of orders. Only those that somebody has paid on are looked into. */
const SUMS = `SELECT id, ${ORDER_SUM} AS totalCents, paid_cents > 0
    OR EXISTS (SELECT 1 FROM local_payment WHERE order_id = work_order.id)
    OR EXISTS (SELECT 1 FROM server_order_payments WHERE order_id = work_order.id) AS hasMoney
  FROM work_order`;

interface Sum {
  id: string;
  totalCents: number;
  hasMoney: number | null;
}

const readFigures = (db: LocalDb, condition: string, params: readonly SqlValue[]): ReadonlyMap<string, Figures> =>
  new Map(db.all<Sum>(`${SUMS} ${condition}`, params).map((sum) => [sum.id, figuresOf(db, sum)]));

function figuresOf(db: LocalDb, { id, totalCents, hasMoney }: Sum): Figures {
  if (!Number.isSafeInteger(totalCents)) return NOTHING;
  return { totalCents, remainingCents: hasMoney ? remainingOf(db, id, totalCents) : Math.max(0, totalCents) };
}

/** An order whose payments can't be read still has its table, and takes none of the others with it. */
function remainingOf(db: LocalDb, orderId: string, totalCents: number): number {
  try {
    return remainingCentsOf(db, orderId, totalCents);
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('sala: conto illeggibile', orderId, error);
    return totalCents;
  }
}

/** What the open orders come to, by their ids. */
export const openOrderFigures = (db: LocalDb, locationId: string) =>
  readFigures(db, 'WHERE status = ? AND location_id = ?', [OPEN_ORDER_STATUS, locationId]);

export const figuresOfOrder = (db: LocalDb, orderId: string): Figures =>
  readFigures(db, 'WHERE id = ?', [orderId]).get(orderId) ?? NOTHING;
