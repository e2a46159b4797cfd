import { readLocationHub } from '../../../store/catalogue/readers/tills';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrder } from '../../../store/orders/work-order';
import { isHandheldDevice } from '../../../store/settings/session-choice';
import { wasCommandPrinted } from '../../outbox/printed-commands';
import { serverOnlineNow } from '../../outbox/server-online';
import { currentLinkState, HANDHELD_UNREACHABLE_NOTICE } from '../../link-state';
import type { ForwardedGesture } from '../gesture';
import type { OrderTicketPayload } from './order-ticket';
import { readTicketContext, type TicketContext } from './ticket-context';
import { isTicketPrinterActive, NO_PRINTER_NOTICE, printOrderTicket } from './ticket-printer';

/** What became of the kitchen sheets of a gesture. */
export interface SheetPrintResult {
  /** How many this till prints. */
  sheets: number;
  /** What the operator has to know. */
  notice: string | null;
}

export const HUB_OFFLINE_NOTICE = 'La comanda uscirà dall’hub quando torna la connessione.';

/** Guests' online orders print at the location's hub, when it has one; every other order prints where it is sent. */
export const printsOrderTicketHere = (order: {
  origin: string | null;
  terminalId: string;
  hubTerminalId: string | null;
}) => order.origin !== 'online' || order.hubTerminalId === null || order.hubTerminalId === order.terminalId;

export const hubOfflineNotice = ({ leftToHub, online }: { leftToHub: boolean; online: boolean }) =>
  leftToHub && !online ? HUB_OFFLINE_NOTICE : null;

/** For the sheets that this till prints itself; null when it leaves them to somebody else. */
export function ticketContextFor(db: LocalDb, order: WorkOrder, forwarded?: ForwardedGesture): TicketContext | null {
  const sheet = sheetAskedHere(db, order, forwarded);
  return sheet?.printsHere ? sheet.context : null;
}

/** What to tell the operator about a sheet that the hub can't get now. */
export function hubNoticeFor(db: LocalDb, order: WorkOrder, forwarded?: ForwardedGesture): string | null {
  const sheet = sheetAskedHere(db, order, forwarded);
  return sheet && hubOfflineNotice({ leftToHub: !sheet.printsHere, online: serverOnlineNow() });
}

/** What to tell a waiter whose handheld reaches nobody that could print. */
export const handheldNoticeFor = (db: LocalDb): string | null =>
  isHandheldDevice(db) && currentLinkState() === 'none' ? HANDHELD_UNREACHABLE_NOTICE : null;

function sheetAskedHere(db: LocalDb, order: WorkOrder, forwarded?: ForwardedGesture) {
  if (!isTicketPrinterActive() || isHandheldDevice(db)) return null;
  if (forwarded && wasCommandPrinted(db, forwarded.commandId)) return null;
  const context = readTicketContext(db, order);
  if (context === null) return null;
  const hubTerminalId = readLocationHub(db, order.locationId)?.orderTicketHubTerminalId ?? null;
  return {
    context,
    printsHere: printsOrderTicketHere({ origin: order.origin, terminalId: context.terminalId, hubTerminalId }),
  };
}

export const NO_SHEETS: SheetPrintResult = { sheets: 0, notice: null };

/** Hands over the sheets that a gesture wants, in its transaction, if it is this till that prints them. */
export function printTillSheets(
  db: LocalDb,
  order: WorkOrder,
  forwarded: ForwardedGesture | undefined,
  build: (context: TicketContext) => OrderTicketPayload[],
): SheetPrintResult {
  const context = ticketContextFor(db, order, forwarded);
  let notice = hubNoticeFor(db, order, forwarded);
  let sheets = 0;
  for (const sheet of context ? build(context) : []) {
    const outcome = printOrderTicket(sheet);
    // Nobody here prints a sheet that was skipped, so the cloud mustn't hear that it was printed.
    if (outcome.status === 'skipped') notice = `Il foglio non è uscito: ${outcome.reason}.`;
    else sheets++;
    if (outcome.status === 'no_printer') notice = NO_PRINTER_NOTICE;
  }
  return { sheets, notice };
}
