import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import { openNativeDb } from './open';
import { openTillDb } from './open-till';
import { CHANGED_ALONG } from './table-watch';

let db: LocalDb;
let told: string[][];

beforeEach(() => {
  db = openNativeDb(':memory:');
  db.exec('CREATE TABLE dish (name); CREATE TABLE guest (name)');
  told = [];
  db.tables.follow((tables) => told.push([...tables]));
});

it('tells once the outermost commit stands, and nothing of what was undone', () => {
  db.transaction(() => {
    db.transaction(() => db.run("INSERT INTO dish VALUES ('Polpo')"));
    db.run("INSERT OR REPLACE INTO guest VALUES ('Anna')");
    expect(told).toEqual([]);
  });
  expect(told).toEqual([['dish', 'guest']]);

  const undone = () =>
    db.transaction(() => {
      db.run('DELETE FROM dish');
      throw new Error('ripensamento');
    });
  expect(undone).toThrow('ripensamento');
  db.run('UPDATE guest SET name = upper(name)');
  db.all('SELECT * FROM dish');
  expect(told.slice(1)).toEqual([['guest']]);
});

it('knows what an answer stands on, also when a part of it comes out of memory', () => {
  const dishes = () => cachedRead(db, 'dishes', () => db.all('SELECT name FROM dish'));
  dishes();
  const { tables } = db.tables.reading(() => [dishes(), db.all('SELECT 1 FROM sqlite_master JOIN guest')]);
  expect([...tables].toSorted()).toEqual(['dish', 'guest', 'sqlite_master']);
});

it('knows whatever the schema itself changes along with a table', () => {
  const till = openTillDb(':memory:');
  const along = new Set<string>();
  for (const { name } of till.all<{ name: string }>("SELECT name FROM sqlite_master WHERE type = 'table'")) {
    const keys = till.all<{ table: string; on_delete: string }>(`PRAGMA foreign_key_list(${name})`);
    for (const key of keys) if (key.on_delete !== 'NO ACTION') along.add(`${key.table} ${name}`);
  }
  const triggers = "SELECT tbl_name, sql FROM sqlite_master WHERE type = 'trigger'";
  for (const { tbl_name, sql } of till.all<{ tbl_name: string; sql: string }>(triggers)) {
    for (const [, table] of sql.matchAll(/(?:INSERT INTO|UPDATE|DELETE FROM) (?!OF |ON |SET )(\w+)/g)) {
      if (table !== tbl_name) along.add(`${tbl_name} ${table}`);
    }
  }
  const listed = Object.entries(CHANGED_ALONG).flatMap(([table, others]) => others.map((other) => `${table} ${other}`));
  expect([...along].toSorted()).toEqual(listed.toSorted());
});
