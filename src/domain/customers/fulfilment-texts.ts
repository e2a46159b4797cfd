import { joined } from '../joined';
import { clockTime } from '../time/clock-time';
import { houseDay } from '../time/house-zone';
import { dayOfMonth, shortWeekday } from '../works/labels/day-labels';

/** Where a takeaway or delivery order goes, and when. */
export interface FulfillmentFields {
  customerName: string | null;
  /** When the customer wants it. */
  scheduledAt: string | null;
  /** When the kitchen thinks to have it. */
  expectedAt: string | null;
  deliveryStreet: string | null;
  deliveryHouseNumber: string | null;
  deliveryZoneName: string | null;
}

/** "sab 7" */
export function formatWeekdayDay(date: Date): string {
  const day = houseDay(date);
  return `${shortWeekday(day).toLowerCase()} ${dayOfMonth(day)}`;
}

export const isSameLocalDay = (a: Date, b: Date) => houseDay(a) === houseDay(b);

export interface FulfillmentEta {
  label: string;
  /** Null without a time, and for another day. */
  minutesRemaining: number | null;
  late: boolean;
}

export function fulfillmentEta(
  { expectedAt, scheduledAt }: Pick<FulfillmentFields, 'expectedAt' | 'scheduledAt'>,
  now: Date,
): FulfillmentEta {
  const readyAt = expectedAt ?? scheduledAt;
  if (readyAt === null) return { label: 'orario al sync', minutesRemaining: null, late: false };
  const day = laterDay(readyAt, now);
  if (day) return { label: `pronto ${day} verso ${clockTime(readyAt)}`, minutesRemaining: null, late: false };
  const minutesRemaining = Math.round((Date.parse(readyAt) - now.getTime()) / 60_000);
  return { label: `pronto verso ${clockTime(readyAt)}`, minutesRemaining, late: minutesRemaining < 0 };
}

/** "sab 7"; null for today, and for what should be ready by now. */
function laterDay(readyAt: string | null, now: Date): string | null {
  const ready = new Date(readyAt ?? NaN);
  return ready > now && !isSameLocalDay(ready, now) ? formatWeekdayDay(ready) : null;
}

export function fulfillmentMinutesText(minutes: number): string {
  if (minutes < 0) return `in ritardo di ${-minutes} min`;
  return minutes > 0 ? `mancano ${minutes} min` : 'adesso';
}

const NOTHING_KNOWN = { text: 'Tocca per compilare', late: false };

/** The order in one line; null for one that is eaten here. */
export function fulfillmentPlaceText(
  channel: string,
  fields: FulfillmentFields,
  now: Date,
): { text: string; late: boolean } | null {
  const { customerName, scheduledAt, expectedAt, deliveryStreet, deliveryHouseNumber, deliveryZoneName } = fields;
  if (channel === 'takeaway') {
    if (customerName === null && scheduledAt === null && expectedAt === null) return NOTHING_KNOWN;
    const { label, late } = fulfillmentEta(fields, now);
    return { text: joinKnown('Asporto', customerName, label), late };
  }
  if (channel !== 'delivery') return null;
  const address = deliveryStreet && joined(' ', deliveryStreet, deliveryHouseNumber);
  const destination = address || customerName;
  if (destination === null) return NOTHING_KNOWN;
  const day = laterDay(expectedAt ?? scheduledAt, now);
  return { text: joinKnown(day ? `Consegna ${day}` : 'Consegna', destination, deliveryZoneName), late: false };
}

const joinKnown = (...parts: (string | null)[]) => parts.filter((part) => part !== null).join(' · ');
