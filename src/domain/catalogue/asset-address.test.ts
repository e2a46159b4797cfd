import { expect, test } from 'vitest';
import { assetPublicUrl } from './asset-address';

test.each([
  ['public/logos/a.png', 'https://assets.example/logos/a.png'],
  ['/Public/a.png', 'https://assets.example/Public/a.png'],
  ['HTTPS://cdn.example/a.png', 'HTTPS://cdn.example/a.png'],
])('%s is loaded from %s', (key, address) => {
  expect(assetPublicUrl(key, 'https://assets.example//')).toBe(address);
});
