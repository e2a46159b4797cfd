/*
 * Takes on requests for courtesy copies and later has them drawn. `printCopy` resolves the route,
 * stores a ledger row and only then hands the entry to the queue, without waiting for paper.
 * `createCopyDrawing` serves the other end: for each entry it reads printers, routes and
 * departments again, so a copy follows the routing of the moment it is drawn. Both ends work on
 * the database of the same core.
 */
import { messageOf } from '../../domain/message-of';
import { DiskError } from '../../store/db/disk-error';
import { log } from '../../platform/log';
import { copyPayloadOf } from '../../printers/copies/copy-payload';
import { readDepartments } from '../../store/catalogue/readers/departments';
import { readPrinters } from '../../store/catalogue/readers/printers';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import type { DrawSheets } from '../device-queue/sheet-jobs';
import { ledgerIsAwaitingAdmitted } from '../ledger/ledger-reads';
import { recordJob } from '../ledger/record-job';
import { STOPPED_TEXT } from '../texts/off-reasons';
import type { CopyPrinting } from './copy-printing';
import { resolveCopyRoute, type CopyRoute } from './copy-route';
import { sealedCopy } from '../ledger/gift-card-seal';
import { enqueueCopyJob } from './enqueue-copy-job';
import type { HubEntry } from '../stack/hub-entry';
import type { StackCore } from '../stack/stack-core';
import { ticketRoutesOf } from './ticket-routes';

/** Takes on the sheets that guests get beside a fiscal document or before it. */
export function createCopyPrinting(core: StackCore): CopyPrinting {
  const { db, locationId, isStopped, enqueue } = core;
  const unresolved = (reason: string): CopyRoute => ({ ok: false, reason, missing: null });

  const copyRoute: CopyPrinting['copyRoute'] = (kind) => {
    // Here and for a till without routing `missing` is null: the cause is the state of the till,
    // not one absent department or printer.
    if (isStopped()) return unresolved(STOPPED_TEXT);
    try {
      if (readSetting(db, SETTING_KEYS.routingSyncedAt) === null) {
        return unresolved('le stampanti non sono ancora state scaricate su questa cassa');
      }
      return resolveCopyRoute(kind, readDepartments(db, locationId), ticketRoutesOf(core));
    } catch (error) {
      // Only a disk failure leaves as an exception. Another read error becomes a reason, which
      // `printCopy` turns into a `skipped` answer.
      if (error instanceof DiskError) throw error;
      log.warn('copia di cortesia: Catalogo non leggibile', messageOf(error));
      return unresolved(messageOf(error));
    }
  };

  return {
    copyRoute,
    printCopy(request) {
      const route = copyRoute(request.kind);
      if (!route.ok) {
        log.info('copia di cortesia: nessuna stampante, foglio non prodotto', request.kind, route.reason);
        return { status: 'skipped', reason: route.reason };
      }
      const payload = copyPayloadOf(request);
      // The key serves as id and as subject of the row, so what goes into it decides whether a
      // repeated request is a new job.
      const id = payload.copyKey;
      let entry: HubEntry;
      try {
        // The payload is stored in its sealed form; `enqueueCopyJob` opens it again before
        // drawing.
        entry = {
          id,
          kind: 'courtesy_copy',
          subjectId: id,
          amountCents: request.totalCents,
          payload: JSON.stringify(sealedCopy(payload)),
          jobAt: request.at,
          error: null,
        };
        if (recordJob(db, entry) === 'already_known') return { status: 'already_known' };
      } catch (error) {
        // The gesture that it belongs to is stored with it, or not at all.
        if (error instanceof DiskError) throw error;
        log.warn('copia di cortesia: riga non registrata', id, messageOf(error));
        return { status: 'skipped', reason: messageOf(error) };
      }
      // Not awaited, so the answer comes at once. The row is already stored by now, and a failure
      // here is logged without changing the answer.
      enqueue(entry).catch((error) => log.error('copia di cortesia: accodamento non riuscito', id, messageOf(error)));
      // This is the printer at the time of the request; drawing resolves the route anew and may
      // pick another.
      return { status: 'queued', printerId: route.printerId };
    },
  };
}

/** Draws a copy for the printer that makes its kind at that moment. */
export const createCopyDrawing =
  (core: StackCore): DrawSheets =>
  (queue, entry) => {
    const { db, locationId, now } = core;
    return enqueueCopyJob(
      {
        queue,
        now: now(),
        printers: readPrinters(db, locationId),
        routes: ticketRoutesOf(core),
        departments: readDepartments(db, locationId),
        isAskedAgain: ledgerIsAwaitingAdmitted(db, entry.id),
      },
      entry,
    );
  };
