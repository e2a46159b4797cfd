/*
 * Checks which text size wins when several could apply: product prices borrow from the products,
 * order lines don't, and M is the last resort.
 */
import { expect, test } from 'vitest';
import { registerTextSize, type RegisterAppearance, type RegisterTextZone } from './appearance';

test.each<[RegisterAppearance['textSize'], RegisterTextZone, string]>([
  [undefined, 'products', 'M'],
  [{ products: 'L' }, 'productPrices', 'L'],
  [{ products: 'L' }, 'orderLines', 'M'],
  [{ general: 'S', productPrices: 'XL' }, 'productPrices', 'XL'],
  [{ general: 'S', productPrices: 'XL' }, 'categories', 'S'],
])('with text sizes %o the zone %s is %s', (textSize, zone, size) => {
  expect(registerTextSize({ textSize }, zone)).toBe(size);
});
