import { expect, it } from 'vitest';
import { PERMISSION_KEYS, TILL_GATE_SOURCES, type PermissionKey } from '../../domain/permission-keys';
import { openTillDb } from '../db/open-till';
import { SETTING_KEYS } from '../settings/setting-keys';
import { writeSetting } from '../settings/settings';
import { readKnownPermissionKeys, tillCan, tillGateKey, writeKnownPermissionKeys } from './till-gate';

const newDb = () => openTillDb(':memory:');

it.each<{ key: PermissionKey; known: string[] | null; tested: PermissionKey }>([
  { key: 'order.write', known: ['till.floor'], tested: 'order.write' },
  { key: 'till.floor', known: null, tested: 'order.read' },
  { key: 'till.floor', known: ['till.hub'], tested: 'order.read' },
  { key: 'till.floor', known: ['till.floor'], tested: 'till.floor' },
])('tests $tested for $key when the server knows $known', ({ key, known, tested }) => {
  expect(tillGateKey(key, known && new Set(known))).toBe(tested);
});

it('opens a gate by its source permission until the server knows the gate', () => {
  const db = newDb();
  db.run(`INSERT INTO catalog_entity VALUES ('permission', 'hub.control', 'l', '{"key":"hub.control"}', '')`);
  expect(tillCan(db, 'l', 'till.hub')).toBe(true);
  writeKnownPermissionKeys(db, ['till.hub']);
  expect(tillCan(db, 'l', 'till.hub')).toBe(false);
});

it('does not disturb the database with a list it already holds', () => {
  const db = newDb();
  writeKnownPermissionKeys(db, ['c', 'a', 'c']);
  const before = db.changes();
  writeKnownPermissionKeys(db, ['a', 'c']);
  expect(db.changes()).toBe(before);
  expect(readKnownPermissionKeys(db)).toEqual(new Set(['a', 'c']));
});

it.each([
  { stored: '[3,"till.hub"]', known: new Set(['till.hub']) },
  { stored: '{}', known: null },
  { stored: 'not JSON', known: null },
])('reads $stored as far as it can', ({ stored, known }) => {
  const db = newDb();
  writeSetting(db, SETTING_KEYS.knownPermissionKeys, stored);
  expect(readKnownPermissionKeys(db)).toEqual(known);
});

it('knows what every permission was before the cloud had it by name', () => {
  const first = PERMISSION_KEYS.filter((key) => !Object.hasOwn(TILL_GATE_SOURCES, key));
  const words = 'Give the new permission its place in TILL_GATE_SOURCES: older clouds would lock everybody out';
  expect(first.length, words).toBeLessThanOrEqual(56);
});
