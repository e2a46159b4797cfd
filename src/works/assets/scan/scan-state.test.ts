import { expect, it } from 'vitest';
import { afterScan, type ScanMode } from './scan-state';

const asset = { id: 'a', code: 'A', name: null, productId: null, otherCustomer: true, archived: false };
const found = (archived: boolean) => ({ kind: 'asset' as const, asset: { ...asset, archived } });

it.each<[string, Parameters<typeof afterScan>[0], ScanMode, object]>([
  ['opens an archived asset', found(true), 'lookup', { kind: 'open', assetId: 'a' }],
  ['doesn’t place an archived asset', found(true), 'census', { title: 'Bene archiviato' }],
  ['places another customer’s asset', found(false), 'census', { kind: 'place', method: 'nfc' }],
  ['doubts a code that nobody knows', { kind: 'notAsset' }, 'census', { title: 'Codice sconosciuto' }],
  ['blames the network', { kind: 'unknownOffline' }, 'lookup', { title: 'Codice non riconosciuto' }],
])('%s', (_what, resolution, mode, next) => {
  expect(afterScan(resolution, 'nfc', mode)).toMatchObject(next);
});
