import { clockTime } from '../../domain/time/clock-time';
import { houseDay } from '../../domain/time/house-zone';
import type { OrderTicketPayload } from '../../sync/gestures/kitchen/order-ticket';
import type { EscPosEncoder } from '../escpos/encoder';
import { printBig, printTall } from './letters';
import { ticketChannelHeader, ticketDeliveryAddressLine, ticketPlaceLabel } from './ticket-header';

export function printHead(encoder: EscPosEncoder, title: string, instant: string): void {
  printBig(encoder.align('left'), title).align('right').line(formatSheetDateTime(instant)).align('left');
}

/** "07-03-2026 20:15" */
const formatSheetDateTime = (instant: string): string =>
  `${houseDay(new Date(instant)).split('-').reverse().join('-')} ${clockTime(instant)}`;

/** The table, or when and for whom the order leaves the house. */
export function printDestination(encoder: EscPosEncoder, job: OrderTicketPayload): void {
  const header = ticketChannelHeader(job);
  printBig(encoder.align('center'), header?.title ?? ticketPlaceLabel(job.tableName));
  if (header?.customer) printBig(encoder, header.customer);
}

export function printAddress(encoder: EscPosEncoder, job: OrderTicketPayload): void {
  const address = ticketDeliveryAddressLine(job.deliveryAddress);
  if (address !== null) encoder.line(address);
}

/** Whose dishes these are. */
export function printIdentity(encoder: EscPosEncoder, job: OrderTicketPayload, displayNumber: string | null): void {
  printDestination(encoder, job);
  if (displayNumber) printTall(encoder, `n. ${displayNumber}`);
  else if (ticketChannelHeader(job) === null) printTall(encoder, `ore ${clockTime(job.firedAt)}`);
  if (job.floorName) encoder.line(job.floorName);
  printAddress(encoder, job);
  encoder.align('left');
}
