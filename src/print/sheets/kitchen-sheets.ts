import { messageOf } from '../../domain/message-of';
import { DiskError } from '../../store/db/disk-error';
import { log } from '../../platform/log';
import { readDepartments } from '../../store/catalogue/readers/departments';
import { readPrinters } from '../../store/catalogue/readers/printers';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import { NO_PRINTER_NOTICE, type TicketPrinter } from '../../sync/gestures/kitchen/ticket-printer';
import type { DrawSheets } from '../device-queue/sheet-jobs';
import { ledgerIsAwaitingAdmitted } from '../ledger/ledger-reads';
import { recordJob } from '../ledger/record-job';
import { STOPPED_TEXT } from '../texts/off-reasons';
import { enqueueTicketJob } from './enqueue-ticket-job';
import type { HubEntry } from '../stack/hub-entry';
import type { StackCore } from '../stack/stack-core';
import { stillWanted } from './still-wanted';
import { ticketRoutesOf } from './ticket-routes';

/** Takes on a kitchen sheet in the transaction of its gesture; the printers get it when that is over. */
export function createTicketPrinter(core: StackCore): TicketPrinter {
  const { db, isStopped, enqueue, now } = core;
  return (ticket) => {
    if (isStopped()) return { status: 'skipped', reason: STOPPED_TEXT };
    const id = ticket.dedupKey;
    const entry: HubEntry = {
      id,
      kind: ticket.kind === 'course' ? 'course' : 'order_ticket',
      subjectId: id,
      amountCents: null,
      payload: JSON.stringify(ticket),
      // Not the ticket's own time: the clock of the handheld that sent it may be hours slow, and its waiter hears that it prints.
      jobAt: now().toISOString(),
      error: null,
    };
    try {
      if (recordJob(db, entry) === 'already_known') return { status: 'already_known' };
    } catch (error) {
      // The gesture that it belongs to is stored with it, or not at all.
      if (error instanceof DiskError) throw error;
      log.warn('comanda in cassa: riga non registrata', id, messageOf(error));
      return { status: 'skipped', reason: messageOf(error) };
    }
    enqueue(entry).catch((error) => log.error('comanda in cassa: accodamento non riuscito', id, messageOf(error)));
    const isRoutingKnown = readSetting(db, SETTING_KEYS.routingSyncedAt) !== null;
    return isRoutingKnown && ticketRoutesOf(core).length === 0
      ? { status: 'no_printer', reason: NO_PRINTER_NOTICE }
      : { status: 'queued' };
  };
}

/** Draws a kitchen sheet over the routes, printers and names as they are when it prints. */
export const createTicketDrawing =
  (core: StackCore): DrawSheets =>
  (queue, entry) => {
    const { db, locationId, now } = core;
    return enqueueTicketJob(
      {
        queue,
        now: now(),
        printers: readPrinters(db, locationId),
        routes: ticketRoutesOf(core),
        departmentNames: new Map(readDepartments(db, locationId).map(({ id, name }) => [id, name])),
        displayNumberOf: (orderId) => readOrder(db, resolveOrderId(db, orderId) ?? orderId)?.displayNumber ?? null,
        wantedOf: (ticket, mayBeOnPaper) => stillWanted(db, ticket, mayBeOnPaper),
        isAskedAgain: ledgerIsAwaitingAdmitted(db, entry.id),
      },
      entry,
    );
  };
