export interface NavigationAddress {
  street: string;
  houseNumber: string | null;
  postalCode: string | null;
  city: string;
  province: string | null;
  latitude?: number | null;
  longitude?: number | null;
}

export interface MapHosts {
  google: string;
  apple: string;
}

const MAP_HOSTS: MapHosts = { google: 'www.google.com', apple: 'maps.apple.com' };

/** Directions that open in any browser. */
export const googleMapsUrl = (address: NavigationAddress, hosts = MAP_HOSTS) =>
  `https://${hosts.google}/maps/dir/?api=1&destination=${destinationOf(address)}`;

/** Directions in the map app of the device; Android lets people choose theirs. */
export function navigationUrl(address: NavigationAddress, userAgent = '', hosts = MAP_HOSTS): string {
  const webUrl = googleMapsUrl(address, hosts);
  if (/android/i.test(userAgent)) {
    const fallback = encodeURIComponent(webUrl);
    return `intent:0,0?q=${destinationOf(address)}#Intent;scheme=geo;S.browser_fallback_url=${fallback};end`;
  }
  return /iphone|ipad|ipod/i.test(userAgent) ? `https://${hosts.apple}/?daddr=${destinationOf(address)}` : webUrl;
}

/** The exact place when it is known, else the address as people write it. */
function destinationOf({ latitude, longitude, ...address }: NavigationAddress): string {
  if (latitude != null && longitude != null) return encodeURIComponent(`${latitude},${longitude}`);
  const street = `${address.street} ${address.houseNumber ?? ''}`.trim();
  const parts = [street, address.postalCode, address.city, address.province];
  return encodeURIComponent(parts.filter((part) => part).join(', '));
}
