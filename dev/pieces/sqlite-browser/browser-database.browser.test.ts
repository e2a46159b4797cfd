import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type BrowserContext, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi, inject } from 'vitest';
import { installedBrowser } from '../../web/browser';
import { createPageHandler } from '../../web/page-server';
import type { PageDatabase } from './page';

/** What the page offers to the functions that run in it. */
declare const database: PageDatabase;

vi.setConfig({ testTimeout: 60_000, hookTimeout: 120_000 });

const server = createServer(createPageHandler(inject('pieces')));

/** Bundled the way the till is, but with nothing in it besides the database. */
beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, resolve));
});
afterAll(() => void server.close());

let profile: string;
let browser: BrowserContext;

// A private window would keep its files in memory, so every test has a profile of its own on the disk.
beforeEach(async () => {
  profile = mkdtempSync(join(tmpdir(), 'till-browser-'));
  browser = await chromium.launchPersistentContext(profile, installedBrowser());
});
afterEach(async () => {
  await browser.close();
  rmSync(profile, { recursive: true, force: true });
});

async function openTab(): Promise<Page> {
  const tab = await browser.newPage();
  await tab.goto(`http://localhost:${(server.address() as AddressInfo).port}/sqlite-browser`);
  return tab;
}

it('keeps every promise the till relies on, on a new file and on the one that the last run left', async () => {
  const tab = await openTab();
  await tab.evaluate(() => database.prepareSqlite());
  const failed = () => tab.evaluate(() => database.runDeviceChecks().filter(({ ok }) => !ok));
  expect(await failed()).toEqual([]);
  expect(await failed()).toEqual([]);
});

it('hands over every value as it was stored, whatever its size', async () => {
  const tab = await openTab();
  const changed = await tab.evaluate(async () => {
    await database.prepareSqlite();
    const db = database.openNativeDb('till.sqlite');
    db.exec('CREATE TABLE cell (value)');
    const large = 'Caffè € 😀 '.repeat(400_000);
    const plain = ['', 'caffè', '\u{feff}😀\0€', large, 0, -1, 1.5, 2 ** 31, -(2 ** 53) + 1, null];
    const values = [...plain, new Uint8Array(), new Uint8Array(3_000_000).map((_, i) => i)];
    for (const value of values) db.run('INSERT INTO cell VALUES (?)', [value]);

    const read = db.all<{ value: unknown }>('SELECT value FROM cell ORDER BY rowid').map(({ value }) => value);
    const isSame = (a: unknown, b: unknown) =>
      a instanceof Uint8Array && b instanceof Uint8Array
        ? a.length === b.length && a.every((byte, i) => byte === b[i])
        : a === b;
    return values.flatMap((value, i) => (isSame(read[i], value) ? [] : [i]));
  });
  expect(changed).toEqual([]);
});

it('sees new columns in a statement it has asked before', async () => {
  const tab = await openTab();
  const rows = await tab.evaluate(async () => {
    await database.prepareSqlite();
    const db = database.openNativeDb(':memory:');
    const read = () => db.all('SELECT * FROM t');
    db.exec('CREATE TABLE t (a); INSERT INTO t VALUES (1)');
    const before = read();
    db.exec('ALTER TABLE t ADD COLUMN b DEFAULT 2');
    return [before, read(), read()];
  });
  expect(rows).toEqual([[{ a: 1 }], [{ a: 1, b: 2 }], [{ a: 1, b: 2 }]]);
});

it('reopens on the last commit after its tab died in a transaction', async () => {
  const tab = await openTab();
  await tab.evaluate(async () => {
    await database.prepareSqlite();
    const db = database.openNativeDb('till.sqlite');
    db.exec('CREATE TABLE sale (id INTEGER PRIMARY KEY, note TEXT)');
    db.transaction(() => db.run("INSERT INTO sale VALUES (1, 'paid')"));
    db.exec('BEGIN');
    // More than SQLite keeps in memory, so that part of it is in the file when the tab dies.
    for (let id = 2; id < 5000; id++) db.run('INSERT INTO sale VALUES (?, ?)', [id, 'x'.repeat(1000)]);
  });
  const devtools = await browser.newCDPSession(tab);
  devtools.send('Page.crash').catch(() => {}); // nobody is left to answer
  await tab.waitForEvent('crash');

  const next = await openTab();
  const sales = await next.evaluate(async () => {
    await database.prepareSqlite();
    return database.openNativeDb('till.sqlite').all('SELECT * FROM sale');
  });
  expect(sales).toEqual([{ id: 1, note: 'paid' }]);
});

it('turns a second tab away without disturbing the first, and lets it in once that is closed', async () => {
  const [first, second] = [await openTab(), await openTab()];
  const write = () =>
    first.evaluate(async () => {
      await database.prepareSqlite();
      const db = database.openNativeDb('till.sqlite');
      db.exec('CREATE TABLE IF NOT EXISTS t (a)');
      return db.run('INSERT INTO t VALUES (1)');
    });
  const refusal = () =>
    second.evaluate(() =>
      database.prepareSqlite().then(
        () => null,
        ({ name, message }: Error) => ({ name, message }),
      ),
    );

  await write();
  expect(await refusal()).toEqual({
    name: 'DatabaseInUseError',
    message: expect.stringMatching(/^La cassa è già aperta in un'altra scheda/),
  });
  await first.reload();
  expect(await write()).toBe(1);
  await first.close();
  expect(await refusal()).toBeNull();
});
