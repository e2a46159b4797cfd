/** The five digits, or an empty text for anything else. */
export function normalizePostalCode(text: string): string {
  const code = text.replace(/\s/g, '');
  return /^\d{5}$/.test(code) ? code : '';
}

export interface DeliveryZone {
  id: string;
  postalCodes: readonly string[];
  /** 0 for no minimum. */
  minOrderCents: number;
}

export type ZoneSuggestion = { outOfArea: true } | { zoneId: string } | { ambiguous: string[] };

export function suggestZone(
  postalCode: string,
  zones: readonly Pick<DeliveryZone, 'id' | 'postalCodes'>[],
): ZoneSuggestion {
  const code = normalizePostalCode(postalCode);
  if (!code) return { outOfArea: true };
  const ids = zones
    .filter(({ postalCodes }) => postalCodes.some((listed) => normalizePostalCode(listed) === code))
    .map(({ id }) => id);
  if (ids.length > 1) return { ambiguous: ids };
  return ids.length === 1 ? { zoneId: ids[0]! } : { outOfArea: true };
}

export const belowMinimum = (orderCents: number, zone: Pick<DeliveryZone, 'minOrderCents'> | null) =>
  zone && orderCents < zone.minOrderCents ? { missingCents: zone.minOrderCents - orderCents } : null;

export interface DeliveryAddress {
  deliveryStreet: string | null;
  deliveryHouseNumber: string | null;
  deliveryPostalCode: string | null;
  deliveryCity: string | null;
}

export const isDeliverableAddress = (address: DeliveryAddress) =>
  [address.deliveryStreet, address.deliveryHouseNumber, address.deliveryPostalCode, address.deliveryCity].every(
    (field) => field?.trim(),
  );
