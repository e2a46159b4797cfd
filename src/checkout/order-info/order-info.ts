import type { SalesChannel } from '../../api/schema-enums';
import { elapsedSince, type ElapsedSpan } from '../../domain/time/elapsed';
import { fulfillmentPlaceText, type FulfillmentFields } from '../../domain/customers/fulfilment-texts';
import { ruleText } from '../../sync/refusals/rule-text';

/** What the register says about the order as a whole. */
export interface OrderInfo {
  /** Where it is: "12", "Banco". */
  place: string;
  number: string;
  /** Nothing about it leaves until somebody sees to it. */
  wedged: boolean;
  /** The app's bar says all of that already. */
  inBar: boolean;
  channel: SalesChannel;
  /** Who gets the order and when, if it isn't eaten here. */
  fulfillment: Omit<FulfillmentFields, 'deliveryZoneName'> | null;
  zoneName: string | null;
  /** Null where there are no points to show. */
  customerName: string | null;
  /** Null until they are known. */
  points: number | null;
}

type Place = Pick<OrderInfo, 'place' | 'channel' | 'fulfillment' | 'zoneName'>;

/** Where the order is, or where it goes and when. */
export function orderTitle(
  { place, channel, fulfillment, zoneName }: Place,
  now: Date,
): { text: string; late: boolean } {
  const goes = fulfillment && fulfillmentPlaceText(channel, { ...fulfillment, deliveryZoneName: zoneName }, now);
  return goes ?? { text: place, late: false };
}

const AGES: Record<ElapsedSpan['unit'], (count: number) => string> = {
  seconds: () => 'poco fa',
  minutes: (count) => `${count} min fa`,
  hours: (count) => `${count} h fa`,
  days: (count) => `${count} g fa`,
};

/** How far the order has come from this device. */
export interface OrderReach {
  /** When the cloud last had a word on it; a handheld hears of that only from its mother till. */
  serverUpdatedAt: string | null;
  /** Nobody else has heard of it. */
  isOnlyHere: boolean;
}

export function lastSyncText({ serverUpdatedAt, isOnlyHere }: OrderReach, now: Date): string {
  if (isOnlyHere) return 'mai sincronizzato: vive solo su questa cassa';
  const age = serverUpdatedAt === null ? null : elapsedSince(new Date(serverUpdatedAt), now);
  if (age === null) return 'lo vedono anche le altre casse';
  return `ultima sincronizzazione ${AGES[age.unit](age.value)}`;
}

export const wedgedText = (rule: string | null): string =>
  rule === null
    ? 'Questo ordine è fermo: un comando è stato segnalato, e niente riparte finché qualcuno non interviene.'
    : `Questo ordine è fermo: ${ruleText(rule)} Niente riparte finché qualcuno non interviene.`;
