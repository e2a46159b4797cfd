import { expect, it } from 'vitest';
import { openTillDb } from '../db/open-till';
import { asLocationId, asUserId } from '../permissions/ids';
import { readMyStaffMemberId, saveMyStaffMemberId } from './operator';
import {
  clearSessionChoice,
  isHandheldDevice,
  readHandheldChosen,
  readSelectedLocationId,
  writeHandheldChosen,
  writeSessionChoice,
} from './session-choice';
import { SETTING_KEYS } from './setting-keys';
import { writeSetting } from './settings';

const newDb = () => openTillDb(':memory:');

it('forgets the choice but not the wish to be a handheld', () => {
  const db = newDb();
  expect(readSelectedLocationId(db)).toBeNull();
  writeHandheldChosen(db, true);
  writeSessionChoice(db, { locationId: 'l', terminalId: 't', menuId: 'm', mode: 'handheld' });
  expect([readSelectedLocationId(db), isHandheldDevice(db)]).toEqual(['l', true]);

  clearSessionChoice(db);
  expect([readSelectedLocationId(db), isHandheldDevice(db), readHandheldChosen(db)]).toEqual([null, false, true]);
  writeHandheldChosen(db, false);
  expect(readHandheldChosen(db)).toBe(false);
});

it('is a till unless told otherwise', () => {
  const db = newDb();
  writeSetting(db, SETTING_KEYS.deviceMode, 'HANDHELD');
  expect(isHandheldDevice(db)).toBe(false);
});

it('tells a user without a staff member from one never asked about', () => {
  const db = newDb();
  const [anna, bruno, here] = [asUserId('anna'), asUserId('bruno'), asLocationId('here')];
  saveMyStaffMemberId(db, anna, here, null);
  expect(readMyStaffMemberId(db, anna, here)).toBeNull();
  expect(readMyStaffMemberId(db, bruno, here)).toBeUndefined();
});
