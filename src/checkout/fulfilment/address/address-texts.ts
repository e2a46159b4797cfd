import { suggestZone } from '../../../domain/customers/delivery';
import { joined } from '../../../domain/joined';
import { formatCents } from '../../../domain/money/cents';
import type { FulfillmentFacts, ShownAddress } from '../fulfillment-facts';

/** The two lines of one of the customer's addresses. */
export const addressLines = ({ street, houseNumber, postalCode, city, label }: ShownAddress) => ({
  door: joined(' ', street, houseNumber),
  place: joined(' · ', joined(' ', postalCode, city), label),
});

/** What it costs to be brought there, when the address leaves no doubt about its zone; else null. */
export function settledZoneText({ address, zone, zones }: Pick<FulfillmentFacts, 'address' | 'zone' | 'zones'>) {
  if (!address || !zone || !('zoneId' in suggestZone(address.postalCode ?? '', zones))) return null;
  const minimum = zone.minOrderCents > 0 ? `minimo ${formatCents(zone.minOrderCents)}` : null;
  return joined(' · ', `Zona ${zone.name}`, `consegna ${formatCents(zone.deliveryFeeCents)}`, minimum);
}
