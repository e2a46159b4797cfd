import { hearServerDates } from '../api/server-date';
import { parseJsonRecord } from '../domain/json';
import { onePerApp } from '../platform/app-memory';
import { log } from '../platform/log';
import { runningClock } from '../platform/running-clock/index';
import type { LocalDb } from './local-db';
import { SETTING_KEYS } from './settings/setting-keys';
import { readSetting, writeSetting } from './settings/settings';

/** The same moment on the server's clock and on the device's, both as ISO instants. */
export interface ServerContact {
  serverAt: string;
  localAt: string;
}

/** Every answer of the cloud is a contact: the settings get one now and then, memory has the newest. */
export const PERSIST_EVERY_MS = 600_000;

/** With the device's running clock, which goes on telling how long ago that was. */
interface TimedContact extends ServerContact {
  boot: string;
  runningMs: number;
}

interface Recorder {
  db: LocalDb;
  latest: TimedContact | null;
  written: TimedContact | null;
  /** What the house's clock showed when the running clock stood at zero; null until somebody asks. */
  zeroMs: number | null;
  /** What it showed then: whatever this run of the app has stamped is later. */
  askedAtMs: number;
  /** The device's clock stands before the last answer of the cloud, as after an empty battery. */
  isDeviceLost: boolean;
}

/** The cloud tells whole seconds, and its answers take their time: less is no news. */
const CLOCK_GRAIN_MS = 2000;

const clock = onePerApp(() => ({
  recorder: null as Recorder | null,
  corrections: new Set<CorrectionListener>(),
}));
let warned = false;

/** Answers how to detach. */
export function attachServerContactRecorder(db: LocalDb): () => void {
  const attached: Recorder = { db, latest: null, written: null, zeroMs: null, askedAtMs: 0, isDeviceLost: false };
  const here = clock();
  here.recorder = attached;
  hearServerDates(noteServerDate);
  return () => {
    if (here.recorder === attached) here.recorder = null;
    write(attached);
  };
}

export function noteServerDate(dateHeader: string | null): void {
  const { recorder } = clock();
  if (!recorder) return;
  const serverTime = dateHeader ? Date.parse(dateHeader) : Number.NaN;
  if (Number.isNaN(serverTime)) {
    warnOnce(dateHeader);
    return;
  }
  const runningMs = runningClock.now();
  const zeroMs = serverTime - runningMs;
  const isKnown = recorder.latest && Math.abs(zeroMs - recorder.zeroMs!) < CLOCK_GRAIN_MS;
  if (!isKnown) setZero(recorder, zeroMs);
  recorder.isDeviceLost = false;
  recorder.latest = {
    serverAt: new Date(serverTime).toISOString(),
    localAt: new Date().toISOString(),
    boot: runningClock.boot,
    runningMs,
  };
  if (isWriteDue(recorder.latest, recorder.written)) write(recorder);
}

export function readServerContact(db: LocalDb): ServerContact | null {
  const contact = readTimedContact(db);
  return contact && { serverAt: contact.serverAt, localAt: contact.localAt };
}

function readTimedContact(db: LocalDb): TimedContact | null {
  const { recorder } = clock();
  if (recorder?.db === db && recorder.latest) return recorder.latest;
  const stored = readSetting(db, SETTING_KEYS.lastServerContact);
  const { serverAt, localAt, boot = '', runningMs = 0 } = parseJsonRecord(stored);
  if (typeof serverAt !== 'string' || typeof localAt !== 'string') return null;
  const contact = { serverAt, localAt, boot: String(boot), runningMs: Number(runningMs) };
  return clockSkewMs(contact) === null ? null : contact;
}

/** How far the device's clock is ahead of the server's; null when the contact doesn't tell. */
export function clockSkewMs({ serverAt, localAt }: ServerContact): number | null {
  const skew = Date.parse(localAt) - Date.parse(serverAt);
  return Number.isNaN(skew) ? null : skew;
}

/**
 * What time it is for the whole house, whatever the device's own clock says: the cloud's last time, and what has passed
 * since. After the device was started anew, and until the cloud answers, it is the device's clock with the difference that
 * it had.
 */
export function houseNow(): Date {
  const { recorder } = clock();
  if (!recorder) return new Date(Date.now());
  const runningMs = runningClock.now();
  if (recorder.zeroMs === null) {
    recorder.zeroMs = recallZero(recorder, runningMs);
    recorder.askedAtMs = recorder.zeroMs + runningMs;
  }
  if (recorder.isDeviceLost && Date.now() > recorder.zeroMs + runningMs) {
    // Somebody has set it since.
    recorder.isDeviceLost = false;
    setZero(recorder, Date.now() - runningMs);
  }
  return new Date(recorder.zeroMs + runningMs);
}

/** The same as it is stored: 2026-05-04T09:30:12.000Z */
export const houseInstant = (): string => houseNow().toISOString();

/** What the device's own clock shows at an instant of the house: the alarms that the device sets go by it. */
export const onDeviceClock = (instant: Date): Date => new Date(instant.getTime() + Date.now() - houseNow().getTime());

/** Before the cloud has answered in this run, nothing may be deleted, discarded or called too old by the clock. */
export const isHouseTimeSure = (): boolean => clock().recorder?.latest !== null;

/** How much later it is than the house's clock has shown, and from which instant of that clock on it was wrong. */
type CorrectionListener = (byMs: number, since: string) => void;

/** Tells whoever keeps times. Answers how to stop it. */
export function onHouseTimeCorrected(listener: CorrectionListener): () => void {
  const { corrections } = clock();
  corrections.add(listener);
  return () => void corrections.delete(listener);
}

function setZero(of: Recorder, zeroMs: number): void {
  if (of.zeroMs === null) of.askedAtMs = zeroMs + runningClock.now();
  const byMs = zeroMs - (of.zeroMs ?? zeroMs);
  const since = new Date(of.askedAtMs).toISOString();
  of.zeroMs = zeroMs;
  of.askedAtMs += byMs;
  const listeners = [...clock().corrections];
  // Whoever asks what time it is may be in a transaction.
  if (Math.abs(byMs) >= CLOCK_GRAIN_MS) queueMicrotask(() => listeners.forEach((tell) => tell(byMs, since)));
}

function recallZero(to: Recorder, runningMs: number): number {
  const contact = readTimedContact(to.db);
  if (!contact) return Date.now() - runningMs;
  const serverMs = Date.parse(contact.serverAt);
  if (contact.boot === runningClock.boot) return serverMs - contact.runningMs;
  const corrected = Date.now() - clockSkewMs(contact)!;
  to.isDeviceLost = corrected < serverMs;
  return Math.max(corrected, serverMs) - runningMs;
}

/** A device clock that was set back counts as due: what is stored lies in its future. */
function isWriteDue(latest: ServerContact, written: ServerContact | null): boolean {
  if (!written) return true;
  const sinceWritten = Date.parse(latest.localAt) - Date.parse(written.localAt);
  return sinceWritten < 0 || sinceWritten >= PERSIST_EVERY_MS;
}

function write(to: Recorder): void {
  if (to.latest === to.written) return;
  try {
    writeSetting(to.db, SETTING_KEYS.lastServerContact, JSON.stringify(to.latest));
    to.written = to.latest;
  } catch (error) {
    log.error('server: ultimo contatto non salvato', error);
  }
}

function warnOnce(dateHeader: string | null): void {
  if (warned) return;
  warned = true;
  if (dateHeader) log.warn('server: intestazione "Date" illeggibile, contatto non registrato', dateHeader);
  else log.warn('server: risposta senza intestazione "Date", contatto non registrato');
}
