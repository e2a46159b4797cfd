import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import { currentLineId } from '../../../sync/cloud-ids/line-renames';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { useOrderQuestion } from '../use-order-question';
import { CHECK_LOYALTY, clearableRows, isForLoyalty } from './clearable-rows';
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
  /** About these lines, or all. The same function for as long as the register stands. */
  ask(itemIds?: readonly string[]): void;
  dialog: ReactNode;
}

interface Question {
  rows: readonly WorkOrderItem[];
  /** Only what was selected goes. */
  isPart: boolean;
}

/** Takes every line off the order that can go, or those selected, after asking. */
export function useClearOrder(options: ClearOrderOptions): ClearOrder {
  const [asked, askAbout] = useOrderQuestion<Question>(options.orderId);
  const { db } = useTill();
  const latest = useRef({ ...options, db, askAbout });
  useLayoutEffect(() => {
    latest.current = { ...options, db, askAbout };
  });
  const close = () => askAbout(null);

  const ask = useCallback((itemIds?: readonly string[]) => {
    const order = latest.current;
    if (order.offReason) return order.onBlocked(order.offReason);
    const { rows, reason } = clearableRows(order.db, order.orderId);
    if (reason !== null) return order.onBlocked(reason);
    const chosen = itemIds && rows.filter(({ id }) => itemIds.includes(id));
    order.askAbout({ rows: chosen ?? rows, isPart: chosen !== undefined });
  }, []);

  const clear = async () => {
    const { orderId, offReason, approve, onBlocked, onFailure, onDone } = latest.current;
    if (!asked) return;
    const { isPart } = asked;
    const seen = asked.rows.map(({ id }) => currentLineId(id));
    const rows = clearableRows(db, orderId).rows.filter(({ id }) => !isPart || seen.includes(id));
    const itemIds = rows.map(({ id }) => id);
    // Another till may have changed the dishes since the question came up.
    if (itemIds.join() !== seen.join()) return askAbout(itemIds.length > 0 ? { rows, isPart } : null);
    close();
    if (offReason) return onBlocked(offReason);
    const outcome = await removeOrderRows(db, { orderId, itemIds }, approve);
    if (outcome.kind === 'done') onDone(outcome.notice);
    if (outcome.kind === 'failed') onFailure(outcome.error);
  };

  const dialog = (
    <PosDialog
      visible={asked !== null}
      page={asked?.rows.map(({ id }) => id).join()}
      title={asked?.isPart ? 'Cancella le righe scelte' : 'Svuota l’ordine'}
      text={
        asked?.isPart
          ? null
          : `Tolgo tutte le righe di questo ordine: ${asked?.rows.length} righe. L’ordine resta aperto. Se una riga è già stata ` +
            'pagata il server rifiuta di toglierla, e il rifiuto resta in coda finché qualcuno non interviene.'
      }
      onDismiss={close}
      actions={<PosButton label="Elimina" color="error" onPress={() => void clear()} />}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
    >
      {asked?.rows.some(isForLoyalty) && <PosText weight="medium">{CHECK_LOYALTY}</PosText>}
    </PosDialog>
  );
  return { ask, dialog };
}
