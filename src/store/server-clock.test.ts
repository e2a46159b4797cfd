import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { log } from '../platform/log';
import { runningClock } from '../platform/running-clock/index';
import { openTillDb } from './db/open-till';
import type { LocalDb } from './local-db';
import {
  attachServerContactRecorder,
  houseNow,
  isHouseTimeSure,
  noteServerDate,
  onHouseTimeCorrected,
  PERSIST_EVERY_MS,
  readServerContact,
} from './server-clock';
import { SETTING_KEYS } from './settings/setting-keys';
import { readSetting, writeSetting } from './settings/settings';

const SERVER_DATE = 'Mon, 04 May 2026 09:30:12 GMT';
const START = Date.parse('2026-05-04T09:30:14.500Z');

let db: LocalDb;
let detach: () => void;

beforeEach(() => {
  vi.useFakeTimers({ now: START });
  db = openTillDb(':memory:');
  detach = attachServerContactRecorder(db);
});

afterEach(() => {
  detach();
  db.close();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const storedLocalAt = () => JSON.parse(readSetting(db, SETTING_KEYS.lastServerContact)!).localAt;
const answerAt = (time: number) => {
  vi.setSystemTime(time);
  noteServerDate(SERVER_DATE);
  return new Date(time).toISOString();
};

it('stores a contact now and then and always reads the newest', () => {
  const first = answerAt(START);
  expect(storedLocalAt()).toBe(first);

  const early = answerAt(START + PERSIST_EVERY_MS - 1);
  expect(storedLocalAt()).toBe(first);
  expect(readServerContact(db)).toEqual({ serverAt: '2026-05-04T09:30:12.000Z', localAt: early });

  const due = answerAt(START + PERSIST_EVERY_MS);
  expect(storedLocalAt()).toBe(due);

  const setBack = answerAt(START - 3_600_000);
  expect(storedLocalAt()).toBe(setBack);
});

it('stores what is still in memory when it is detached', () => {
  answerAt(START);
  const last = answerAt(START + 1000);
  detach();
  answerAt(START + 2000);
  expect(readServerContact(db)?.localAt).toBe(last);
});

describe("the house's clock", () => {
  const serverTime = Date.parse(SERVER_DATE);
  const HOUR = 3_600_000;
  const houseMs = () => houseNow().getTime();
  /** The app is opened again, after the device was started anew or not. */
  const restart = ({ rebooted }: { rebooted: boolean }) => {
    detach();
    if (rebooted) vi.spyOn(runningClock, 'boot', 'get').mockReturnValue('another start');
    detach = attachServerContactRecorder(db);
  };

  it.each([0, 3 * HOUR, -3 * HOUR, 240 * HOUR, -240 * HOUR])('is right on a device that is %i ms off', (offMs) => {
    answerAt(serverTime + offMs);
    vi.advanceTimersByTime(HOUR);
    expect(houseMs()).toBe(serverTime + HOUR);

    // Corrected in the middle of service, and wrong again.
    for (const set of [serverTime, serverTime - 9 * HOUR]) {
      vi.setSystemTime(set);
      expect(houseMs()).toBe(serverTime + HOUR);
    }

    restart({ rebooted: false });
    vi.setSystemTime(0);
    expect(houseMs()).toBe(serverTime + HOUR);
    expect(isHouseTimeSure()).toBe(false);
  });

  it.each([3 * HOUR, -240 * HOUR])('knows the difference of %i ms after the device was started anew', (offMs) => {
    answerAt(serverTime + offMs);
    restart({ rebooted: true });
    vi.setSystemTime(serverTime + offMs + HOUR);
    expect(houseMs()).toBe(serverTime + HOUR);
    answerAt(serverTime);
    expect([houseMs(), isHouseTimeSure()]).toEqual([serverTime, true]);
  });

  it('never stands before the last answer, and heeds a clock that was set after an empty battery', () => {
    answerAt(serverTime);
    restart({ rebooted: true });
    vi.setSystemTime(0);
    expect(houseMs()).toBe(serverTime);
    vi.setSystemTime(serverTime + 9 * HOUR);
    expect(houseMs()).toBe(serverTime + 9 * HOUR);

    answerAt(serverTime);
    vi.setSystemTime(serverTime + 9 * HOUR);
    expect(houseMs()).toBe(serverTime);
  });

  it('says by how much it was wrong when it is corrected', async () => {
    answerAt(serverTime);
    restart({ rebooted: true });
    vi.setSystemTime(serverTime + 9 * HOUR);
    houseNow();
    const corrected = vi.fn<Parameters<typeof onHouseTimeCorrected>[0]>();
    const stop = onHouseTimeCorrected(corrected);
    for (const after of [1, 2]) answerAt(serverTime + after);
    await Promise.resolve();
    stop();
    expect(corrected).toHaveBeenCalledExactlyOnceWith(-9 * HOUR, new Date(serverTime + 9 * HOUR).toISOString());
  });
});

it('tries a write that failed again with the next answer', () => {
  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  db.exec('ALTER TABLE local_setting RENAME TO away');
  answerAt(START);
  db.exec('ALTER TABLE away RENAME TO local_setting');
  expect(error).toHaveBeenCalledOnce();
  const next = answerAt(START + 1000);
  expect(storedLocalAt()).toBe(next);
});

it('warns once of answers without a readable date', () => {
  const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
  noteServerDate(null);
  noteServerDate('yesterday');
  expect(warn).toHaveBeenCalledOnce();
  expect(readServerContact(db)).toBeNull();
});

it.each([
  '{',
  'null',
  '{"serverAt":"2026-05-04T09:30:12.000Z"}',
  '{"serverAt":"2026-05-04T09:30:12.000Z","localAt":"noon"}',
])('knows of no contact when the setting holds %s', (text) => {
  writeSetting(db, SETTING_KEYS.lastServerContact, text);
  expect(readServerContact(db)).toBeNull();
});
