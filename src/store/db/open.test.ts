import { expect, it } from 'vitest';
import { openNativeDb } from './open';
it('x', () => { const db = openNativeDb(':memory:'); db.exec('create table t(a)'); expect(db.run('insert into t values(?)', [1])).toBe(1); expect(db.all('select * from t')).toEqual([{a:1}]); });
