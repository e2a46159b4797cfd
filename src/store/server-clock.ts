import { hearServerDates } from '../api/server-date';
import { parseJson } from '../domain/json';
import type { JsonObject } from '../domain/json';
import { log } from '../platform/log';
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

interface Recorder {
  db: LocalDb;
  latest: ServerContact | null;
  written: ServerContact | null;
}

let recorder: Recorder | null = null;
let warned = false;

/** Answers how to detach. */
export function attachServerContactRecorder(db: LocalDb): () => void {
  const attached: Recorder = { db, latest: null, written: null };
  recorder = attached;
  hearServerDates(noteServerDate);
  return () => {
    if (recorder === attached) recorder = null;
    write(attached);
  };
}

export function noteServerDate(dateHeader: string | null): void {
  if (!recorder) return;
  const serverTime = dateHeader ? Date.parse(dateHeader) : Number.NaN;
  if (Number.isNaN(serverTime)) {
    warnOnce(dateHeader);
    return;
  }
  recorder.latest = { serverAt: new Date(serverTime).toISOString(), localAt: new Date().toISOString() };
  if (isWriteDue(recorder.latest, recorder.written)) write(recorder);
}

export function readServerContact(db: LocalDb): ServerContact | null {
  if (recorder?.db === db && recorder.latest) return recorder.latest;
  const { serverAt, localAt } = (parseJson(readSetting(db, SETTING_KEYS.lastServerContact)) ?? {}) as JsonObject;
  if (typeof serverAt !== 'string' || typeof localAt !== 'string') return null;
  const contact = { serverAt, localAt };
  return clockSkewMs(contact) === null ? null : contact;
}

/** How far the device's clock is ahead of the server's; null when the contact doesn't tell. */
export function clockSkewMs({ serverAt, localAt }: ServerContact): number | null {
  const skew = Date.parse(localAt) - Date.parse(serverAt);
  return Number.isNaN(skew) ? null : skew;
}

/**
 * What time it is for the server. Before its first answer to this run it is the later of two times, the device's own and
 * what the last contact makes of it: somebody may have set the device's clock right since.
 */
export function serverNow(): number {
  const contact = recorder && readServerContact(recorder.db);
  const own = Date.now();
  const theirs = own - ((contact && clockSkewMs(contact)) ?? 0);
  return recorder?.latest ? theirs : Math.max(own, theirs);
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
