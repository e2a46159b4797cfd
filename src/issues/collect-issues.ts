import { newId } from '../platform/random/new-id';
import type { LocalDb, SqlRow } from '../store/local-db';
import { readTillIdentity } from '../store/session/till-identity';
import { houseInstant } from '../store/server-clock';
import { ISSUE_SOURCES, issueLocationOf, type IssueFacts, type IssueSource } from './issue-sources';

/** Something that a person has to look into, as the office hears of it. */
export interface DeviceIssue extends Pick<IssueFacts, 'kind' | 'code'> {
  /** The same for as long as the trouble lasts. */
  id: string;
  params: { key: string; value: string }[];
  occurredAt: string;
  /** When the cloud had it; null before. */
  reportedAt: string | null;
  /** It only tells of something: there is nothing left to put right here. */
  isOver: boolean;
  /** Null where nothing says whose it is. */
  locationId: string | null;
}

type Found = SqlRow & { issueKey: string; foundId: string; occurredAt: string };

interface KnownIssue {
  id: string;
  reportedAt: string | null;
}

type SourceName = keyof typeof ISSUE_SOURCES;

const ALL = Object.keys(ISSUE_SOURCES) as SourceName[];

/** What is open on this device, oldest first. What is seen for the first time gets its id here. */
export const collectIssues = (db: LocalDb, sources: readonly SourceName[] = ALL): DeviceIssue[] =>
  db.transaction(() => {
    const issues = sources.flatMap((name) => issuesOf(db, name, ISSUE_SOURCES[name]));
    return issues.sort((a, b) => a.occurredAt.localeCompare(b.occurredAt) || a.id.localeCompare(b.id));
  });

const ONLY_TELLS: ReadonlySet<string> = new Set<keyof typeof ISSUE_SOURCES>(['discard', 'divergence']);

function issuesOf(db: LocalDb, name: string, source: IssueSource): DeviceIssue[] {
  const groups = new Map<string, Found[]>();
  for (const row of findIn(db, source)) groups.set(row.issueKey, [...(groups.get(row.issueKey) ?? []), row]);
  return Array.from(groups, ([key, rows]) => {
    const first = rows[0]!;
    const { kind, code, params: facts } = source.describe(first, rows.at(-1)!);
    // Whoever has the same order at another till goes there.
    const params = facts.orderId ? { ...facts, till: readTillIdentity(db).terminalName } : facts;
    return {
      ...issueAbout(db, name, key, rows),
      kind,
      code,
      params: Object.entries(params).flatMap(([key, value]) => (value === null ? [] : [{ key, value }])),
      isOver: ONLY_TELLS.has(name),
      occurredAt: first.occurredAt,
      locationId: issueLocationOf(first),
    };
  });
}

const ORDER_ID: Partial<Record<string, string>> = {
  print_ledger: 'NULL',
  // What is told of a receipt has its payment's lane.
  outbox_command: 'COALESCE((SELECT order_id FROM local_payment WHERE id = found.order_id), found.order_id)',
};

function findIn(db: LocalDb, { table, where, key, order, columns }: IssueSource): Found[] {
  return db.all(
    `SELECT ${key} AS issueKey, found.id AS foundId, work_order.display_number AS orderNumber, ${columns}
      FROM ${table} AS found LEFT JOIN work_order ON work_order.id = ${ORDER_ID[table] ?? 'found.order_id'}
      WHERE ${where} ORDER BY ${order}`,
  );
}

function issueAbout(db: LocalDb, source: string, key: string, rows: readonly Found[]): KnownIssue {
  const find = (sourceKey: string) =>
    db.all<KnownIssue>('SELECT id, reported_at AS reportedAt FROM device_issue WHERE source = ? AND source_key = ?', [
      source,
      sourceKey,
    ])[0];
  const known = find(key);
  if (known) return known;

  // Earlier tills knew an issue by one of its rows. The office goes on with the one it has.
  for (const { foundId } of rows) {
    const old = find(foundId);
    if (!old) continue;
    db.run('UPDATE device_issue SET source_key = ? WHERE id = ?', [key, old.id]);
    return old;
  }
  const id = newId();
  db.run('INSERT INTO device_issue (id, source, source_key, first_seen_at) VALUES (?, ?, ?, ?)', [
    id,
    source,
    key,
    houseInstant(),
  ]);
  return { id, reportedAt: null };
}

/** A handheld's issues stand under its mother till, and those of a device that was replaced under the one in its place. */
export const isReportedHere = (db: LocalDb, issueId: string): boolean =>
  db.all('SELECT 1 FROM device_issue WHERE id = ?', [issueId]).length > 0;

/** Called once the cloud has said yes. Answers of how many it hadn't before. */
export const markReported = (
  db: LocalDb,
  ids: readonly string[],
  reportedAt: string,
  terminalId: string | null,
): number =>
  db.run(
    `UPDATE device_issue SET reported_at = ?, reported_terminal_id = ?
      WHERE reported_at IS NULL AND id IN (SELECT value FROM json_each(?))`,
    [reportedAt, terminalId, JSON.stringify(ids)],
  );
