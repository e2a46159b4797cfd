import { expect, it } from 'vitest';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { censusCaption, censusCounts, nearestLabel, saveCensus, withFound, type CensusChoice } from './census';

const DOOR = { id: 'd', label: null, street: 'Via Caffa', houseNumber: '9', city: 'Genova', customerName: null };

it.each([
  [DOOR, 'Via Caffa 9, Genova'],
  [{ ...DOOR, customerName: ' ', label: 'Cantina ' }, 'Cantina · Via Caffa 9'],
  [{ ...DOOR, customerName: 'Bar Sport', houseNumber: null }, 'Bar Sport · Via Caffa'],
])('names the nearest address', (address, label) => {
  expect(nearestLabel(address)).toBe(label);
});

it('counts each asset that was found once', () => {
  const counts = censusCounts([
    { id: 'a', lastScan: { kind: 'CENSUS' } },
    { id: 'b', lastScan: null },
  ]);
  expect(withFound(counts, 'a')).toBe(counts);
  expect(censusCaption(withFound(counts, 'b'))).toBe('Censimento · 2 di 2 trovati');
});

it.each<[string, CensusChoice, object]>([
  [
    'at the nearest customer',
    { kind: 'hereNow', address: { ...DOOR, id: 'bar-sport-1' } },
    { customerId: 'bar-sport' },
  ],
  ['in the storeroom', { kind: 'site' }, { kind: 'SITE' }],
  [
    'at a customer found by name',
    { kind: 'customer', customerId: 'mario', addressId: 'mario-1', label: 'Mario' },
    { customerId: 'mario' },
  ],
])('tells the cloud that an asset is %s', async (_where, choice, placement) => {
  const phone = openPhoneWithCloud();
  saveCensus(phone.gestures, { assetId: 'caf-004', method: 'nfc', fix: null, choice });
  await phone.sendAllThereIs();
  expect(phone.cloud.state.assets.get('caf-004')).toMatchObject({ placement, lastScan: { method: 'NFC' } });
});
