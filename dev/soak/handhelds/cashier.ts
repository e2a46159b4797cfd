import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../../src/store/orders/work-order';
import type { Dice } from '../clockwork/dice';
import { closeIfSettled, takeMoney } from '../people/checkout';
import type { RunningApp } from '../till';

interface Till {
  dice: Dice;
  /** Null where others may change a bill until the last moment: then nobody waits for them. */
  isAgreed: ((orderId: string) => boolean) | null;
}

/** Whoever takes the money of a waiter's guests at the till, one after the other. */
export function createCashier({ dice, isAgreed }: Till) {
  const billed = new Set<string>();

  function takesMoney({ db, checkout, engine }: RunningApp, asked: string): boolean {
    const id = resolveOrderId(db, asked);
    const order = id === null ? null : readOrder(db, id);
    if (order === null || isAgreed?.(order.id) === false) return false;
    if (order.status !== OPEN_ORDER_STATUS) return !billed.delete(asked);
    const at = { db, dice, order, checkout, tables: [], manager: null };
    const isBusy = takeMoney(at) || closeIfSettled(at);
    engine.kick();
    return isBusy;
  }

  return {
    send: (orderId: string) => void billed.add(orderId),
    attend: (app: RunningApp) => void [...billed].some((orderId) => takesMoney(app, orderId)),
  };
}
