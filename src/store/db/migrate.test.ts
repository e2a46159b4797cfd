import { createHash } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { describe, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { LocalDb } from '../local-db';
import { migrate, readUserVersion, SCHEMA_VERSION } from './migrate';
import { openNativeDb } from './open';
import { openTillDb } from './open-till';
import { SCHEMA_STEPS } from './schema/steps';

/** A file as a till that knew only the first `version` steps left it. */
function fileAt(version: number): LocalDb {
  const db = openNativeDb(':memory:');
  for (const step of SCHEMA_STEPS.slice(0, version)) step(db);
  db.exec(`PRAGMA user_version = ${version}`);
  return db;
}

const NOW = '2026-03-01T12:00:00.000Z';
const marker = (db: LocalDb) => db.all(`SELECT value FROM local_setting WHERE key = 'unregisteredCardAfterRowid'`);
const ledgerCounts = (db: LocalDb) =>
  Object.fromEntries(
    db.all<{ status: string; n: number }>('SELECT * FROM print_ledger_status_count').map((row) => [row.status, row.n]),
  );

function addLedgerRow(db: LocalDb, id: string, status: string, verb = 'INSERT'): void {
  db.run(
    `${verb} INTO print_ledger (id, kind, subject_id, status, payload, job_at, created_at, updated_at)
      VALUES (?, 'receipt', ?, ?, '{}', ?, ?, ?)`,
    [id, id, status, NOW, NOW, NOW],
  );
}

function addCardTx(db: LocalDb, id: string, kind: string, state: string, reversalOf: string | null = null): void {
  db.run(
    `INSERT INTO card_tx (id, pos_id, kind, reversal_of, amount_cents, state, started_at, updated_at)
      VALUES (?, 'pos', ?, ?, 100, ?, ?, ?)`,
    [id, kind, reversalOf, state, NOW, NOW],
  );
}

/** What the steps up to a version say to the database. Lines are added here, and never changed. */
const RELEASED: Record<number, string> = {
  39: 'adf8dd879bee9025',
};

function digestOfSteps(version: number): string {
  const db = openNativeDb(':memory:');
  const heard = [vi.spyOn(db, 'exec'), vi.spyOn(db, 'all')];
  for (const step of SCHEMA_STEPS.slice(0, version)) step(db);
  const text = heard.flatMap(({ mock }) => mock.calls.map(([sql]) => sql.replace(/\s+/g, ' '))).join('\n');
  return createHash('sha256').update(text).digest('hex').slice(0, 16);
}

describe('migrate', () => {
  it('keeps the orders of a first-release file, and reads their new columns as unknown', () => {
    const db = fileAt(1);
    db.run(`INSERT INTO work_order (id, location_id, channel, people, status, local_updated_at, created_at)
      VALUES ('o', 'l', 'dine_in', 2, 'open', '${NOW}', '${NOW}')`);
    migrate(db);
    expect(readUserVersion(db)).toBe(SCHEMA_VERSION);
    expect(db.all('SELECT people, paid_cents, kitchen_release_at FROM work_order')).toEqual([
      { people: 2, paid_cents: null, kitchen_release_at: null },
    ]);
  });

  it.each([
    { stored: null, charges: 7, expected: '7' },
    { stored: '3', charges: 7, expected: '3' },
    { stored: null, charges: 0, expected: '0' },
  ])('starts the search for unregistered charges at $expected', ({ stored, charges, expected }) => {
    const db = fileAt(19);
    for (let i = 0; i < charges; i++) addCardTx(db, `tx${i}`, 'payment', 'approved');
    if (stored) db.run(`INSERT INTO local_setting VALUES ('unregisteredCardAfterRowid', ?)`, [stored]);
    migrate(db);
    expect(marker(db)).toEqual([{ value: expected }]);
  });

  it('counts the print jobs that were there, and every one that comes, moves or goes', () => {
    const db = fileAt(14);
    addLedgerRow(db, 'a', 'queued');
    addLedgerRow(db, 'b', 'queued');
    addLedgerRow(db, 'c', 'completed');
    migrate(db);
    expect(ledgerCounts(db)).toEqual({ queued: 2, completed: 1 });

    addLedgerRow(db, 'd', 'queued');
    addLedgerRow(db, 'd', 'queued', 'INSERT OR IGNORE');
    addLedgerRow(db, 'e', 'queued', 'INSERT OR IGNORE');
    db.run(`UPDATE print_ledger SET status = 'printing' WHERE id = 'a'`);
    db.run(`UPDATE print_ledger SET status = 'queued' WHERE id = 'b'`);
    db.run(`DELETE FROM print_ledger WHERE id = 'c'`);
    expect(ledgerCounts(db)).toEqual({ queued: 3, printing: 1, completed: 0 });
  });

  it('leaves the file as it was when a step fails, and says which', () => {
    vi.spyOn(log, 'error').mockReturnValue();
    const db = fileAt(20);
    db.exec('ALTER TABLE work_order ADD COLUMN origin TEXT');
    expect(() => migrate(db)).toThrow(/step 22 failed: .*duplicate column name: origin/);
    expect(readUserVersion(db)).toBe(20);
    expect(db.all(`SELECT name FROM sqlite_schema WHERE name = 'printed_command'`)).toEqual([]);
  });

  it.each([SCHEMA_VERSION, SCHEMA_VERSION + 4])('writes nothing into a file at version %i', (version) => {
    const db = openNativeDb(':memory:');
    db.exec(`PRAGMA user_version = ${version}`);
    const before = db.changes();
    migrate(db);
    expect(db.changes()).toBe(before);
  });

  it('would rather not start than guess the version', () => {
    const answering = (...rows: unknown[]) => ({ all: () => rows }) as unknown as LocalDb;
    expect(readUserVersion(answering({ 'PRAGMA user_version': 12 }))).toBe(12);
    expect(() => readUserVersion(answering())).toThrow(/returned no row/);
    for (const version of [-1, 1.5, '36']) {
      expect(() => readUserVersion(answering({ user_version: version }))).toThrow(
        `PRAGMA user_version is not a version: ${JSON.stringify({ user_version: version })}`,
      );
    }
  });

  it('has not changed a released step', () => {
    for (const [version, digest] of Object.entries(RELEASED)) {
      const words = `Tills at version ${version} never run a step up to there again: undo the edit, and append a step`;
      expect(digestOfSteps(Number(version)), words).toBe(digest);
    }
    const line = `${SCHEMA_VERSION}: '${digestOfSteps(SCHEMA_VERSION)}'`;
    expect(RELEASED, `Add ${line} to RELEASED, so that nobody edits the new step`).toHaveProperty(`${SCHEMA_VERSION}`);
  });
});

describe('the schema', () => {
  const db = openNativeDb(':memory:');
  migrate(db);
  addCardTx(db, 'charge', 'payment', 'approved');
  addCardTx(db, 'refund', 'reversal', 'approved', 'charge');
  addLedgerRow(db, 'receipt', 'queued');

  it.each([
    ['a second approved refund of one charge', () => addCardTx(db, 'again', 'reversal', 'approved', 'charge')],
    [
      'a second job for one receipt',
      () =>
        db.run(`INSERT INTO print_ledger (id, kind, subject_id, status, payload, job_at, created_at, updated_at)
        VALUES ('other', 'receipt', 'receipt', 'queued', '{}', '', '', '')`),
    ],
    [
      'a line without its order',
      () =>
        db.run(
          `INSERT INTO work_order_item VALUES ('i', 'none', NULL, 'standard', 'new', NULL, 'Pizza', 1, 1, 1000, 1, NULL, NULL, NULL, NULL)`,
        ),
    ],
  ])('refuses %s', (_what, write) => {
    expect(write).toThrow(/constraint failed/);
  });

  it('lets a declined refund be followed by another', () => {
    addCardTx(db, 'declined', 'reversal', 'declined', 'charge');
    expect(db.all(`SELECT COUNT(*) AS n FROM card_tx WHERE reversal_of = 'charge'`)).toEqual([{ n: 2 }]);
  });
});

it('starts a till with an index less rather than not at all', () => {
  const error = vi.spyOn(log, 'error').mockReturnValue();
  const directory = mkdtempSync(join(tmpdir(), 'till-'));
  const before = openTillDb('till', directory);
  before.exec('DROP INDEX catalog_contact_customer');
  before.run(`INSERT INTO catalog_entity VALUES ('contact', 'torn', 'porto', '{"customerId', '')`);
  before.close();
  const db = openTillDb('till', directory);
  expect(error).toHaveBeenCalledOnce();
  expect(db.all('PRAGMA index_list(card_tx)')).not.toEqual([]);
  db.close();
  rmSync(directory, { recursive: true });
});
