import type { LocalDb } from '../../../store/local-db';
import { readItems, upsertItem, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { submitOrderCommand } from '../../outbox/commands/order-commands';
import { changeOrder, rewriteOrder, type ForwardedGesture } from '../gesture';
import { isShownInRegister } from '../lines/register-lines';
import { withCooksOfNow } from './cooks-of-now';
import {
  buildTillItemIdsPayload,
  buildTillTranchePayload,
  tillSheetDedupKey,
  type OrderOnSheet,
  type OrderTicketPayload,
} from './order-ticket';
import { handheldNoticeFor, NO_SHEETS, printTillSheets, type SheetPrintResult } from './till-sheets';
import { alreadyFiredTopLevelLines, forwardedTranche, tillTrancheOf, type TillTranche } from './tranche';

export interface SubmitOptions {
  /** "noprint" sends the dishes without a sheet, "reprint" prints again what the kitchen has. */
  mode: 'print' | 'reprint' | 'noprint';
  /** Whether a reprint takes the new dishes onto its sheet. It has to say so when there are any. */
  singleSheet?: boolean;
}

/** Sends the kitchen everything that it hasn't seen yet. */
export function doSubmitOrder(
  db: LocalDb,
  orderId: string,
  options?: SubmitOptions,
  forwarded?: ForwardedGesture,
): SheetPrintResult {
  const { mode, singleSheet }: SubmitOptions = options ?? { mode: 'print' };
  return changeOrder(db, orderId, forwarded, (order, on, queue) => {
    // A cover line without guests is nothing to send, and the operator isn't asked about it.
    const lines = withCooksOfNow(db, order.locationId, readItems(db, orderId).filter(isShownInRegister));
    const tranche = forwardedTranche(tillTrancheOf(lines), forwarded);
    const hasNewLines = tranche.itemIds.length > 0;
    if (mode === 'reprint' && hasNewLines && singleSheet === undefined) {
      throw new Error(`Reprint of order ${orderId} has new lines and no single-sheet answer`);
    }
    const wantsSheet = mode === 'reprint' || (mode === 'print' && hasNewLines);
    const { sheets, notice } = wantsSheet
      ? printTillSheets(db, order, forwarded, (context) =>
          submitSheetsOf({ order, context, allItems: lines }, tranche, { mode, singleSheet }, on.occurredAt),
        )
      : NO_SHEETS;

    for (const row of tranche.rows) upsertItem(db, { ...row, status: 'fired' });
    rewriteOrder(db, order, on);
    const command = submitOrderCommand({
      ...on,
      printMode: options?.mode,
      reprintSingleSheet: singleSheet,
      itemIds: tranche.itemIds,
      printedByTerminal: sheets > 0 || undefined,
    });
    queue(command);
    const onNoSheet = wantsSheet && !forwarded ? onNoSheetNotice(tranche.rows) : null;
    return { sheets, notice: notice ?? handheldNoticeFor(db) ?? onNoSheet };
  });
}

/** What is typed at the till belongs to no department, and so stands on none of their sheets. */
function onNoSheetNotice(rows: readonly WorkOrderItem[]): string | null {
  const free = rows.filter(({ type, primaryDepartmentIds }) => type === 'free' && primaryDepartmentIds.length === 0);
  const dishes = free.reduce((sum, { quantity }) => sum + quantity, 0);
  if (dishes === 0) return null;
  return dishes === 1
    ? '1 piatto battuto a mano non è su nessuna comanda: dillo tu in cucina.'
    : `${dishes} piatti battuti a mano non sono su nessuna comanda: dillo tu in cucina.`;
}

function submitSheetsOf(
  on: OrderOnSheet,
  { itemIds, rows }: TillTranche,
  { mode, singleSheet }: SubmitOptions,
  at: string,
): OrderTicketPayload[] {
  if (mode === 'noprint') return [];
  const newLines = itemIds.length > 0 ? [buildTillTranchePayload({ ...on, rows, firedAt: at })] : [];
  if (mode === 'print') return newLines;

  const dedupKey = tillSheetDedupKey(on.order.id, 'reprint', at);
  const reprintOf = (ids: readonly string[]) =>
    ids.length > 0 ? [buildTillItemIdsPayload({ ...on, itemIds: ids, printedAt: at, kind: 'reprint', dedupKey })] : [];
  const firedIds = alreadyFiredTopLevelLines(on.allItems).map((dish) => dish.id);
  return singleSheet ? reprintOf([...firedIds, ...itemIds]) : [...reprintOf(firedIds), ...newLines];
}
