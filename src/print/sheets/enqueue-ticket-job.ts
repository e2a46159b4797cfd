import { joined } from '../../domain/joined';
import { parseJson } from '../../domain/json';
import { buildCourseSheet, buildTicketSheet } from '../../printers/sheets/kitchen-sheet';
import { lineWidthOf } from '../../printers/sheets/line-width';
import { routeTicketItems, type RoutedItem, type TicketRoute } from '../../printers/sheets/route-items';
import { sheetHeading, ticketPlaceLabel } from '../../printers/sheets/ticket-header';
import { isOrderTicketPayload } from '../../printers/sheets/ticket-payload';
import type { OrderTicketPayload, TicketItem } from '../../sync/gestures/kitchen/order-ticket';
import type { CatalogPrinter } from '../../store/catalogue/records';
import type { DeviceJobQueue } from '../device-queue/device-job';
import type { DrawnSheets } from '../device-queue/sheet-jobs';
import { isJobTooOld } from '../fiscal/job-age';
import { LEDGER_REASON_NO_PRINTER, LEDGER_REASON_TOO_OLD } from '../ledger/ledger-reasons';
import type { HubEntry } from '../stack/hub-entry';

export interface TicketJobDeps {
  queue: DeviceJobQueue;
  printers: readonly CatalogPrinter[];
  /** Of this till. */
  routes: readonly TicketRoute[];
  departmentNames: ReadonlyMap<string, string>;
  displayNumberOf(orderId: string): string | null;
  /** What of a sheet is still to be cooked, and how. */
  wantedOf(job: OrderTicketPayload, mayBeOnPaper?: boolean): readonly TicketItem[];
  now: Date;
  /** Somebody still wants it, however old it is. */
  isAskedAgain: boolean;
}

/** Draws the sheets of one kitchen job and puts them on their printers. */
export function enqueueTicketJob(deps: TicketJobDeps, { id, payload, jobAt }: HubEntry): DrawnSheets {
  const { queue, printers, routes, departmentNames, now, isAskedAgain } = deps;
  const job = parseJson(payload);
  if (!isOrderTicketPayload(job)) return { status: 'refused', reason: 'bad_payload' };
  if (!isAskedAgain && isJobTooOld(jobAt, now)) return { status: 'refused', reason: LEDGER_REASON_TOO_OLD };
  if (routes.length === 0) return { status: 'refused', reason: LEDGER_REASON_NO_PRINTER };

  const buildSheet = (job.kind ?? 'ticket') === 'ticket' ? buildTicketSheet : buildCourseSheet;
  const displayNumber = deps.displayNumberOf(job.orderId);
  let unaddressable = 0;
  for (const { printerId, departmentId, copies, items } of routeTicketItems({ items: job.items, routes })) {
    const printer = printers.find((candidate) => candidate.id === printerId);
    if (!printer) {
      unaddressable += items.length;
      continue;
    }
    const departmentName = departmentNames.get(departmentId) ?? null;
    const drawn = (dishes: readonly RoutedItem[]) =>
      buildSheet({ job, items: dishes, departmentName, displayNumber, lineWidth: lineWidthOf(printer) });
    // What can't be drawn is refused now, and doesn't hold up the printer.
    drawn(items);
    const draw = (mayBeOnPaper?: boolean) => {
      const wanted = deps.wantedOf(job, mayBeOnPaper);
      const [sheet] = routeTicketItems({ items: wanted, routes: [{ printerId, departmentId }] });
      return sheet ? drawn(sheet.items) : null;
    };
    const label = joined(' · ', sheetHeading(job), ticketPlaceLabel(job.tableName), departmentName);
    for (let copy = 0; copy < copies; copy++) queue.enqueue({ ledgerId: id, printer, draw, label });
  }
  return { status: 'queued', unaddressable };
}
