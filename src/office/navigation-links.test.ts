import { expect, test } from 'vitest';
import { googleMapsUrl, navigationUrl, type NavigationAddress } from './navigation-links';

const ADDRESS: NavigationAddress = {
  street: 'Via Aurora',
  houseNumber: '7/r',
  postalCode: '16146',
  city: 'Genova',
  province: 'GE',
};

test.each<[destination: string, Partial<NavigationAddress>]>([
  ['Via Aurora 7/r, 16146, Genova, GE', { latitude: 44.4 }],
  ['Via Aurora, Genova', { houseNumber: null, postalCode: null, province: '' }],
  ['44.39,0', { latitude: 44.39, longitude: 0 }],
])('the way leads to %s', (destination, fields) => {
  const url = new URL(googleMapsUrl({ ...ADDRESS, ...fields }));
  expect(url.searchParams.get('destination')).toBe(destination);
});

test.each([
  [
    'Mozilla/5.0 (Linux; android 16; not an iPad)',
    'intent:0,0?q=44.39%2C9.01#Intent;scheme=geo;S.browser_fallback_url=' +
      'https%3A%2F%2Fwww.google.com%2Fmaps%2Fdir%2F%3Fapi%3D1%26destination%3D44.39%252C9.01;end',
  ],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 19_0)', 'https://maps.apple.com/?daddr=44.39%2C9.01'],
  [undefined, 'https://www.google.com/maps/dir/?api=1&destination=44.39%2C9.01'],
])('%s opens %s', (userAgent, url) => {
  expect(navigationUrl({ ...ADDRESS, latitude: 44.39, longitude: 9.01 }, userAgent)).toBe(url);
});
