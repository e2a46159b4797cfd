import { useCallback, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import { paidItemQuantitiesOf } from '../../../store/payments/payment-history';
import { ruleText } from '../../../sync/refusals/rule-text';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { liveTopLevelRows, removalRule, removeOrderRows, type Approve } from './remove-order-rows';

export interface ClearOrderOptions {
  db: LocalDb;
  orderId: string;
  /** Why the order can't be emptied. */
  offReason: string | undefined;
  approve: Approve;
  onBlocked(text: string): void;
  onFailure(error: unknown): void;
  onDone(): void;
}

export interface ClearOrder {
  /** The same function for as long as the register stands. */
  ask(): void;
  dialog: ReactNode;
}

/** What emptying the order takes off, and why that is nothing when it is. */
export function clearableRows(db: LocalDb, orderId: string): { rows: readonly WorkOrderItem[]; reason: string | null } {
  const paid = paidItemQuantitiesOf(db, orderId);
  const lines = liveTopLevelRows(db, orderId);
  const rows = lines.filter((line) => removalRule(line, paid) === null);
  if (rows.length > 0) return { rows, reason: null };
  return { rows, reason: lines[0] ? ruleText(removalRule(lines[0], paid)) : 'L’ordine è già vuoto.' };
}

/** Takes every line off the order that can go, after asking. */
export function useClearOrder(options: ClearOrderOptions): ClearOrder {
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });
  const [asked, setAsked] = useState<{ orderId: string; count: number } | null>(null);
  if (asked && asked.orderId !== options.orderId) setAsked(null);
  const close = () => setAsked(null);

  const ask = useCallback(() => {
    const { db, orderId, offReason, onBlocked } = latest.current;
    if (offReason) return onBlocked(offReason);
    const { rows, reason } = clearableRows(db, orderId);
    if (reason !== null) return onBlocked(reason);
    setAsked({ orderId, count: rows.length });
  }, []);

  const clear = async () => {
    close();
    const { db, orderId, offReason, approve, onBlocked, onFailure, onDone } = latest.current;
    if (offReason) return onBlocked(offReason);
    const itemIds = clearableRows(db, orderId).rows.map(({ id }) => id);
    const outcome = await removeOrderRows(db, { orderId, itemIds }, approve);
    if (outcome.kind === 'done') onDone();
    if (outcome.kind === 'failed') onFailure(outcome.error);
  };

  const dialog = (
    <PosDialog
      visible={asked !== null}
      title="Svuota l’ordine"
      text={
        `Tolgo tutte le righe di questo ordine: ${asked?.count} righe. L’ordine resta aperto. Se una riga è già stata ` +
        'pagata il server rifiuta di toglierla, e il rifiuto resta in coda finché qualcuno non interviene.'
      }
      onDismiss={close}
      actions={<PosButton label="Elimina" color="error" onPress={() => void clear()} />}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
    />
  );
  return { ask, dialog };
}
