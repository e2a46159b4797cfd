import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { currentLineId } from '../../../sync/cloud-ids/line-renames';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { useTill } from '../../../ui/navigation/till';
import { useOrderQuestion } from '../use-order-question';
import { clearableRows } from './clearable-rows';
import { removeOrderRows, type Approve } from './remove-order-rows';

export interface ClearOrderOptions {
  orderId: string;
  /** Why the order can't be emptied. */
  offReason: string | undefined;
  approve: Approve;
  onBlocked(text: string): void;
  onFailure(error: unknown): void;
  /** With what the operator has to know. */
  onDone(notice?: string): void;
}

export interface ClearOrder {
  /** The same function for as long as the register stands. */
  ask(): void;
  dialog: ReactNode;
}

/** Takes every line off the order that can go, after asking. */
export function useClearOrder(options: ClearOrderOptions): ClearOrder {
  const [asked, askAbout] = useOrderQuestion<readonly string[]>(options.orderId);
  const { db } = useTill();
  const latest = useRef({ ...options, db, askAbout });
  useLayoutEffect(() => {
    latest.current = { ...options, db, askAbout };
  });
  const close = () => askAbout(null);

  const ask = useCallback(() => {
    const order = latest.current;
    if (order.offReason) return order.onBlocked(order.offReason);
    const { rows, reason } = clearableRows(order.db, order.orderId);
    if (reason !== null) return order.onBlocked(reason);
    order.askAbout(rows.map(({ id }) => id));
  }, []);

  const clear = async () => {
    const { orderId, offReason, approve, onBlocked, onFailure, onDone } = latest.current;
    const itemIds = clearableRows(db, orderId).rows.map(({ id }) => id);
    // Another till may have changed the dishes since the question came up.
    if (itemIds.join() !== asked?.map(currentLineId).join()) return askAbout(itemIds.length > 0 ? itemIds : null);
    close();
    if (offReason) return onBlocked(offReason);
    const outcome = await removeOrderRows(db, { orderId, itemIds }, approve);
    if (outcome.kind === 'done') onDone(outcome.notice);
    if (outcome.kind === 'failed') onFailure(outcome.error);
  };

  const dialog = (
    <PosDialog
      visible={asked !== null}
      page={asked?.join()}
      title="Svuota l’ordine"
      text={
        `Tolgo tutte le righe di questo ordine: ${asked?.length} righe. L’ordine resta aperto. Se una riga è già stata ` +
        'pagata il server rifiuta di toglierla, e il rifiuto resta in coda finché qualcuno non interviene.'
      }
      onDismiss={close}
      actions={<PosButton label="Elimina" color="error" onPress={() => void clear()} />}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
    />
  );
  return { ask, dialog };
}
