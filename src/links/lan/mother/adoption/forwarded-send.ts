import type { LocalDb } from '../../../../store/local-db';
import { readItems } from '../../../../store/orders/work-order-item';
import { currentLineId } from '../../../../sync/cloud-ids/line-renames';
import type { ForwardedGesture } from '../../../../sync/gestures/gesture';
import { doSubmitOrder, type SubmitOptions } from '../../../../sync/gestures/kitchen/submit-order';
import { hubOfflineNotice, type SheetPrintResult } from '../../../../sync/gestures/kitchen/till-sheets';
import { serverOnlineNow } from '../../../../sync/outbox/server-online';
import { ifGiven, InvalidForwardedCommand, textsIn, type Variables } from './forwarded-fields';

const MODES: readonly unknown[] = ['print', 'reprint', 'noprint'];

export function sendToKitchen(db: LocalDb, orderId: string, on: ForwardedGesture): SheetPrintResult {
  const options = submitOptionsIn(on.variables);
  const itemIds = ifGiven(textsIn, on.variables, 'itemIds')?.map(currentLineId);
  const gesture = itemIds ? { ...on, variables: { ...on.variables, itemIds } } : on;
  if (options?.mode === 'noprint' || !itemIds || hasDishes(db, orderId, itemIds)) {
    return doSubmitOrder(db, orderId, options, gesture);
  }
  // The handheld has reached the cloud by itself, and this till has yet to hear of it. A sheet from here would lack the
  // dish, and nobody would print it later: so the cloud, which knows every dish, has the hub print them all.
  doSubmitOrder(db, orderId, { mode: 'noprint' }, gesture);
  return { sheets: 0, notice: hubOfflineNotice({ leftToHub: true, online: serverOnlineNow() }) };
}

function submitOptionsIn({ printMode, reprintSingleSheet }: Variables): SubmitOptions | undefined {
  if (reprintSingleSheet !== undefined && typeof reprintSingleSheet !== 'boolean') {
    throw new InvalidForwardedCommand('reprintSingleSheet');
  }
  if (printMode === undefined) return undefined;
  if (!MODES.includes(printMode)) throw new InvalidForwardedCommand('printMode');
  return { mode: printMode as SubmitOptions['mode'], singleSheet: reprintSingleSheet };
}

function hasDishes(db: LocalDb, orderId: string, itemIds: readonly string[]): boolean {
  const here = new Set(readItems(db, orderId).map(({ id }) => id));
  return itemIds.every((id) => here.has(id));
}
