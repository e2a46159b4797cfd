import type { OrderTicketPayload } from '../../sync/gestures/kitchen/order-ticket';
import { createEscPosEncoder, type EscPosEncoder } from '../escpos/encoder';
import { printBig, printTall } from './letters';
import type { RoutedItem } from './route-items';
import { printAddress, printDestination, printHead, printIdentity } from './sheet-head';
import { printTicketItems } from './sheet-items';
import { sheetHeading, sheetWord } from './ticket-header';

/** What one department is told about an order. */
export interface KitchenSheet {
  job: OrderTicketPayload;
  items: readonly RoutedItem[];
  departmentName: string | null;
  displayNumber: string | null;
  lineWidth: number;
}

/** Dishes that the kitchen sees for the first time. */
export function buildTicketSheet({ job, items, departmentName, displayNumber, lineWidth }: KitchenSheet): Uint8Array {
  const encoder = createEscPosEncoder({ lineWidth }).initialize();
  printHead(encoder, departmentName ?? sheetWord(job), job.firedAt);
  encoder.rule();
  printIdentity(encoder, job, displayNumber);
  encoder.rule();
  printTicketItems(encoder, items, lineWidth);
  encoder.rule();
  if (job.people && job.people > 0) printTall(encoder, `Coperti ${job.people}`);
  return encoder.cut().bytes();
}

/** A course that the kitchen should start, or dishes that it has seen before. */
export function buildCourseSheet({ job, items, departmentName, displayNumber, lineWidth }: KitchenSheet): Uint8Array {
  const encoder = createEscPosEncoder({ lineWidth }).initialize();
  printHead(encoder, departmentName ?? sheetWord(job), job.firedAt);
  if (job.kind === 'reprint' || job.kind === 'correction') {
    printDestination(encoder, job);
    // Nothing else tells two takeaways without a name apart.
    if (displayNumber && job.channel === 'takeaway' && !job.customerName) printTall(encoder, `n. ${displayNumber}`);
    printAddress(encoder, job);
    encoder.rule();
    printInverted(encoder, sheetHeading(job));
  } else {
    encoder.rule();
    printIdentity(encoder, job, displayNumber);
    encoder.rule().align('center');
    printBig(encoder, sheetHeading(job)).align('left');
  }
  if (items.length > 0) {
    encoder.rule();
    printTicketItems(encoder, items, lineWidth);
  }
  return encoder.cut().bytes();
}

/** Or the kitchen takes it for new dishes, and cooks them twice. */
function printInverted(encoder: EscPosEncoder, heading: string): void {
  printBig(encoder.align('center').invert(), ` ${heading} `).invert(false).align('left').newline();
}
