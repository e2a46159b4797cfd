import { joined } from '../../domain/joined';
import { clockTime } from '../../domain/time/clock-time';
import type { OrderTicketPayload, TicketAddress } from '../../sync/gestures/kitchen/order-ticket';
import { formatWeekdayDay, isSameLocalDay } from '../../domain/customers/fulfilment-texts';

const SHEET_WORDS: Partial<Record<string, string>> = {
  ticket: 'Comanda',
  reprint: 'RISTAMPA',
  correction: 'CORREZIONE',
};
const COURSE_CALL = 'Vai con';

export const sheetWord = ({ kind }: OrderTicketPayload) => SHEET_WORDS[kind ?? 'ticket'] ?? COURSE_CALL;

/** What the sheet is: "RISTAMPA", "Vai con Secondi". */
export function sheetHeading(job: OrderTicketPayload): string {
  const word = sheetWord(job);
  return word === COURSE_CALL ? `${word} ${job.courseName || 'Segue'}` : word;
}

export const ticketPlaceLabel = (tableName: string | null | undefined) => tableName || 'Ordine';

const CHANNEL_WORDS: Partial<Record<string, string>> = { takeaway: 'ASPORTO', delivery: 'DOMICILIO' };

/** When and for whom an order leaves the house; null for one that is eaten here. */
export function ticketChannelHeader({ channel, firedAt, pickupAt, customerName }: OrderTicketPayload) {
  const word = CHANNEL_WORDS[channel ?? ''];
  if (word === undefined) return null;
  const leavesAt = pickupAt ?? firedAt;
  const date = new Date(leavesAt);
  const day = isSameLocalDay(date, new Date(firedAt)) ? '' : `${formatWeekdayDay(date)} `;
  return { title: `${word} - ${day}${clockTime(leavesAt)}`, customer: customerName || null };
}

/** "Via Roma 3, 20121 Milano"; without a street there is nowhere to go. */
export function ticketDeliveryAddressLine(address: TicketAddress | null | undefined): string | null {
  if (!address?.street) return null;
  const { street, houseNumber, postalCode, city } = address;
  return joined(', ', joined(' ', street, houseNumber), joined(' ', postalCode, city));
}
