import { expect, it } from 'vitest';
import { mergeDiscoveredDevice } from './merge-discovered-device';

const nameless = { address: '00:11', name: '00:11', bonded: false };
const other = { address: '00:22', name: 'Cuffie', bonded: true };

it('keeps one row for a device, with the newest that is known of it', () => {
  const list = [nameless, other];
  expect(mergeDiscoveredDevice([nameless], other)).toEqual(list);
  expect(mergeDiscoveredDevice(list, { ...other })).toBe(list);
  const named = { ...nameless, name: 'Telefono' };
  expect(mergeDiscoveredDevice(list, named)).toEqual([named, other]);
  expect(mergeDiscoveredDevice(list, { ...nameless, bonded: true })[0]?.bonded).toBe(true);
});
