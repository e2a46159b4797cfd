import { beforeEach, describe, expect, it } from 'vitest';
import { openTillDb } from '../db/open-till';
import type { LocalDb } from '../local-db';
import {
  readKnownLocations,
  readLocationEmail,
  readLocationLogoKey,
  readLocationOpeningHours,
  readLocationTimeZone,
  writeLocationProfile,
  writeSessionIdentity,
} from './session-identity';
import { SETTING_KEYS } from './setting-keys';
import { readSetting, writeSetting } from './settings';

let db: LocalDb;
beforeEach(() => void (db = openTillDb(':memory:')));

const LUNCH = { start: '12:00', end: '15:00' };

describe('known locations', () => {
  it('reads past what it cannot use', () => {
    const locations = [
      { id: 'a', name: 'A', timeZone: 3, openingHours: { days: { 1: [LUNCH, LUNCH, LUNCH, LUNCH] } } },
      { name: 'no id' },
      5,
      null,
    ];
    writeSetting(db, SETTING_KEYS.locations, JSON.stringify(locations));
    expect(readKnownLocations(db)).toEqual([{ id: 'a', name: 'A' }]);
    expect(readLocationTimeZone(db, 'a')).toBe('Europe/Rome');
  });

  it.each(['not JSON', '{}', 'null'])('reads %s as no locations, and leaves it alone', (stored) => {
    writeSetting(db, SETTING_KEYS.locations, stored);
    expect(readKnownLocations(db)).toEqual([]);
    writeLocationProfile(db, 'a', { email: 'a@example.com' });
    expect(readSetting(db, SETTING_KEYS.locations)).toBe(stored);
  });

  it('replaces the profile of one location and stores no nulls', () => {
    const profile = { logoKey: 'logo', openingHours: { days: { 1: [LUNCH] } }, email: 'x@example.com' };
    writeSessionIdentity(db, {
      businessId: 'b',
      businesses: [{ id: 'b', name: 'B' }],
      locations: [
        { id: 'a', name: 'A', timeZone: 'Europe/Lisbon', ...profile },
        { id: 'c', name: 'C', ...profile },
      ],
    });
    writeLocationProfile(db, 'a', { logoKey: null, openingHours: null, email: 'new@example.com' });

    expect(readLocationTimeZone(db, 'a')).toBe('Europe/Lisbon');
    expect(readLocationLogoKey(db, 'a')).toBeNull();
    expect(readLocationEmail(db, 'a')).toBe('new@example.com');
    expect(readLocationOpeningHours(db, 'c')).toEqual(profile.openingHours);
    expect(readLocationLogoKey(db, 'c')).toBe('logo');
    expect(readSetting(db, SETTING_KEYS.locations)).not.toContain('null');
  });
});
