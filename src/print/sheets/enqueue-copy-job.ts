/*
 * Turns a stored ledger entry into jobs on a printer's queue. The payload is checked and opened
 * first, then come the age and the route, and the first check that fails gives a refusal before
 * anything is queued. What passes is rendered once and queued as often as the route says.
 */
import { parseJson } from '../../domain/json';
import { isCourtesyCopyPayload } from '../../printers/copies/copy-payload';
import { COPY_LABELS } from '../../printers/copies/copy-request';
import { buildCopySheet } from '../../printers/copies/copy-sheet';
import { lineWidthOf } from '../../printers/sheets/line-width';
import type { TicketRoute } from '../../printers/sheets/route-items';
import type { CatalogDepartment, CatalogPrinter } from '../../store/catalogue/records';
import type { DeviceJobQueue } from '../device-queue/device-job';
import type { DrawnSheets } from '../device-queue/sheet-jobs';
import { isJobTooOld } from '../fiscal/job-age';
import { openedCopy } from '../ledger/gift-card-seal';
import { LEDGER_REASON_NO_COPY_ROUTE, LEDGER_REASON_TOO_OLD } from '../ledger/ledger-reasons';
import type { HubEntry } from '../stack/hub-entry';
import { resolveCopyRoute } from './copy-route';

export interface CopyJobDeps {
  queue: DeviceJobQueue;
  printers: readonly CatalogPrinter[];
  /** Of this till. */
  routes: readonly TicketRoute[];
  departments: readonly CatalogDepartment[];
  now: Date;
  /** Somebody still wants it, however old it is. */
  isAskedAgain: boolean;
}

/** Draws a copy and puts it on the printer that makes its kind. */
export function enqueueCopyJob(deps: CopyJobDeps, { id, payload, jobAt }: HubEntry): DrawnSheets {
  const { queue, printers, routes, departments, now, isAskedAgain } = deps;
  const sealed = parseJson(payload);
  // Opening is tried only on a payload of the right shape, and a falsy result of either step ends
  // as `bad_payload`.
  const copy = isCourtesyCopyPayload(sealed) && openedCopy(sealed);
  if (!copy) return { status: 'refused', reason: 'bad_payload' };
  if (!isAskedAgain && isJobTooOld(jobAt, now)) return { status: 'refused', reason: LEDGER_REASON_TOO_OLD };

  const route = resolveCopyRoute(copy.copyKind, departments, routes);
  // A route can name a printer that is not in the list; that counts as having no route.
  const printer = route.ok && printers.find((candidate) => candidate.id === route.printerId);
  if (!printer) return { status: 'refused', reason: LEDGER_REASON_NO_COPY_ROUTE };

  // The till opens the drawer of its built-in printer itself.
  const cashDrawer = !!copy.cashDrawer && printer.autoOpenDrawer && printer.connectionType !== 'sunmi_internal';
  const data = buildCopySheet({ copy, lineWidth: lineWidthOf(printer), cashDrawer });
  const label = COPY_LABELS[copy.copyKind];
  // The copies share the same bytes and ledger id, so a route with `copies` 2 gives two jobs that
  // differ in nothing.
  for (let sheet = 0; sheet < route.copies; sheet++) {
    queue.enqueue({ ledgerId: id, printer, draw: () => data, label });
  }
  return { status: 'queued', unaddressable: 0 };
}
