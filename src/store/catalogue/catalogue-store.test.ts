import { beforeEach, describe, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { openTillDb } from '../db/open-till';
import type { LocalDb } from '../local-db';
import { writeSetting } from '../settings/settings';
import { readCatalog, replaceCatalog } from './catalogue-store';
import { atOnce } from './pauses';
import { prepareReplacement } from './replacement';

let db: LocalDb;
beforeEach(() => void (db = openTillDb(':memory:')));

const departments = (...names: string[]) =>
  names.map((name) => ({ id: name[0]!, payload: { id: name[0]!, name, systemType: null } }));
const replace = (names: string[], syncedAt = '') =>
  replaceCatalog(db, 'department', 'here', departments(...names), syncedAt);
const names = () => readCatalog(db, 'department', 'here').map(({ name }) => name);

it('writes the rows that changed and no others', () => {
  replace(['bar', 'cucina', 'forno'], 'monday');
  replace(['bar', 'cucina calda', 'pizzeria'], 'tuesday');
  expect(names()).toEqual(['bar', 'cucina calda', 'pizzeria']);
  expect(
    db.all('SELECT id, synced_at FROM catalog_entity ORDER BY id').map(({ id, synced_at }) => [id, synced_at]),
  ).toEqual([
    ['b', 'monday'],
    ['c', 'tuesday'],
    ['p', 'tuesday'],
  ]);
});

it('keeps what it had when a new list contradicts itself', () => {
  replace(['bar', 'cucina']);
  expect(() => replace(['bar', 'dolci', 'distillati'])).toThrow('two rows d of the kind department');
  expect(names()).toEqual(['bar', 'cucina']);
});

it('writes the whole list when the stored one went while the new one was compared', () => {
  replace(['bar', 'cucina']);
  const replacement = atOnce(prepareReplacement(db, 'department', 'here', departments('bar', 'cucina', 'dolci')));
  db.run('DELETE FROM catalog_entity');
  replacement.write('');
  expect(names()).toEqual(['bar', 'cucina', 'dolci']);
});

describe('what was read', () => {
  it('outlives the writes of a service, and goes with any write to its own rows', () => {
    replace(['bar']);
    const before = readCatalog(db, 'department', 'here');
    writeSetting(db, 'anything', 'else');
    replaceCatalog(db, 'department', 'elsewhere', departments('forno'), '');
    expect(readCatalog(db, 'department', 'here')).toBe(before);

    db.run(`UPDATE catalog_entity SET payload = '{"name":"cantina"}' WHERE location_id = 'here'`);
    expect(names()).toEqual(['cantina']);
    db.run('DELETE FROM catalog_entity');
    expect(names()).toEqual([]);
  });

  it('is forgotten with a transaction that is rolled back, also the one that read first', () => {
    const rolledBack = (work: () => void) =>
      expect(() =>
        db.transaction(() => {
          work();
          throw new Error('no');
        }),
      ).toThrow('no');
    rolledBack(() => {
      replace(['bar']);
      expect(names()).toEqual(['bar']);
    });
    replace(['cucina']);
    expect(names()).toEqual(['cucina']);
    rolledBack(() => {
      replace(['dolci']);
      expect(names()).toEqual(['dolci']);
    });
    expect(names()).toEqual(['cucina']);
  });
});

it('counts a damaged row as absent until the next download writes it anew', () => {
  vi.spyOn(log, 'error').mockReturnValue();
  replace(['bar', 'cucina']);
  db.run(`UPDATE catalog_entity SET payload = '{"torn' WHERE id = 'b'`);
  expect(names()).toEqual(['cucina']);
  replace(['bar', 'cucina']);
  expect(names()).toEqual(['bar', 'cucina']);
});

it('watches the catalogue once, whatever goes wrong with a read', () => {
  replace(['bar']);
  let isBroken = true;
  const failing: LocalDb = {
    ...db,
    all: (sql, params) => {
      if (isBroken && sql.includes('FROM temp.catalogue_mark')) throw new Error('disk I/O error');
      return db.all(sql, params);
    },
  };
  expect(() => readCatalog(failing, 'department', 'here')).toThrow('disk I/O error');
  isBroken = false;
  expect(readCatalog(failing, 'department', 'here')).toHaveLength(1);
});
