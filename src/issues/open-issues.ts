import type { LocalDb } from '../store/local-db';
import { readSelectedLocationId, readSelectedTerminalId } from '../store/settings/session-choice';
import { SETTING_KEYS, settingKeyFor } from '../store/settings/setting-keys';
import { readSetting, writeSetting } from '../store/settings/settings';
import { ISSUE_SOURCES } from './issue-sources';
import { overCount } from './settling-issues';

/** A charge whose payment was recorded first is a question for the office alone. */
const COUNTED = {
  ...ISSUE_SOURCES,
  card: { ...ISSUE_SOURCES.card, where: `${ISSUE_SOURCES.card.where} AND found.payment_id IS NULL` },
};

const countOf = (condition: (source: string, key: string) => string): string => {
  const counts = Object.entries(COUNTED).map(
    ([source, { table, where, key }]) =>
      `(SELECT COUNT(DISTINCT ${key}) FROM ${table} AS found WHERE ${where} AND ${condition(source, key)})`,
  );
  return `SELECT ${counts.join(' + ')} AS n`;
};

const OPEN = countOf(() => 'TRUE');
const UNREPORTED = countOf(
  (source, key) => `NOT EXISTS (SELECT 1 FROM device_issue AS issue
    WHERE issue.source = '${source}' AND issue.source_key IN (${key}, found.id) AND issue.reported_at IS NOT NULL)`,
);

const count = (db: LocalDb, sql: string): number => db.all<{ n: number }>(sql)[0]!.n;

/** How many things wait for a person on this device. */
export const openIssueCount = (db: LocalDb): number => count(db, OPEN);

/** Where the till keeps how many issues the cloud holds open for it; null before anybody has chosen a till. */
export function serverOpenIssuesKey(db: LocalDb): string | null {
  const id = readSelectedTerminalId(db) ?? readSelectedLocationId(db);
  return id === null ? null : settingKeyFor(SETTING_KEYS.serverOpenIssues, id);
}

/** What the cloud holds open for this till, and what it hasn't heard of yet. */
export function issueBadgeCount(db: LocalDb): number {
  const key = serverOpenIssuesKey(db);
  const atServer = key === null ? null : readSetting(db, key);
  return atServer === null ? openIssueCount(db) : Math.max(0, Number(atServer) - overCount(db)) + count(db, UNREPORTED);
}

/** What the cloud has just been told it holds open from now on: the badge needn't wait until it is asked again. */
export function countAtServer(db: LocalDb, key: string | null, reported: number): void {
  const atServer = key === null ? null : readSetting(db, key);
  if (key !== null && atServer !== null) writeSetting(db, key, String(Number(atServer) + reported));
}
